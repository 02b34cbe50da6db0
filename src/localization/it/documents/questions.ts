/** Questions and answers, in groups. */
import { markup } from "../../../base/safe-html";
import type { Documents, LongText } from "../../documents";

/**
 * Builds the Italian help as groups of questions, each answer a piece of HTML made by the markup
 * tag, while headings and questions are plain strings. Nothing is built until the function is
 * called with the application's name and with e, which is given the key of a label and puts the
 * result between « ». Instructions thus follow the wording of the buttons they describe:
 * e("limits") uses a key that the Italian activity texts define as "Limiti". The arrays fix the
 * order of groups and questions, and the ids stand apart from the translated words.
 */
const questions: LongText<Documents["questions"]> = ({ name }, e) => ({
  groups: [
    {
      id: "how-it-works",
      name: `Come funziona ${name}`,
      group: [
        {
          id: "what-is",
          q: `Che cos'è ${name}?`,
          a: markup`<p>Un social network che non è di nessuno. Scrivi post, articoli e commenti, condividi foto e video e valuti quello che scrivono gli altri. Tutto è custodito da molti computer in molti paesi: nessuna azienda può spegnerlo, venderlo o cambiarne le regole da un giorno all'altro.</p>`,
        },
        {
          id: "how-it-words",
          q: "Come comincio?",
          a: markup`<p>Per leggere non serve un account. Per scrivere premi «${e("signupmenu")}»: scegli un nome, annoti dodici parole e risolvi un piccolo rompicapo. Non costa niente. La rete ti regala poi qualche moneta per i primi post, di solito in pochi minuti. Nessuno ti chiede email o numero di telefono.</p>`,
        },
        {
          id: "signback",
          q: "Come rientro? E se perdo le mie parole?",
          a: markup`<p>Con le tue dodici parole o con la chiave privata. Premi «${e("signinmenu")}» e scrivile nel loro ordine. Sono insieme il tuo nome e la tua password. Se le perdi, perdi l'account: nessuno può rimandartele, nemmeno chi fa ${name}. Scrivile su carta e tienila a casa.</p>`,
        },
        {
          id: "behind-scenes",
          q: "Che cosa succede quando pubblico, e chi lo vede?",
          a: markup`<p>Il tuo dispositivo firma il post con la tua chiave e lo manda alla rete. In pochi secondi gli altri possono leggerlo, anche senza account: considera pubblico ogni post. Circa un minuto dopo è scritto nel blocco successivo, e da allora ogni nodo ne ha una copia. Se la connessione cade, il post aspetta sul dispositivo e parte da solo. Le chat private sono cifrate.</p>`,
        },
        {
          id: "blocks",
          q: "Che cos'è un blocco?",
          a: markup`<p>Una pagina di un libro che molti ricopiano. Più o meno ogni minuto la rete riempie una pagina nuova con tutto ciò che è stato appena scritto, valutato e pagato. Nessuna pagina viene strappata. Per questo nessuno può cambiare le tue parole di nascosto, e per questo nemmeno tu puoi ritirarle del tutto.</p>`,
        },
      ],
    },
    {
      id: "zeltcoin",
      name: "Zeltcoin (ZELT)",
      group: [
        {
          id: "app-store",
          q: "A che cosa servono qui le monete?",
          a: markup`<p>Tutto ciò che scrivi ne richiede una quantità minima, così le macchine non possono inondare la rete. Puoi anche ringraziare un autore, abbonarti a qualcuno o far mostrare più spesso un post. Per tutti i giorni bastano le monete dell'inizio.</p>`,
        },
        {
          id: "zeltcoinstock",
          q: "Chi fa le monete nuove e quanto valgono?",
          a: markup`<p>La rete stessa. Le dà ai nodi che la tengono in funzione. Nessuno può farne più di quanto permettono le regole; le cifre sono nell'<a href="/blockexplorer/">esploratore dei blocchi</a>. Il prezzo lo fanno chi compra e chi vende. Cambia ogni giorno e può scendere a zero.</p>`,
        },
      ],
    },
    {
      id: "buy-zelt",
      name: "Come comprare ZELT",
      group: [
        {
          id: "buy-zelt1",
          q: "Dove posso comprare ZELT?",
          a: markup`<p>Da altre persone su ${name}, che accettano denaro, oppure nel tuo portafoglio con un'altra criptovaluta: lì premi «${e("buy")}».</p>`,
        },
        {
          id: "buy-zelt23",
          q: "Come trovo un venditore?",
          a: markup`<p>Guarda le offerte del mercato e chi le ha scritte. Scegli qualcuno con una buona reputazione che è qui da un po'.</p>`,
        },
        {
          id: "buy-zelt3",
          q: "Di che cosa parliamo prima?",
          a: markup`<p>Del prezzo, di come paghi e di chi comincia. Scrivi al venditore in chat e lascia lì quello che avete concordato.</p>`,
        },
        {
          id: "buy-zelt4",
          q: "Di che cosa ha bisogno il venditore?",
          a: markup`<p>Solo del tuo indirizzo. Lo trovi nel tuo portafoglio, sotto «${e("wrecieve")}». Non dare mai a nessuno le tue dodici parole: aprono il tuo account.</p>`,
        },
        {
          id: "buy-zelt5",
          q: "Quando arrivano le monete?",
          a: markup`<p>Di solito pochi minuti dopo l'invio. Il tuo portafoglio le mostra da solo.</p>`,
        },
        {
          id: "buy-zelt6",
          q: "E se qualcosa va storto?",
          a: markup`<p>Nessuno può riportare indietro un pagamento, nemmeno ${name}. Perciò comincia con un piccolo importo e compra altro quando è arrivato.</p>`,
        },
      ],
    },
    {
      id: "earncorvellaen",
      name: "Come tenere un nodo e guadagnare ZELT",
      group: [
        {
          id: "earncorvella1en",
          q: "Che cos'è un nodo?",
          a: markup`<p>Un programma che custodisce una copia della rete e la passa ad altri. Più persone ne hanno uno, più è difficile far tacere qualcuno. Ogni tanto un nodo fa il blocco successivo, e la rete lo paga con monete nuove.</p>`,
        },
        {
          id: "earncorvella2en",
          q: "1. Guarda il tuo computer",
          a: markup`<p>Deve restare acceso giorno e notte, con una connessione stabile, 5 GB di memoria libera e almeno 50 GB liberi su un SSD. Va bene Windows o Linux. Non occorre che sia veloce.</p>`,
        },
        {
          id: "earncorvella3en",
          q: "2. Scarica il nodo",
          a: markup`<p>Arriva con l'applicazione di ${name} per computer. Prendila dalla nostra <a href="about?id=about-easynode">pagina dei nodi</a> e da nessun'altra parte. I programmi di altre fonti possono rubare le monete che ci metti.</p>`,
        },
        {
          id: "earncorvella4en",
          q: "3. Installalo e avvialo",
          a: markup`<p>Apri il file scaricato e segui i passaggi. Poi accedi nell'applicazione, apri lì le tue pagine, scegli «${e("easyNode_e10000")}» e premi «${e("easyNode_e10001")}».</p>`,
        },
        {
          id: "earncorvella5en",
          q: "4. Lascia che si aggiorni",
          a: markup`<p>Il nodo carica prima tutto quello che è stato scritto qui dall'inizio. Ci vogliono da qualche ora a qualche giorno, e mostra a che punto è. Intanto puoi chiuderlo: riprende da dove si era fermato.</p>`,
        },
        {
          id: "earncorvella6en",
          q: "5. Conosci il suo portafoglio",
          a: markup`<p>Il nodo ha un portafoglio suo, nella stessa pagina. Le tue dodici parole non lo aprono: le sue chiavi sono in un file su questo computer. Se lo perdi, perdi le monete che ci sono dentro.</p>`,
        },
        {
          id: "earncorvella7en",
          q: "6. Tieni una copia del portafoglio",
          a: markup`<p>Premi «${e("easyNode_e10029")}» e metti il file salvato su un altro dispositivo, per esempio una chiavetta USB in un cassetto. Così un disco rotto non ti costa niente. Non dare il file a nessuno: chi ce l'ha può prendersi le monete.</p>`,
        },
        {
          id: "earncorvella8en",
          q: "7. Crea un indirizzo",
          a: markup`<p>Nel portafoglio del nodo premi «${e("easyNode_e10027")}». Ti mostra un nuovo indirizzo: copialo.</p>`,
        },
        {
          id: "earncorvella9en",
          q: "8. Mettici delle monete",
          a: markup`<p>Qui su ${name} apri il tuo portafoglio, premi «${e("wsend")}» e incolla l'indirizzo del nodo. Manda prima un piccolo importo e il resto quando è arrivato. I pagamenti non tornano indietro.</p>`,
        },
        {
          id: "earncorvella10en",
          q: "9. Aspetta che contino",
          a: markup`<p>Le monete devono riposare un po' nel nodo prima di partecipare. Quando partecipano, accanto a «${e("easyNode_e10023")}» compare «${e("easyNode_e10031")}». Lascia acceso il computer e aperta l'applicazione.</p>`,
        },
        {
          id: "earncorvella11en",
          q: "Quanto guadagnerò?",
          a: markup`<p>Nessuno può promettere una cifra. Quale nodo fa il blocco successivo lo decide la sorte: più monete ha il tuo, più probabilità ci sono. La calcolatrice nella <a href="about?id=about-easynode">pagina dei nodi</a> ti dà un'idea.</p>`,
        },
        {
          id: "earncorvella12en",
          q: "Come riprendo le mie monete?",
          a: markup`<p>Restano sempre tue. Nel portafoglio del nodo premi «${e("easyNode_e10028")}» e incolla il tuo indirizzo. È qui nel tuo portafoglio, sotto «${e("wrecieve")}».</p>`,
        },
      ],
    },
    {
      id: "video",
      name: "Video",
      group: [
        {
          id: "savevideo",
          q: "Posso tenere un video per dopo?",
          a: markup`<p>Sì. Apri il menu del post e scegli «${e("savePost")}». Nelle applicazioni per computer e Android il video viene con lui e si guarda senza connessione. Quello che hai salvato è sotto «${e("saved")}».</p>`,
        },
        {
          id: "permissions",
          q: "Perché non posso ancora caricare video?",
          a: markup`<p>I video occupano molto spazio, perciò i server chiedono prima un po' di fiducia: almeno 5 ZELT sull'account o una reputazione di 100. Fino ad allora puoi condividere video di altri siti con il loro link.</p>`,
        },
        {
          id: "stats",
          q: "Quante persone hanno visto il mio video?",
          a: markup`<p>Apri le tue pagine e scegli «${e("videoCabinet")}». Lì ogni video mostra visualizzazioni, valutazioni e commenti.</p>`,
        },
        {
          id: "technology",
          q: "Dove stanno i video?",
          a: markup`<p>Su server video che persone diverse tengono per la rete; nella blockchain c'è solo il link. Mentre guardi, il tuo dispositivo può passare parti del film ad altri che lo stanno guardando. Puoi spegnerlo nelle impostazioni: «${e("videop2psettings")}».</p>`,
        },
        {
          id: "taking time",
          q: "Perché ci vuole tanto prima che il mio video parta?",
          a: markup`<p>Dopo il caricamento il server ne fa copie di varie dimensioni, così si vede anche su un telefono con poca connessione. Per un film lungo ci vuole un'ora o più. Intanto puoi scrivere il post: appare appena il video è pronto.</p>`,
        },
      ],
    },
    {
      id: "Uploading",
      name: "Come caricare un video",
      group: [
        {
          id: "Uploading1",
          q: "Che cosa posso caricare?",
          a: markup`<p>File video e audio fino a 4 GB, quasi di ogni tipo: mp4, mov, mkv, avi e altri. Deve essere qualcosa che puoi pubblicare.</p>`,
        },
        {
          id: "Uploading2",
          q: "1. Comincia un post",
          a: markup`<p>Fai clic nel campo «${e("whatsnew")}», in alto nella pagina iniziale.</p>`,
        },
        {
          id: "Uploading3",
          q: "2. Aggiungi il video",
          a: markup`<p>Premi «${e("peertubeAddVideo")}» sotto il campo, poi «${e("selectVideoFile")}».</p>`,
        },
        {
          id: "Uploading4",
          q: "3. Lascialo viaggiare",
          a: markup`<p>Vedi a che punto è. Puoi rimpicciolire la finestra e continuare a scrivere. Se la connessione cade, il caricamento riprende da solo; se hai chiuso la pagina, scegli di nuovo lo stesso file.</p>`,
        },
        {
          id: "Uploading5",
          q: "4. Di' di che cosa parla",
          a: markup`<p>Dai un titolo al video, scrivi qualche parola e aggiungi dei tag perché lo trovino.</p>`,
        },
        {
          id: "Uploading6",
          q: "5. Scegli un'immagine",
          a: markup`<p>Si vede prima di avviare il video. Il server ne propone una presa dal film; con «${e("art_changecover")}» ne metti un'altra.</p>`,
        },
        {
          id: "Uploading7",
          q: "6. Pubblicalo",
          a: markup`<p>Premi «${e("spost")}». I post sono pubblici e restano nella blockchain, quindi guarda ancora una volta prima. Un video che non viene pubblicato entro tre settimane è cancellato dal server.</p>`,
        },
      ],
    },
    {
      id: "Myvideos",
      name: "I tuoi video in un posto solo",
      group: [
        {
          id: "Myvideos1",
          q: "Dove sono tutti i miei video?",
          a: markup`<p>Apri le tue pagine e scegli «${e("videoCabinet")}». Lì quello che hai pubblicato sta accanto a quello che aspetta ancora il suo post.</p>`,
        },
        {
          id: "Myvideos2",
          q: "Come ne trovo uno fra tanti?",
          a: markup`<p>Scrivi una parola del suo nome nel campo di ricerca, o cambia l'ordine dell'elenco: per data, valutazione o numero di commenti.</p>`,
        },
        {
          id: "Myvideos3",
          q: "Come pubblico un video già caricato?",
          a: markup`<p>Cercalo sotto «${e("unPostedVideos")}» e premi «${e("attachVideoLenta")}». Il post si apre con il video dentro.</p>`,
        },
        {
          id: "Myvideos4",
          q: "Posso cambiare la sua immagine?",
          a: markup`<p>Sì, con «${e("editWallpaper")}» nel menu del video. Anche i post mostrano l'immagine nuova.</p>`,
        },
        {
          id: "Myvideos5",
          q: "Posso cambiare il nome o la descrizione?",
          a: markup`<p>Sì. Finché non lo pubblichi, con «${e("editVideoDescription")}» nel menu del video; dopo, nel menu del suo post.</p>`,
        },
        {
          id: "Myvideos6",
          q: "Come cancello un video?",
          a: markup`<p>Con «${e("removeVideo")}» nel suo menu. Il film sparisce dal server e non torna. Il post che lo mostrava resta, senza il film, finché non cancelli anche quello.</p>`,
        },
      ],
    },
    {
      id: "roadmap",
      name,
      group: [
        {
          id: "walletaddresses",
          q: "Che differenza c'è fra il mio indirizzo e quelli del portafoglio?",
          a: markup`<p>Il tuo indirizzo è dell'account: tutti vedono che cosa riceve e che cosa manda. Gli indirizzi del portafoglio non sono legati al tuo profilo. Le stesse dodici parole aprono entrambi.</p>`,
        },
        {
          id: "linktoprofile",
          q: "Come invito qualcuno?",
          a: markup`<p>Apri la tua pagina, scegli «${e("shareAuthor")}» e manda il link. Chi arriva da lì ti segue subito.</p>`,
        },
        {
          id: "starsystem",
          q: "Che cosa vogliono dire le stelle?",
          a: markup`<p>Da tre a cinque stelle dicono quanto ti piace un post e alzano la reputazione di chi l'ha scritto. Una o due sono solo per ciò che qui è vietato, come violenza, spam o opere rubate. Se un post semplicemente non ti piace, vai avanti. Una valutazione non si cambia e non si ritira.</p>`,
        },
        {
          id: "updateprofiletime",
          q: "Ogni quanto posso cambiare il profilo?",
          a: markup`<p>Una volta all'ora. Tutti vedono il cambiamento quando è nel blocco successivo, di solito dopo uno o due minuti.</p>`,
        },
        {
          id: "mobileapp",
          q: "C'è un'app per il mio telefono?",
          a: markup`<p>Per Android ce n'è una nella <a href="about?id=about-download">pagina dei download</a>. Su un iPhone apri questo sito nel browser e <a href="corvella_iphone">aggiungilo alla schermata Home</a>.</p>`,
        },
        {
          id: "postinglimit",
          q: "Quanto posso scrivere in un giorno?",
          a: markup`<p>Dipende dalla tua reputazione e cresce con lei. Quello che resta oggi è nelle tue pagine, sotto «${e("limits")}». I limiti impediscono alle macchine di inondare la rete e si riempiono di nuovo in un giorno.</p>`,
        },
        {
          id: "reputation",
          q: "Che cos'è la reputazione?",
          a: markup`<p>Un numero che mostra come gli altri valutano quello che scrivi. Le valutazioni buone lo alzano, quelle cattive lo abbassano. Con una reputazione più alta puoi fare di più in un giorno e caricare video.</p>`,
        },
        {
          id: "deletepostoruser",
          q: "Posso ritirare un post o eliminare il mio account?",
          a: markup`<p>Cambi ed elimini un post dal suo menu. Allora sparisce da ${name}, ma nella blockchain possono restarne copie per sempre. L'account si elimina nelle impostazioni, e anche questo è definitivo. Non scrivere niente che dovresti ritirare.</p>`,
        },
        {
          id: "usersearch",
          q: "Come trovo le persone?",
          a: markup`<p>Scrivi il loro nome nel campo di ricerca in alto. Trova anche post e tag.</p>`,
        },
        {
          id: "follow",
          q: "Come seguo qualcuno?",
          a: markup`<p>Apri la sua pagina e premi «${e("follow")}». I suoi post appaiono allora sotto «${e("e13137")}». Tutti possono vedere chi segui.</p>`,
        },
        {
          id: "otherbrowsers",
          q: `In quali browser funziona ${name}?`,
          a: markup`<p>In tutti quelli attuali: Chrome, Edge, Firefox, Safari e i loro parenti. Se qualcosa sembra sbagliato, prima aggiorna il browser.</p>`,
        },
        {
          id: "replypost",
          q: "Come rispondo a un post?",
          a: markup`<p>Scrivi un commento sotto. Per rispondere a un commento premi «${e("reply")}» sotto di lui. Puoi anche ricondividere il post con qualche parola tua.</p>`,
        },
        {
          id: "addtags",
          q: "A che cosa servono i tag?",
          a: markup`<p>Con loro si trova il tuo post. Scrivi una parola con # davanti o scegline una sotto il post. Due o tre giusti valgono più di dieci sbagliati.</p>`,
        },
        {
          id: "usepublicaddress",
          q: "Qualcuno può entrare con il mio indirizzo?",
          a: markup`<p>No. Il tuo indirizzo è come il numero di casa: puoi darlo a chiunque voglia mandarti monete. La porta la aprono solo le dodici parole o la chiave privata. Nessuno di ${name} te le chiederà mai.</p>`,
        },
        {
          id: "desktopmac",
          q: "C'è un'applicazione per il mio computer?",
          a: markup`<p>Sì, per Windows, macOS e Linux, nella <a href="about?id=about-download">pagina dei download</a>. Funziona anche dove questo sito è bloccato e tiene i video per dopo.</p>`,
        },
        {
          id: "dark-mode",
          q: "C'è un tema scuro?",
          a: markup`<p>Sì. Apri le impostazioni e scegli «${e("e13267")}» sotto «${e("settingsTheme")}».</p>`,
        },
        {
          id: "banning",
          q: "Il mio account può essere chiuso?",
          a: markup`<p>Nessuna azienda può farlo. Ma le persone qui decidono insieme che cosa non vogliono: una giuria può nascondere ciò che viola le regole, e un account la cui reputazione scende a -12 non può più scrivere. Ognuno può anche bloccarti per sé. Tu puoi ancora leggere, e le tue monete restano tue.</p>`,
        },
        {
          id: "Apple App",
          q: "Perché non c'è un'app nel negozio di Apple?",
          a: markup`<p>Un negozio può togliere un'app in qualsiasi momento. Perciò sull'iPhone ${name} vive nel browser: <a href="corvella_iphone">aggiungilo alla schermata Home</a> e si apre come ogni altra app.</p>`,
        },
        {
          id: "Missing ZELKT",
          q: "Dove sono le mie monete?",
          a: markup`<p>Guarda prima se sei nell'account giusto: ognuno ha il suo portafoglio. Le monete appena mandate ci mettono qualche minuto. Quelle in staking o in attesa del loro blocco contano più tardi. I tuoi pagamenti sono nel portafoglio con data e stato; l'<a href="/blockexplorer/">esploratore dei blocchi</a> mostra a tutti la stessa cosa.</p>`,
        },
      ],
    },
  ],
});

/**
 * The function itself is exported, so name and labels are filled in by whoever calls it. Step
 * numbers are typed into the questions and trail the ids by one: earncorvella2en is "1." and
 * Uploading7 is "6.", so moving a step means renumbering by hand. Limits such as 4 GB, 5 ZELT or a
 * reputation of 100 are also plain text and follow no setting; the -12 under banning is repeated
 * in racism.ts and has to change in both. Links beginning with "about?" resolve against the
 * current page's address, those beginning with "/" against the site's root.
 */
export default questions;
