/** Words that many screens use, but not the first. */
import type { Catalogue } from "../../texts";

export const texts = (): Catalogue => ({
  // Buttons that everybody uses
  ok: "OK",
  dsa: "Non mostrare più",
  dontShowAgain: "Non mostrare più",
  dcode: "Codice",
  dcopyToClipboard: "Copia negli appunti",
  dwarning: "Attenzione",
  dyesclose: "Sì, chiudi",
  remove: "Rimuovi",
  continue: "continua",
  showmore: "Mostra di più",
  showall: "Mostra tutto",
  successcopied: "Testo copiato",
  urlsuccesscopied: "Link copiato",

  // Waiting
  pleasewait: "Attendi",

  // Times
  fewseconds: "Pochi secondi fa",
  oneminute: "Un minuto fa",
  minutes: (count) => `${count} minuti fa`,
  tenminutes: "Dieci minuti fa",
  halfanhour: "Mezz'ora fa",
  anhour: "Un'ora fa",
  today: "Oggi alle",

  // What has happened to an account or to a request
  pleaseTryAgain: "Qualcosa è andato storto. Riprova",
  id189_1: "La sessione è terminata. Accedi di nuovo",
  e13229: "Questa chiave privata non è valida",
  lockedaccount: "Il tuo account è bloccato per le segnalazioni ricevute o per decisione della giuria",
});
