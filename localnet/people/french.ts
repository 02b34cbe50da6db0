/** Everybody who writes in French. Spaces before : ; ! ? and inside quotation marks do not break. */
import type { Tongue, Voice } from "./voice";

const camille: Voice = {
  name: "Camille Ravenel",
  face: "person-camille",
  about: "Relieuse. Je recouds les livres et parfois leurs propriétaires.",
  site: "atelierdufil.example",
  tags: ["reliure", "livres", "art"],
  pictures: ["books", "letters", "tools"],
  posts: [
    {
      title: "Ce qu'on oublie dans les livres",
      text: "Un ticket de tramway. Une fougère. Une liste de courses où il est écrit « du pain, des clous, lui parler ». Une photo de chien au dos de laquelle quelqu'un a noté : « Le vrai auteur. »\n\nJe remets toujours tout à la même page. On ne sait jamais où quelqu'un s'est arrêté.",
      tags: ["histoires"],
      pictures: ["books", "letters"],
      remarks: [["Du pain, des clous, lui parler. Alors, il lui a parlé ?"]],
    },
    {
      text: "Un monsieur m'apporte un dictionnaire en deux morceaux, coupé net à la lettre M. Divorce. Ils veulent le recoller.",
      tags: ["histoires"],
      pictures: ["books"],
      remarks: [["Le dictionnaire, on veut la suite !", "Ils sont revenus le chercher ensemble."]],
    },
    { text: "La colle sèche en une nuit. Moi, il me faut un café.", tags: ["humour"] },
    {
      title: "Ouvrir un livre neuf sans le casser",
      text: "Posez-le sur le dos. Couchez une couverture, puis l'autre. Quelques pages à gauche, quelques pages à droite, jusqu'au milieu, comme on ouvre les volets chez des gens qui dorment. Il s'en souviendra toute sa vie.",
      tags: ["faire_soi_même"],
      pictures: ["books"],
    },
    {
      title: "Le bruit du fil dans le papier",
      text: "Une minute de couture, sans musique. Mettez le son, c'est tout l'intérêt.",
      video: "books",
    },
    {
      text: "J'ai réparé un carnet de recettes. À la page du gratin, la tache de beurre date de 1962. On m'a demandé de la garder. Je l'ai même vernie.",
      tags: ["grand_mères"],
      pictures: ["letters"],
      remarks: [
        ["Chez nous la tache de beurre est à la page des crêpes.", "Gardez la tache. C'est la seule page sûre."],
      ],
    },
    {
      text: "Pour marquer la page :",
      poll: ["Un vrai marque-page", "Un ticket", "Je corne et j'assume", "Le livre ouvert sur le ventre"],
      remarks: [["Je corne et j'assume."]],
    },
  ],
  diary: {
    title: "Carnet d'atelier, n° {n}",
    lines: [
      [
        "Un atlas, fatigué.",
        "Trois romans et leur chat.",
        "Un livre de comptes de 1888.",
        "Un missel tombé dans la soupe.",
      ],
      [
        "Le dos tenait par habitude.",
        "J'ai trouvé un cheveu dans la colle, blond, d'il y a cent ans.",
        "Le cuir a choisi sa couleur tout seul.",
        "Onze cahiers, un seul fil, aucun nœud.",
        "Quelqu'un avait corrigé les fautes au crayon, et en avait ajouté une.",
      ],
      [
        "Sous presse jusqu'à lundi.",
        "Rendu à sa propriétaire, qui l'a senti avant de l'ouvrir.",
        "J'en ai lu vingt pages, c'est le risque du métier.",
        "Mes doigts collent à cette phrase.",
        "Il se referme avec un petit soupir.",
        "Demain, la dorure, si personne n'éternue.",
        "Payé en confiture de coings.",
      ],
    ],
    collected: "Dix livres remis debout",
  },
  remarks: [
    ["Vous prenez les livres qui ont été aimés trop fort ?", "Surtout ceux-là."],
    ["J'ai entendu le petit soupir."],
    [
      "Combien pour un livre de poche qui a pris le bain ?",
      "Pour un livre de poche, c'est gratuit si vous me racontez le bain.",
    ],
    ["Ma grand-mère sentait aussi les livres avant de les lire."],
  ],
};

