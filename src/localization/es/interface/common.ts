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

  // What has happened to an account or to a request
  pleaseTryAgain: "Algo ha salido mal. Inténtalo de nuevo",
  id189_1: "Tu sesión se ha cerrado. Inicia sesión de nuevo",
  e13229: "Esta clave privada no es válida",
  lockedaccount: "Tu cuenta está bloqueada por las denuncias recibidas o por decisión del jurado",
});
