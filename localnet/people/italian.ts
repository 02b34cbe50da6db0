/** Everybody who writes in Italian. */
import type { Tongue, Voice } from "./voice";

const chiara: Voice = {
  name: "Chiara Montesi",
  face: "person-chiara",
  about: "Mosaicista. Rompo le cose con metodo.",
  site: "tessere.example",
  tags: ["mosaico", "arte", "artigianato"],
  pictures: ["tiles", "press", "bowls", "harbour"],
  posts: [
    {
      title: "La tessera che mancava",
      text: `Restauro di un pavimento, quarantamila tessere. Ne mancava una, un occhio di pesce, blu.

L'ho cercata per un mese in tutti i laboratori. Poi la figlia del custode, cinque anni, mi ha aperto la mano: ce l'aveva lei, in tasca, da quando erano iniziati i lavori. «Perché non si perdesse.»`,
      tags: ["storie"],
      pictures: ["tiles"],
      remarks: [["Perché non si perdesse. Basta, piango."]],
    },
    {
      text: "Mia madre ha rotto il piatto buono e mi ha telefonato piangendo. Io ho chiesto solo: di che colore era dentro?",
      tags: ["umorismo"],
      pictures: ["bowls"],
      remarks: [
        ["Ho un servizio da dodici diventato da sette. Ti interessa?", "Portalo. Sette più cinque fa un pavone."],
      ],
    },
    {
      title: "Da lontano, da vicino",
      text: "Da vicino sono sassi. A tre metri è un viso. A dieci ti guarda. Il mestiere è tutto nel sapere dove si fermerà la gente.",
      pictures: ["press"],
    },
    { text: "Ho finito il blu. Ho rotto una tazza. Ho di nuovo il blu.", tags: ["umorismo"] },
    {
      title: "Martellina e pazienza",
      text: "Un minuto di tagli. Il colpo sbagliato è al secondo ventidue, guardatemi la faccia.",
      video: "tiles",
    },
    {
      text: "Un signore si è chinato sul mosaico e ha detto: «Ma è storto». Sì. Anche il pesce vero lo era.",
      tags: ["umorismo"],
      pictures: ["tiles"],
    },
  ],
  diary: {
    title: "Pavimento, giorno {n}",
    lines: [
      [
        "Venti centimetri quadrati.",
        "Solo bordo, tutto dritto.",
        "Una foglia intera.",
        ["Metà gallo.", "Ma il gallo poi ha la coda?", "La coda arriva giovedì, con quattro verdi."],
      ],
      [
        "Il rosso viene da una tegola della casa accanto.",
        "La malta aveva fretta, io no.",
        "Ho rifatto tre volte la stessa ombra, e adesso è l'ombra giusta.",
        "Il bianco non è mai bianco, sono undici bianchi.",
        "Una tessera è saltata ed è finita nel caffè.",
      ],
      [
        "Le ginocchia chiedono il sindacato.",
        "La figlia del custode ha approvato.",
        "Da tre metri funziona.",
        "Domani si lava e si vede la verità.",
        "Ho parlato al gallo. Non risponde, ma ascolta.",
        "Polvere ovunque, felicità pure.",
        ["Il gatto ha attraversato il lavoro fresco. Resta la firma.", "Le impronte del gatto sono la parte migliore."],
      ],
    ],
    collected: "Due metri quadrati in dieci giorni",
  },
  remarks: [
    ["Ho smesso di buttare i cocci. Mio marito è preoccupato."],
    ["Quanto pesa un metro quadrato?", "Dipende da quanto ci hai pensato."],
    ["Si può imparare da zero? Io rompo già benissimo."],
    ["Che colla usi all'aperto?", "Calce, sabbia e niente fretta."],
  ],
};