const solange: Voice = {
  name: "Solange Petit",
  face: "person-solange",
  about: "Éclusière. Je fais monter les bateaux et descendre la pression.",
  site: "ecluse12.example",
  tags: ["canal", "nature", "voyages"],
  pictures: ["river", "boats", "flowers", "hills"],
  posts: [
    {
      title: "Éclusée de sept heures",
      text: "Un canard attend chaque matin devant la porte amont. Il pourrait voler. Il pourrait marcher. Non, il attend l'éclusée, il monte avec le premier bateau, très droit, et il repart sans dire merci.\n\nJe l'ai inscrit dans le registre. Nom : Monsieur. Cargaison : néant.",
      tags: ["animaux", "humour"],
      pictures: ["river"],
      remarks: [["Des nouvelles de Monsieur ?", "Monsieur va bien. Il est venu avec Madame."]],
    },
    {
      text: "Des vacanciers m'ont demandé à quelle heure l'eau descendait. Je leur ai dit : quand je tourne la manivelle. Ils ont pris la manivelle en photo.",
      tags: ["humour"],
      pictures: ["river"],
    },
    {
      title: "La plus belle vitesse du monde",
      text: "Six kilomètres à l'heure. On a le temps de dire bonjour, de finir la phrase, et de répondre.",
      pictures: ["boats", "river"],
    },
    {
      text: "Une péniche est passée avec un piano sur le pont et personne autour. La pluie jouait.",
      tags: ["musique"],
      pictures: ["river"],
      remarks: [["Le piano sous la pluie, j'y pense depuis hier."]],
    },
    {
      title: "Les portes se ferment, écoutez",
      text: "Le grincement du milieu, c'est la porte gauche. Elle a été peinte en 1974 et elle en parle encore.",
      video: "river",
    },
    {
      text: "Hier un couple s'est disputé dans l'écluse. Six mètres de mur de chaque côté, douze minutes. À la sortie, ils se tenaient la main. Je n'ai pas tourné plus lentement que d'habitude. Enfin, un peu.",
      tags: ["histoires"],
      remarks: [["Douze minutes d'écluse, et c'est remboursé ?"]],
    },
  ],
  diary: {
    title: "Registre, page {n}",
    lines: [
      [
        "Quatre bateaux, un canard.",
        "Brume jusqu'à dix heures.",
        "Eau haute, vent d'est.",
        "Personne avant midi, le bonheur.",
      ],
      [
        "Un capitaine de huit ans a passé l'amarre du premier coup.",
        "On m'a donné des tomates par-dessus bord.",
        "Le héron a surveillé la manœuvre sans rien signer.",
        [
          "Une chaussure flottait, pointure 43, bon état.",
          "Je crois que la chaussure est à moi.",
          "Elle vous attend sur le rebord de la fenêtre, avec une fleur dedans.",
        ],
        "Deux vélos, un chien et une plante verte : ils déménageaient.",
      ],
      [
        "J'ai graissé la manivelle et ma tartine.",
        "Fermé à la lumière des grenouilles.",
        "Monsieur est passé à l'heure.",
        "Les géraniums ont encore gagné sur la façade.",
        "Le niveau est bon, le moral aussi.",
        "Lettre de la péniche bleue : ils sont arrivés à la mer.",
        "Demain on vide le bief, on verra qui a perdu quoi.",
      ],
    ],
    collected: "Un été à l'écluse 12",
  },
  remarks: [
    ["Je lis ça au bureau et tout ralentit. Merci."],
    ["Il y a un banc, près de l'écluse ?", "Il y en a deux. Un pour vous, un pour le canard."],
    ["Nous sommes passés chez vous en juin, avec le bateau rouge. Merci pour les tomates !"],
    [
      "On peut apprendre le métier, ou il faut naître dedans ?",
      "Ça s'apprend. Il faut de bons bras et ne pas aimer courir.",
    ],
  ],
};

