/** Words that many screens use, but not the first. */
import type { Catalogue } from "../../texts";

export const texts = (): Catalogue => ({
  // Buttons that everybody uses
  ok: "OK",
  dsa: "No volver a mostrar",
  dontShowAgain: "No volver a mostrar",
  dcode: "Código",
  dcopyToClipboard: "Copiar al portapapeles",
  dwarning: "Aviso",
  dyesclose: "Sí, cerrar",
  remove: "Quitar",
  continue: "continuar",
  showmore: "Mostrar más",
  showall: "Mostrar todo",
  successcopied: "Texto copiado",
  urlsuccesscopied: "Enlace copiado",

  // Waiting
  pleasewait: "Espera un momento",

  // Times
  fewseconds: "Hace unos segundos",
  oneminute: "Hace un minuto",
  minutes: (count) => `Hace ${count} minutos`,
  tenminutes: "Hace diez minutos",
  halfanhour: "Hace media hora",
  anhour: "Hace una hora",
  today: "Hoy a las",
});