const piero: Voice = {
  name: "Piero Galletti",
  face: "person-piero",
  about: "Nonno. Ulivi, limoni, e un'opinione su come si taglia il pane.",
  site: "ilnonnodegliulivi.example",
  tags: ["orto", "nonni", "cucina"],
  pictures: ["olives", "lemons", "loaf", "jars"],
  posts: [
    {
      title: "Come si capisce se l'olio è buono",
      text: "Una fetta di pane, un filo d'olio, un pizzico di sale. Mordi. Se tossisci un po', è buono. Se parli, non era abbastanza. Se stai zitto e guardi fuori dalla finestra, è il mio.",
      tags: ["cucina"],
      pictures: ["olives", "loaf"],
      remarks: [["Ho tossito. È buono!"]],
    },
    { text: "Mio nipote mi ha chiesto la password di casa. Gli ho dato la chiave.", tags: ["umorismo"] },
    {
      text: "L'ulivo vecchio ha quattrocento anni e lavora ancora. Io ne ho ottantadue e ho chiesto una sedia.",
      tags: ["natura", "umorismo"],
      pictures: ["olives"],
      remarks: [["Quattrocento anni e ancora lavora."]],
    },
    {
      title: "Il sugo della domenica",
      text: "Si comincia il sabato. Cipolla piano, pomodoro pianissimo, e uno di famiglia che passa con il pane «solo per sentire». Se alla domenica ce n'è ancora, avete una famiglia troppo educata.",
      pictures: ["jars"],
      remarks: [
        ["Sabato? Mia suocera comincia il venerdì.", "Il venerdì è per i professionisti. Saluti alla suocera."],
      ],
    },
    {
      title: "La raccolta, con commento di mia moglie",
      text: "Io sono quello sulla scala. Lei è quella che sa come si fa.",
      video: "olives",
      remarks: [["Anch'io voglio una moglie che commenta la scala.", "Vieni a novembre, la scala c'è."]],
    },
    {
      text: "Ho portato una cassa di limoni al dottore. Lui mi ha dato una ricetta. Diceva: «Meno limoni».",
      tags: ["umorismo"],
      pictures: ["lemons"],
    },
    {
      text: "Il pane si taglia:",
      poll: ["Sul tagliere", "Contro il petto, come mio padre", "Si strappa e basta"],
      remarks: [["Mio nonno lo tagliava contro il petto. Ogni volta chiudevo gli occhi."]],
    },
  ],
  diary: {
    title: "Quaderno dell'orto {n}",
    lines: [
      ["Sole, e cappello nuovo.", "Tramontana.", "Due gocce, non bastano a nessuno.", "Fresco fino alle nove."],
      [
        "Ho potato il fico, lui ha potato me.",
        "I pomodori arrossiscono, avranno i loro motivi.",
        "La gallina ha fatto l'uovo nell'annaffiatoio.",
        "Il vicino dice che è presto per le fave. L'anno scorso diceva che era tardi.",
        "Ho trovato il coltellino che cercavo dal 2003, ha messo radici.",
      ],
      [
        "Pane e olio sotto l'albero.",
        "Mia moglie ha detto «bravo», lo scrivo perché resti.",
        "La schiena fa il barometro.",
        "Tre chili alla vicina, due al prete, il resto in conserva.",
        "Domani si zappa, se Dio e il ginocchio vogliono.",
        "Ho dormito mezz'ora, gli ulivi hanno fatto la guardia.",
        "Il nipote ha riso, l'orto va bene.",
      ],
    ],
    collected: "Un anno tra gli ulivi",
  },
  remarks: [
    ["Nonno Piero, ci adotta?", "Portate le scarpe vecchie."],
    ["Letto con il pane in mano."],
    ["Quando si raccolgono, di preciso?", "Quando sono metà verdi e metà no. Come le idee."],
    ["Anche mio nonno scriveva tutto su un quaderno."],
  ],
};