const hugo: Voice = {
  name: "Hugo Marchais",
  face: "person-hugo",
  about: "Je voyage à vélo avec des cartes périmées. On rencontre plus de monde.",
  site: "cartesperimees.example",
  tags: ["vélo", "cartes", "voyages"],
  pictures: ["bicycle", "map", "coast", "hills", "wheel"],
  posts: [
    {
      title: "La route de 1954",
      text: "Sur ma carte il y avait une route. Sur place il y avait un champ, et dans le champ un homme qui m'a dit : « Ah, vous prenez la route ! » Il m'a ouvert la barrière.\n\nOn a poussé le vélo ensemble pendant un kilomètre. Il m'a montré le virage où son père avait eu peur. On voyait encore très bien le virage.",
      tags: ["histoires"],
      pictures: ["map", "bicycle"],
      remarks: [["Le virage du père, quelle histoire."]],
    },
    {
      text: "Règle du voyage à vélo : le vent est de face. Si le vent est de dos, c'est que tu t'es trompé de direction.",
      tags: ["humour"],
      pictures: ["coast"],
      remarks: [["Vent de face ici aussi, tout va bien."]],
    },
    {
      title: "Plier une carte",
      text: `1. Retrouver les plis d'origine.
2. Échouer.
3. En faire un chapeau.
4. Continuer au soleil, de toute façon c'est tout droit.`,
      tags: ["humour"],
      pictures: ["map"],
    },
    {
      text: "Crevaison devant une école. En quatre minutes j'avais vingt-trois mécaniciens, dont un très sérieux, avec une cuillère.",
      tags: ["histoires"],
      pictures: ["wheel"],
      remarks: [["Et la cuillère, elle a servi ?", "La cuillère a tout réparé. Je roule encore dessus."]],
    },
    {
      title: "La descente, en entier",
      text: "Trois jours de montée, deux minutes de vidéo. Le cri à la fin n'est pas de peur.",
      video: "hills",
    },
    {
      text: "Tu emportes quoi en premier ?",
      poll: ["La carte", "Le fromage", "La rustine", "Le fromage, j'ai dit"],
      remarks: [
        ["Quel fromage pour un col à 2 000 mètres ?", "Un fromage dur. Au-dessus de 2 000, il faut des certitudes."],
      ],
    },
  ],
  diary: {
    title: "Étape {n}",
    lines: [
      [
        "Quarante-deux kilomètres, tous différents.",
        "Plat, disait la carte.",
        "Pluie fine, moral gras.",
        "Soleil, et pas une excuse.",
      ],
      [
        [
          "Une dame m'a rempli la gourde et les poches.",
          "Vous êtes passé chez ma tante ! C'est elle, les poches.",
          "Embrassez votre tante. Il me reste une noix.",
        ],
        "Le pont a été déplacé depuis 1961.",
        "Un chien m'a suivi jusqu'à la limite de la commune, il connaissait la limite.",
        "J'ai demandé mon chemin à deux frères qui n'étaient d'accord sur rien.",
        "Le village suivant portait le même nom que le précédent.",
      ],
      [
        "Dormi dans une grange, réveillé par une poule qui travaille tôt.",
        "Le fromage a tenu jusqu'au col.",
        "Trouvé la mer, un peu plus à gauche.",
        "La chaîne chante, je fais la deuxième voix.",
        "J'ai corrigé la carte au crayon.",
        "Les jambes demandent qui a eu l'idée.",
        "Demain ça descend, paraît-il.",
      ],
    ],
    collected: "Dix étapes avec la mauvaise carte",
  },
  remarks: [
    ["Il reste du fromage ?", "La question est douloureuse."],
    ["Je pédale avec vous depuis mon canapé."],
    ["Ma carte à moi est à jour et je ne rencontre personne."],
    ["On vous suit avec le doigt sur la carte.", "La bonne ou la mauvaise ?"],
  ],
};

