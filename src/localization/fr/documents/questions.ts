/** Questions and answers, in groups. */
import { markup } from "../../../base/safe-html";
import type { Documents, LongText } from "../../documents";

const questions: LongText<Documents["questions"]> = ({ name }, e) => ({
  groups: [
    {
      id: "how-it-works",
      name: `Comment fonctionne ${name}`,
      group: [
        {
          id: "what-is",
          q: `Qu'est-ce que ${name} ?`,
          a: markup`<p>Un réseau social qui n'appartient à personne. Vous écrivez des publications, des articles et des commentaires, vous partagez des images et des vidéos, et vous notez ce qu'écrivent les autres. Tout est gardé par de nombreux ordinateurs dans de nombreux pays : aucune entreprise ne peut l'éteindre, le vendre ou en changer les règles du jour au lendemain.</p>`,
        },
        {
          id: "how-it-words",
          q: "Comment commencer ?",
          a: markup`<p>Pour lire, pas besoin de compte. Pour écrire, appuyez sur « ${e("signupmenu")} » : vous choisissez un nom, notez douze mots et résolvez une petite énigme. C'est gratuit. Le réseau vous offre ensuite quelques pièces pour vos premières publications, en général en quelques minutes. Personne ne demande votre adresse e-mail ni votre numéro.</p>`,
        },
        {
          id: "signback",
          q: "Comment me reconnecter ? Et si je perds mes mots ?",
          a: markup`<p>Avec vos douze mots ou votre clé privée. Appuyez sur « ${e("signinmenu")} » et saisissez-les dans l'ordre. Ils sont à la fois votre nom et votre mot de passe. Si vous les perdez, le compte est perdu : personne ne peut vous les renvoyer, pas même les auteurs de ${name}. Notez-les sur papier et gardez-le chez vous.</p>`,
        },
        {
          id: "behind-scenes",
          q: "Que se passe-t-il quand je publie, et qui le voit ?",
          a: markup`<p>Votre appareil signe la publication avec votre clé et l'envoie au réseau. En quelques secondes, les autres peuvent la lire, même sans compte : considérez chaque publication comme publique. Environ une minute plus tard, elle est inscrite dans le bloc suivant, et chaque nœud en a alors une copie. Si la connexion se coupe, la publication attend sur votre appareil et part toute seule. Les discussions privées sont chiffrées.</p>`,
        },
        {
          id: "blocks",
          q: "Qu'est-ce qu'un bloc ?",
          a: markup`<p>Une page d'un livre que beaucoup de gens recopient. Toutes les minutes environ, le réseau remplit une nouvelle page avec tout ce qui vient d'être écrit, noté et payé. Aucune page n'est jamais arrachée. C'est pourquoi personne ne peut changer vos mots en cachette, et pourquoi vous ne pouvez pas non plus les reprendre pour de bon.</p>`,
        },
      ],
    },
    {
      id: "zeltcoin",
      name: "Zeltcoin (ZELT)",
      group: [
        {
          id: "app-store",
          q: "À quoi servent les pièces ici ?",
          a: markup`<p>Tout ce que vous écrivez en demande une quantité infime, ce qui empêche les machines d'inonder le réseau. Vous pouvez aussi remercier un auteur, vous abonner à quelqu'un ou faire montrer plus souvent une publication. Au quotidien, les pièces du début suffisent.</p>`,
        },
        {
          id: "zeltcoinstock",
          q: "Qui fabrique les nouvelles pièces, et que valent-elles ?",
          a: markup`<p>Le réseau lui-même. Il les donne aux nœuds qui le font tourner. Personne ne peut en créer plus que les règles ne le permettent ; les chiffres sont dans l'<a href="/blockexplorer/">explorateur de blocs</a>. Le prix est fait par ceux qui achètent et vendent. Il change chaque jour et peut tomber à zéro.</p>`,
        },
      ],
    },
    {
      id: "buy-zelt",
      name: "Comment acheter des ZELT",
      group: [
        {
          id: "buy-zelt1",
          q: "Où puis-je acheter des ZELT ?",
          a: markup`<p>À d'autres personnes sur ${name}, contre de l'argent, ou dans votre portefeuille avec une autre cryptomonnaie : appuyez-y sur « ${e("buy")} ».</p>`,
        },
        {
          id: "buy-zelt23",
          q: "Comment trouver un vendeur ?",
          a: markup`<p>Regardez les offres du marché et qui les a écrites. Choisissez quelqu'un qui a une bonne réputation et qui est ici depuis longtemps.</p>`,
        },
        {
          id: "buy-zelt3",
          q: "De quoi parler d'abord ?",
          a: markup`<p>Du prix, de la façon de payer et de qui commence. Écrivez au vendeur dans le chat, et gardez-y ce que vous avez convenu.</p>`,
        },
        {
          id: "buy-zelt4",
          q: "De quoi le vendeur a-t-il besoin ?",
          a: markup`<p>Seulement de votre adresse. Elle se trouve dans votre portefeuille, sous « ${e("wrecieve")} ». Ne donnez jamais vos douze mots à personne : ils ouvrent votre compte.</p>`,
        },
        {
          id: "buy-zelt5",
          q: "Quand les pièces arrivent-elles ?",
          a: markup`<p>En général quelques minutes après leur envoi. Votre portefeuille les affiche tout seul.</p>`,
        },
        {
          id: "buy-zelt6",
          q: "Et si quelque chose se passe mal ?",
          a: markup`<p>Personne ne peut faire revenir un paiement, pas même ${name}. Commencez donc par un petit montant, et achetez-en plus quand il est arrivé.</p>`,
        },
      ],
    },
    {
      id: "earncorvellaen",
      name: "Faire tourner un nœud et gagner des ZELT",
      group: [
        {
          id: "earncorvella1en",
          q: "Qu'est-ce qu'un nœud ?",
          a: markup`<p>Un programme qui garde une copie du réseau et la transmet. Plus il y a de gens qui en ont un, plus il est difficile de faire taire quelqu'un. De temps en temps, un nœud fait le bloc suivant, et le réseau le paie pour cela en pièces neuves.</p>`,
        },
        {
          id: "earncorvella2en",
          q: "1. Regardez votre ordinateur",
          a: markup`<p>Il doit rester allumé jour et nuit, avec une connexion stable, 5 Go de mémoire libre et au moins 50 Go libres sur un SSD. Windows ou Linux conviennent. Il n'a pas besoin d'être rapide.</p>`,
        },
        {
          id: "earncorvella3en",
          q: "2. Téléchargez le nœud",
          a: markup`<p>Il vient avec l'application ${name} pour ordinateur. Prenez-la sur notre <a href="about?id=about-easynode">page des nœuds</a> et nulle part ailleurs. Des programmes venus d'autres sources peuvent voler les pièces que vous y mettez.</p>`,
        },
        {
          id: "earncorvella4en",
          q: "3. Installez-le et lancez-le",
          a: markup`<p>Ouvrez le fichier téléchargé et suivez les étapes. Connectez-vous ensuite dans l'application, ouvrez-y vos pages, choisissez « ${e("easyNode_e10000")} » et appuyez sur « ${e("easyNode_e10001")} ».</p>`,
        },
        {
          id: "earncorvella5en",
          q: "4. Laissez-le rattraper son retard",
          a: markup`<p>Le nœud charge d'abord tout ce qui a été écrit ici depuis le début. Cela prend de quelques heures à quelques jours ; il montre où il en est. Vous pouvez le fermer entre-temps : il reprend là où il s'est arrêté.</p>`,
        },
        {
          id: "earncorvella6en",
          q: "5. Découvrez son portefeuille",
          a: markup`<p>Le nœud a son propre portefeuille, sur la même page. Vos douze mots ne l'ouvrent pas : ses clés sont dans un fichier sur cet ordinateur. Si vous le perdez, vous perdez les pièces qui s'y trouvent.</p>`,
        },
        {
          id: "earncorvella7en",
          q: "6. Gardez une copie du portefeuille",
          a: markup`<p>Appuyez sur « ${e("easyNode_e10029")} » et mettez le fichier enregistré sur un autre appareil, par exemple une clé USB rangée dans un tiroir. Un disque cassé ne vous coûtera alors rien. Ne donnez ce fichier à personne : qui l'a peut prendre les pièces.</p>`,
        },
        {
          id: "earncorvella8en",
          q: "7. Créez une adresse",
          a: markup`<p>Dans le portefeuille du nœud, appuyez sur « ${e("easyNode_e10027")} ». Une nouvelle adresse s'affiche ; copiez-la.</p>`,
        },
        {
          id: "earncorvella9en",
          q: "8. Mettez-y des pièces",
          a: markup`<p>Ici sur ${name}, ouvrez votre portefeuille, appuyez sur « ${e("wsend")} » et collez l'adresse du nœud. Envoyez d'abord un petit montant, puis le reste quand il est arrivé. Un paiement ne revient pas.</p>`,
        },
        {
          id: "earncorvella10en",
          q: "9. Attendez qu'elles comptent",
          a: markup`<p>Les pièces doivent reposer un moment dans le nœud avant de participer. Quand elles participent, « ${e("easyNode_e10031")} » s'affiche à côté de « ${e("easyNode_e10023")} ». Laissez l'ordinateur allumé et l'application ouverte.</p>`,
        },
        {
          id: "earncorvella11en",
          q: "Combien vais-je gagner ?",
          a: markup`<p>Personne ne peut promettre une somme. Le nœud qui fait le bloc suivant est tiré au sort : plus le vôtre contient de pièces, plus il a de chances. La calculatrice de la <a href="about?id=about-easynode">page des nœuds</a> vous donne une idée.</p>`,
        },
        {
          id: "earncorvella12en",
          q: "Comment récupérer mes pièces ?",
          a: markup`<p>Elles restent à vous tout le temps. Dans le portefeuille du nœud, appuyez sur « ${e("easyNode_e10028")} » et collez votre propre adresse. Elle se trouve ici, dans votre portefeuille, sous « ${e("wrecieve")} ».</p>`,
        },
      ],
    },
    {
      id: "video",
      name: "Vidéos",
      group: [
        {
          id: "savevideo",
          q: "Puis-je garder une vidéo pour plus tard ?",
          a: markup`<p>Oui. Ouvrez le menu de la publication et choisissez « ${e("savePost")} ». Dans les applications pour ordinateur et Android, la vidéo vient avec et se regarde sans connexion. Vous retrouvez ce que vous avez gardé sous « ${e("saved")} ».</p>`,
        },
        {
          id: "permissions",
          q: "Pourquoi ne puis-je pas encore envoyer de vidéos ?",
          a: markup`<p>Les vidéos prennent beaucoup de place, alors les serveurs demandent d'abord un peu de confiance : au moins 5 ZELT sur votre compte, ou une réputation de 100. D'ici là, vous pouvez partager des vidéos d'autres sites par leur lien.</p>`,
        },
        {
          id: "stats",
          q: "Combien de personnes ont vu ma vidéo ?",
          a: markup`<p>Ouvrez vos pages et choisissez « ${e("videoCabinet")} ». Chaque vidéo y montre ses vues, ses notes et ses commentaires.</p>`,
        },
        {
          id: "technology",
          q: "Où se trouvent les vidéos ?",
          a: markup`<p>Sur des serveurs vidéo que différentes personnes font tourner pour le réseau ; la blockchain n'en garde que le lien. Pendant que vous regardez, votre appareil peut transmettre des morceaux du film à d'autres qui le regardent aussi. Vous pouvez l'éteindre dans les paramètres : « ${e("videop2psettings")} ».</p>`,
        },
        {
          id: "taking time",
          q: "Pourquoi ma vidéo met-elle si longtemps à être prête ?",
          a: markup`<p>Après l'envoi, le serveur en fait des copies de plusieurs tailles, pour qu'elle passe aussi sur un téléphone mal connecté. Pour un long film, cela prend une heure ou plus. Vous pouvez écrire votre publication entre-temps : elle paraît dès que la vidéo est prête.</p>`,
        },
      ],
    },
    {
      id: "Uploading",
      name: "Comment envoyer une vidéo",
      group: [
        {
          id: "Uploading1",
          q: "Que puis-je envoyer ?",
          a: markup`<p>Des fichiers vidéo et audio jusqu'à 4 Go, de presque tous les formats : mp4, mov, mkv, avi et d'autres. Il faut que vous ayez le droit de les publier.</p>`,
        },
        {
          id: "Uploading2",
          q: "1. Commencez une publication",
          a: markup`<p>Cliquez dans le champ « ${e("whatsnew")} », en haut de la page d'accueil.</p>`,
        },
        {
          id: "Uploading3",
          q: "2. Ajoutez la vidéo",
          a: markup`<p>Appuyez sur « ${e("peertubeAddVideo")} » sous le champ, puis sur « ${e("selectVideoFile")} ».</p>`,
        },
        {
          id: "Uploading4",
          q: "3. Laissez-la voyager",
          a: markup`<p>Vous voyez où elle en est. Vous pouvez réduire la fenêtre et continuer à écrire. Si la connexion se coupe, l'envoi reprend tout seul ; si vous avez fermé la page, choisissez le même fichier.</p>`,
        },
        {
          id: "Uploading5",
          q: "4. Dites de quoi il s'agit",
          a: markup`<p>Donnez un titre à la vidéo, écrivez quelques mots et ajoutez des tags pour qu'on la trouve.</p>`,
        },
        {
          id: "Uploading6",
          q: "5. Choisissez une image",
          a: markup`<p>On la voit avant de lancer la vidéo. Le serveur en propose une, tirée du film ; « ${e("art_changecover")} » en prend une autre.</p>`,
        },
        {
          id: "Uploading7",
          q: "6. Publiez-la",
          a: markup`<p>Appuyez sur « ${e("spost")} ». Les publications sont publiques et restent dans la blockchain : relisez une dernière fois. Une vidéo qui n'est pas publiée dans les trois semaines est effacée du serveur.</p>`,
        },
      ],
    },
    {
      id: "Myvideos",
      name: "Vos vidéos en un seul endroit",
      group: [
        {
          id: "Myvideos1",
          q: "Où sont toutes mes vidéos ?",
          a: markup`<p>Ouvrez vos pages et choisissez « ${e("videoCabinet")} ». Ce que vous avez publié y est à côté de ce qui attend encore sa publication.</p>`,
        },
        {
          id: "Myvideos2",
          q: "Comment en trouver une parmi beaucoup ?",
          a: markup`<p>Écrivez un mot de son nom dans le champ de recherche, ou changez l'ordre de la liste : par date, note ou nombre de commentaires.</p>`,
        },
        {
          id: "Myvideos3",
          q: "Comment publier une vidéo déjà envoyée ?",
          a: markup`<p>Cherchez-la sous « ${e("unPostedVideos")} » et appuyez sur « ${e("attachVideoLenta")} ». La publication s'ouvre avec la vidéo dedans.</p>`,
        },
        {
          id: "Myvideos4",
          q: "Puis-je changer son image ?",
          a: markup`<p>Oui, avec « ${e("editWallpaper")} » dans le menu de la vidéo. Les publications montrent aussi la nouvelle image.</p>`,
        },
        {
          id: "Myvideos5",
          q: "Puis-je changer son nom ou sa description ?",
          a: markup`<p>Oui. Tant qu'elle n'est pas publiée, avec « ${e("editVideoDescription")} » dans le menu de la vidéo ; ensuite, dans le menu de sa publication.</p>`,
        },
        {
          id: "Myvideos6",
          q: "Comment supprimer une vidéo ?",
          a: markup`<p>Avec « ${e("removeVideo")} » dans son menu. Le film disparaît alors du serveur et ne revient pas. La publication qui le montrait reste, sans le film, jusqu'à ce que vous la supprimiez aussi.</p>`,
        },
      ],
    },
    {
      id: "roadmap",
      name,
      group: [
        {
          id: "walletaddresses",
          q: "Quelle est la différence entre mon adresse et celles de mon portefeuille ?",
          a: markup`<p>Votre adresse appartient à votre compte : tout le monde voit ce qu'elle reçoit et envoie. Les adresses de votre portefeuille ne sont pas liées à votre profil. Les mêmes douze mots ouvrent les deux.</p>`,
        },
        {
          id: "linktoprofile",
          q: "Comment inviter quelqu'un ?",
          a: markup`<p>Ouvrez votre page, choisissez « ${e("shareAuthor")} » et envoyez le lien. Qui arrive par ce lien vous suit aussitôt.</p>`,
        },
        {
          id: "starsystem",
          q: "Que veulent dire les étoiles ?",
          a: markup`<p>De trois à cinq étoiles, elles disent combien une publication vous plaît et font monter la réputation de son auteur. Une ou deux étoiles sont réservées à ce qui est interdit ici : violence, spam, œuvres volées. Si une publication ne vous plaît pas, passez simplement. Une note ne se change pas et ne se reprend pas.</p>`,
        },
        {
          id: "updateprofiletime",
          q: "Combien de fois puis-je changer mon profil ?",
          a: markup`<p>Une fois par heure. Tout le monde voit le changement quand il est dans le bloc suivant, en général après une ou deux minutes.</p>`,
        },
        {
          id: "mobileapp",
          q: "Y a-t-il une application pour mon téléphone ?",
          a: markup`<p>Pour Android, il y en a une sur la <a href="about?id=about-download">page de téléchargement</a>. Sur un iPhone, ouvrez ce site dans le navigateur et <a href="corvella_iphone">ajoutez-le à l'écran d'accueil</a>.</p>`,
        },
        {
          id: "postinglimit",
          q: "Combien puis-je écrire en un jour ?",
          a: markup`<p>Cela dépend de votre réputation et grandit avec elle. Ce qui vous reste aujourd'hui est dans vos pages, sous « ${e("limits")} ». Les limites empêchent les machines d'inonder le réseau et se remplissent en un jour.</p>`,
        },
        {
          id: "reputation",
          q: "Qu'est-ce que la réputation ?",
          a: markup`<p>Un nombre qui montre comment les autres notent ce que vous écrivez. Les bonnes notes le font monter, les mauvaises le font baisser. Avec une réputation plus haute, vous pouvez faire plus en un jour et envoyer des vidéos.</p>`,
        },
        {
          id: "deletepostoruser",
          q: "Puis-je reprendre une publication ou supprimer mon compte ?",
          a: markup`<p>Vous changez et supprimez une publication dans son menu. Elle disparaît alors de ${name}, mais des copies peuvent rester pour toujours dans la blockchain. Le compte se supprime dans les paramètres, et c'est aussi définitif. N'écrivez rien que vous devriez reprendre.</p>`,
        },
        {
          id: "usersearch",
          q: "Comment trouver des gens ?",
          a: markup`<p>Écrivez leur nom dans le champ de recherche, en haut. Il trouve aussi les publications et les tags.</p>`,
        },
        {
          id: "follow",
          q: "Comment suivre quelqu'un ?",
          a: markup`<p>Ouvrez sa page et appuyez sur « ${e("follow")} ». Ses publications apparaissent alors sous « ${e("e13137")} ». Tout le monde peut voir qui vous suivez.</p>`,
        },
        {
          id: "otherbrowsers",
          q: `Dans quels navigateurs ${name} fonctionne-t-il ?`,
          a: markup`<p>Dans tous les navigateurs actuels : Chrome, Edge, Firefox, Safari et leurs cousins. Si quelque chose a l'air faux, mettez d'abord le navigateur à jour.</p>`,
        },
        {
          id: "replypost",
          q: "Comment répondre à une publication ?",
          a: markup`<p>Écrivez un commentaire en dessous. Pour répondre à un commentaire, appuyez sur « ${e("reply")} » sous celui-ci. Vous pouvez aussi repartager la publication avec quelques mots à vous.</p>`,
        },
        {
          id: "addtags",
          q: "À quoi servent les tags ?",
          a: markup`<p>On trouve votre publication grâce à eux. Écrivez un mot précédé de #, ou choisissez-en un sous la publication. Deux ou trois qui conviennent valent mieux que dix qui ne vont pas.</p>`,
        },
        {
          id: "usepublicaddress",
          q: "Quelqu'un peut-il se connecter avec mon adresse ?",
          a: markup`<p>Non. Votre adresse est comme le numéro de votre maison : vous pouvez la donner à qui veut vous envoyer des pièces. Seuls les douze mots ou la clé privée ouvrent la porte. Personne de ${name} ne vous les demandera jamais.</p>`,
        },
        {
          id: "desktopmac",
          q: "Y a-t-il une application pour mon ordinateur ?",
          a: markup`<p>Oui, pour Windows, macOS et Linux, sur la <a href="about?id=about-download">page de téléchargement</a>. Elle marche aussi là où ce site est bloqué, et garde des vidéos pour plus tard.</p>`,
        },
        {
          id: "dark-mode",
          q: "Y a-t-il un thème sombre ?",
          a: markup`<p>Oui. Ouvrez les paramètres et choisissez « ${e("e13267")} » sous « ${e("settingsTheme")} ».</p>`,
        },
        {
          id: "banning",
          q: "Peut-on fermer mon compte ?",
          a: markup`<p>Aucune entreprise ne le peut. Mais les gens d'ici décident ensemble de ce qu'ils ne veulent pas : un jury peut cacher ce qui enfreint les règles, et un compte dont la réputation tombe à -12 ne peut plus écrire. Chacun peut aussi vous bloquer pour lui-même. Vous pouvez toujours lire, et vos pièces restent à vous.</p>`,
        },
        {
          id: "Apple App",
          q: "Pourquoi n'y a-t-il pas d'application dans la boutique d'Apple ?",
          a: markup`<p>Une boutique peut retirer une application à tout moment. Sur l'iPhone, ${name} vit donc dans le navigateur : <a href="corvella_iphone">ajoutez-le à l'écran d'accueil</a>, et il s'ouvre comme n'importe quelle autre application.</p>`,
        },
        {
          id: "Missing ZELKT",
          q: "Où sont mes pièces ?",
          a: markup`<p>Regardez d'abord si vous êtes dans le bon compte : chacun a son portefeuille. Des pièces tout juste envoyées mettent quelques minutes. Celles qui sont en staking ou attendent leur bloc comptent plus tard. Vos paiements sont dans le portefeuille avec leur date et leur état ; l'<a href="/blockexplorer/">explorateur de blocs</a> montre la même chose à tous.</p>`,
        },
      ],
    },
  ],
});

export default questions;
