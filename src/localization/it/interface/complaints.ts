/** Complaints about posts, comments and people, and the jury that decides on them. */
import type { Catalogue } from "../../texts";

export const texts = (name: string): Catalogue => ({
  // Complaints
  lowstar1: "Per ora 1 e 2 stelle si danno solo ai contenuti vietati:",
  lowstar_reason_1: "Erotismo o pornografia",
  lowstar_reason_2: "Sfruttamento di minori",
  lowstar_reason_3: "Minaccia diretta di violenza",
  lowstar_reason_4: "Droghe illegali",
  lowstar_reason_5: "Contenuto protetto da copyright",
  lowstar_reason_6: "Spam",
  lowstar2: "Non dare 1 o 2 stelle per altri motivi.",
  lowstar3: "Se un post semplicemente non ti piace, vai oltre o blocca l'autore.",
  lowstaragree: "Confermo che questo post contiene uno di questi tipi di contenuti vietati",
  e13148: "Vuoi segnalare questo post?",
  lcomlaindialog: "Vuoi segnalare questo post?",
  complain_success: "La tua segnalazione è stata inviata",

  // The jury
  juryQuestionPost: `Confermi che questo post non deve stare su ${name} per il seguente motivo`,
  juryQuestionComment: `Confermi che questo commento non deve stare su ${name} per il seguente motivo`,
  juryQuestionUser: `Confermi che questo utente viola le regole di ${name} per il seguente motivo`,
  juryvote_success: "Il tuo voto è stato inviato",
  juryconfirm: "Confermi la tua decisione?",
  juryCaptionPost: `Il post viola le regole di ${name} sui contenuti?`,
  juryCaptionComment: `Il commento viola le regole di ${name} sui contenuti?`,
  juryCaptionUser: `Il profilo dell'utente viola le regole di ${name} sui contenuti?`,
  juryCaptionCollection: `La raccolta (titolo, descrizione, copertina) viola le regole di ${name} sui contenuti?`,
  juryCaptionReason: "Motivo",
  juryYes: "Sì, le viola",
  juryNo: "No, non le viola",
  juryEmpty: "Al momento non c'è nulla da giudicare",
  sysmodcrv: "Il sistema di moderazione dei contenuti su Corvella",
});