const idriss: Voice = {
  name: "Idriss Benhaddou",
  face: "person-idriss",
  about: "Boulanger de nuit. Quand vous lisez ceci, je dors ou je fais des croissants.",
  site: "quatreheures.example",
  tags: ["boulangerie", "cuisine", "nuit"],
  pictures: ["rolls", "loaf", "moon", "roofs"],
  posts: [
    {
      title: "Qui achète du pain à quatre heures ?",
      text: "L'infirmière, deux croissants, un pour tout de suite. Le monsieur qui promène son insomnie en laisse. Les jeunes qui rentrent et disent bonsoir, les vieux qui partent et disent bonjour, et moi au milieu qui réponds aux deux.",
      tags: ["histoires"],
      pictures: ["roofs", "rolls"],
      remarks: [["C'est moi, l'insomnie en laisse. Elle s'appelle Biscotte.", "Une caresse à Biscotte."]],
    },
    {
      text: "Le secret du croissant ? Du beurre, du froid, et personne qui te parle.",
      tags: ["humour"],
      pictures: ["rolls"],
      remarks: [["Combien de beurre, la vérité ?", "Plus que vous ne voulez le savoir."]],
    },
    {
      text: "Une petite fille m'a demandé si c'était moi qui allumais le matin. J'ai réfléchi. J'ai dit oui.",
      tags: ["histoires"],
      pictures: ["moon"],
      remarks: [["Merci d'allumer le matin."]],
    },
    {
      title: "Baguette ratée, mode d'emploi",
      text: "Trop plate : c'est une ficelle. Trop ronde : c'est une boule. Trop cuite : c'est du caractère. Pas cuite : rallumez le four et n'en parlons plus.",
      tags: ["humour", "cuisine"],
      pictures: ["loaf"],
      remarks: [["J'ai essayé, j'ai fait une boule. Elle est partie en dix minutes."]],
    },
    {
      title: "La croûte qui chante",
      text: "À la sortie du four, approchez l'oreille. Pas trop.",
      video: "loaf",
      remarks: [["Je peux venir écouter la croûte ?", "Venez à cinq heures, elle est en voix."]],
    },
    {
      text: "J'ai pris une semaine de vacances. Réveil à deux heures tous les matins, pour le plaisir de me rendormir.",
      tags: ["humour"],
    },
  ],
  diary: {
    title: "Fournée {n}",
    lines: [
      ["Deux cents baguettes.", "Levain nerveux.", "Farine neuve, on s'apprivoise.", "Nuit calme, four joyeux."],
      [
        "Les croissants ont doublé, comme le loyer.",
        "Une brioche a pris la forme du canton.",
        "L'infirmière a goûté la nouvelle tourte et s'est assise.",
        "Le chat du quartier a fait l'inspection par la vitre.",
        ["J'ai oublié le sel dans une pâte, je vous laisse deviner laquelle.", "La fournée sans sel, c'était jeudi ?"],
      ],
      [
        "La lune s'est couchée avant moi.",
        "Premier client à 4 h 02.",
        "Il en reste trois, dont une pour le facteur.",
        "Tout est parti avant le jour.",
        "De la farine jusque dans les sourcils.",
        "La radio passait la même chanson qu'hier, et c'était bien.",
        "Bonne nuit, ou bonjour, choisissez.",
      ],
    ],
    collected: "Une semaine entre deux et six heures",
  },
  remarks: [
    ["Vous dormez quand, en fait ?", "Pendant vos réunions."],
    ["Mon chien connaît votre vitrine par cœur."],
    ["Je mets le réveil, gardez-m'en deux.", "Deux de côté, avec votre nom."],
    ["Ça sent jusque chez nous."],
  ],
};

export const french: Tongue = {
  language: "fr",
  space: " ",
  voices: [camille, idriss, solange, hugo],
  quiet: {
    names: [
      "Anaïs Brindille",
      "Barnabé Flocon",
      "Clémence Tournesac",
      "Désiré Pommeau",
      "Eulalie Grelot",
      "Firmin Cabas",
      "Gisèle Toupet",
      "Honorine Lavoir",
      "Isidore Pépin",
      "Jeannette Roseau",
      "Lazare Mouillon",
      "Mahaut Serpolet",
      "Noé Passerelle",
      "Rosalie Bouton",
    ],
    about: [
      "Je lis surtout.",
      "Ici pour le pain.",
      "Trois poules, un balcon.",
      "",
      "Apprend la clarinette. Pardon aux voisins.",
    ],
    lines: [
      [
        "Retour à pied par le grand détour.",
        "Le chat a appris à ouvrir le frigo.",
        "L'autre chaussette est revenue.",
        "Premier cours de chorale.",
        "La voisine a laissé une part de tarte devant la porte.",
        "L'ascenseur remarche.",
        "Soupe pour une personne, il y en a pour six.",
      ],
      [
        "Voilà, c'est tout.",
        "Je recommande.",
        "Les voisins sont au courant.",
        "On en reparlera.",
        "Et ce n'est que mardi.",
      ],
    ],
    tags: ["histoires", "petits_bonheurs"],
  },
  reposts: [
    "À lire jusqu'au bout.",
    "C'est pour ça que je viens ici.",
    "Pour celles et ceux qui l'ont raté jeudi.",
    "Lu trois fois, dont une à voix haute.",
    "C'est sur notre frigo, maintenant.",
    "Je garde, pour les jours de pluie.",
  ],
  remarks: [
    "J'ai ri tout haut dans le bus.",
    "Ça va sur le frigo.",
    "Lu deux fois, le thé est froid.",
    "Mon lundi va mieux.",
    "Encore !",
    "Lu à voix haute au petit déjeuner.",
    "Je m'assieds juste un moment ici.",
    "Cinq étoiles et un biscuit.",
  ],
};
