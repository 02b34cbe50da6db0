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
});