const davide: Voice = {
  name: "Davide Corradi",
  face: "person-davide",
  about: "Apicoltore sui tetti. Trecentomila colleghe, nessuna riunione.",
  site: "mielesuitetti.example",
  tags: ["api", "natura", "animali"],
  pictures: ["bees", "roofs", "flowers", "jars"],
  posts: [
    {
      title: "Il miele del settimo piano",
      text: `Sa di tiglio, di basilico dei balconi e, in fondo, di qualcosa che non capivo. L'ho fatto assaggiare a tutto il palazzo.

La signora del quarto ha chiuso gli occhi e ha detto: «I miei gerani». Da allora li annaffia con il vestito buono.`,
      tags: ["storie"],
      pictures: ["bees", "roofs"],
      remarks: [["Anche i miei gerani vorrebbero sapere se sono nel miele."]],
    },
    {
      text: "Uno sciame si è posato sulla fermata del 14. L'autista ha aperto le porte, ha aspettato, le ha richiuse. Regolamento rispettato.",
      tags: ["umorismo"],
      pictures: ["bees"],
      remarks: [["Il 14 non è mai stato così puntuale."]],
    },
    {
      title: "Cosa fare se un'ape ti gira intorno",
      text: "Niente. Sta leggendo. Se profumi di fiore, legge due volte. Quando ha finito se ne va e lo racconta alle altre ballando.",
      tags: ["scienza"],
      pictures: ["flowers"],
      remarks: [["Mi hai quasi fatto passare la paura. Quasi."]],
    },
    {
      title: "Danza sul telaio numero 5",
      text: "Quella che scuote il fondoschiena sta dicendo: trecento metri, verso il sole, ci sono le acacie.",
      video: "bees",
    },
    {
      text: "Mi hanno punto sul naso prima della foto del documento. Per dieci anni sarò questo signore.",
      tags: ["umorismo"],
      remarks: [["La foto del documento, per favore.", "La foto resta tra me e la questura."]],
    },
    {
      text: "Sono salito sul tetto arrabbiato e sono sceso con le mani appiccicose. Non ricordo più per che cosa ero arrabbiato.",
      pictures: ["roofs"],
    },
  ],
  diary: {
    title: "Arnia, visita {n}",
    lines: [
      [
        "Sole, volano tutte.",
        "Vento sul tetto, tengo il cappello.",
        "Nuvole, colleghe nervose.",
        "Mattina presto, si sente la città russare.",
      ],
      [
        "La regina c'è, ha fatto finta di non vedermi.",
        "Otto telai pieni, due in costruzione, come il quartiere.",
        "Polline arancione. Qualcuno ha piantato zucche in terrazza.",
        "Una guardiana mi ha controllato i documenti.",
        "Profumo di cera fino alle scale.",
      ],
      [
        "Una puntura, meritata.",
        "Un vasetto alla signora dei gerani.",
        "Ho parlato piano, hanno ronzato piano.",
        "Il gatto del quinto osserva da molto lontano.",
        "Il caffè sapeva di fumo.",
        "Chiuso il coperchio, detto grazie.",
        "In ascensore si sono tutti spostati un poco.",
      ],
    ],
    collected: "Una stagione sopra i tetti",
  },
  remarks: [
    ["Il miele si può comprare?", "Si può assaggiare. Poi di solito si compra."],
    ["Ho piantato la lavanda. Le aspetto."],
    ["Ma dormono, le api?", "Dormono, e ogni tanto si tengono per le zampe."],
    ["Posso mettere un'arnia su un balcone di due metri?", "Sul balcone no, ma pianta la borragine: vengono loro."],
  ],
};

export const italian: Tongue = {
  language: "it",
  space: " ",
  voices: [chiara, piero, davide],
  quiet: {
    names: [
      "Amelia Sottobosco",
      "Battista Merlo",
      "Cesira Lanterna",
      "Duilio Fontana-Neri",
      "Elvira Mandorlo",
      "Fosco Barchetta",
      "Gilda Pioggia",
      "Ivo Campanile",
      "Lidia Trifoglio",
      "Nives Cucchiaio",
      "Orfeo Ringhiera",
      "Zita Melograno",
    ],
    about: [
      "Soprattutto leggo.",
      "Qui per l'olio.",
      "Due gatti e un terrazzino.",
      "",
      "Studia il violoncello con poca speranza.",
    ],
    lines: [
      [
        "Oggi a casa per la strada lunga.",
        "Il gatto ha imparato ad aprire il frigo.",
        "È tornato l'altro calzino.",
        "Prima lezione di coro.",
        "Minestra per una persona, ne è venuta per sei.",
        "L'ascensore funziona di nuovo.",
        "Puzzle finito, avanza un pezzo.",
      ],
      [
        "E questo è tutto.",
        "Lo consiglio.",
        "I vicini sono stati avvisati.",
        "Seguiranno aggiornamenti.",
        "Ed è solo martedì.",
      ],
    ],
    tags: ["storie", "piccole_gioie"],
  },
  reposts: [
    "Leggetelo fino in fondo.",
    "È per questo che passo di qui.",
    "Per chi se l'è perso giovedì.",
    "Letto tre volte, una ad alta voce.",
    "Adesso è sul nostro frigo.",
    "Lo tengo per un giorno di pioggia.",
  ],
  remarks: [
    "Ho riso in autobus, ad alta voce.",
    "Questo va sul frigo.",
    "Letto due volte, il tè è freddo.",
    "Mi ha salvato il lunedì.",
    "Ancora, per favore.",
    "Letto ad alta voce a colazione.",
    "Mi siedo qui un momento.",
    "Cinque stelle e un biscotto.",
  ],
};
