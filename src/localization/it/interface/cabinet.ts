/** The list of one's own videos: what waits for its post, what has one, and what can be done with both. */
import type { Catalogue } from "../../texts";

export const texts = (): Catalogue => ({
  cabinet_upload: "Carica",
  cabinet_search: "Cerca tra i tuoi video",
  cabinet_id_desc: "Prima i più recenti",
  cabinet_id_asc: "Prima i meno recenti",
  cabinet_score_desc: "I meglio valutati",
  cabinet_score_asc: "I peggio valutati",
  cabinet_comment_desc: "Con più commenti",
  cabinet_comment_asc: "Con meno commenti",
  cabinet_left: (size) => `Restano ${size}`,
  cabinet_noLimit: "Senza limiti",
  cabinet_kept: (date) => `Resta qui fino al ${date} se non lo pubblichi`,
  cabinet_processed: "Il server lo sta preparando. Poi potrai pubblicarlo",
  cabinet_silent: "Il suo server non risponde",
  cabinet_gone: "Il suo server non ha più questo video. Il post c'è ancora",
  cabinet_goneLabel: "Rimosso",
  cabinet_changing: "In modifica",
  cabinet_changingNote: "Il nuovo testo appare tra circa un minuto",
  cabinet_posting: "In pubblicazione",
  cabinet_removing: "In rimozione",
  cabinet_serversSilent: (servers) =>
    `Nessuna risposta da ${servers}. I video che si trovano lì sono nell'elenco, ma alcuni dati possono mancare`,
  cabinet_listMissing:
    "Il tuo server video non ha inviato l'elenco dei tuoi video. Ecco quelli che questo dispositivo ricorda",
  cabinet_postsUnknown: "Non siamo riusciti a sapere quali di questi video hai già pubblicato",
  cabinet_postedMissing: "Non siamo riusciti a caricare tutti i tuoi video pubblicati",
  cabinet_quotaMissing: "Non siamo riusciti a caricare il tuo limite",
  cabinet_notFound: "Nessuno dei tuoi video contiene queste parole",
  cabinet_more: (name) => `Altro per «${name}»`,
  cabinet_removeTitle: (name) => `Rimuovere «${name}»?`,
  cabinet_removeQuestion: "Il video sparisce per sempre dal suo server.",
  cabinet_removePostedQuestion:
    "Il video sparisce per sempre dal suo server. Il tuo post resta, con i suoi commenti, ma non mostra più alcun video.",
  cabinet_leftQuestion:
    "Il server di questo video ha lasciato la rete, quindi lì nessuno può più rimuoverlo. Toglierlo da questo elenco?",
  cabinet_takeOff: "Toglilo dall'elenco",
  cabinet_leftPosted:
    "Il server del video ha lasciato la rete, quindi nessuno può più rimuoverlo da lì. Puoi comunque eliminare il post.",
  cabinet_keep: "Tienilo",
  cabinet_unnamed: "Senza nome",
});
