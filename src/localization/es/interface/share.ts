/** Sharing and embedding, and inviting people. */
import { markup } from "../../../base/safe-html";
import { counting } from "../../plural";
import type { Catalogue } from "../../texts";

const counted = counting("es");

export const texts = (name: string): Catalogue => ({
  // Sharing
  copyLink: "Copiar enlace",
  includeRefLink: "Incluir mi enlace de referido",
  shareVia: "Compartir en otro servicio",
  embedding: "Insertar",
  copyEmbeddingCode: "Copiar el código",
  showCode: "Mostrar el código",
  embeddingSettings: "Aspecto",
  blackTheme: "Tema negro",
  includeComments: "Incluir comentarios",
  showOnlyLast: "Solo el último comentario",
  inclueComments: "Comentarios",
  showAll: "Todos los comentarios",
  dontShow: "Sin comentarios",
  removeDescription: "Quitar la descripción",
  preview: "Vista previa",
  autoplayVideo: "Reproducir videos automáticamente",
  learnMoreBoost: "Más información sobre los impulsos",
  onlyVideo: "Solo el video",
  send: "Enviar",
  e13175: "Etiquetas que coinciden",
  e13176: "Tipo de dirección",
  sendMessenger: "Enviar por el chat",
  shareviagroupemail: "Correo",
  shareviagroupmessenger: "Mensajería",
  shareviagroupsocial: "Redes sociales",
  shareviagroupblog: "Blogs",
  shareLink: "Compartir el enlace",
  shareOnCorvella: "Compartir en Corvella",
  sendToChat: "Enviar mensaje al chat",
  createPost: "Crear y publicar",
  e13147: "Compartir",
  sharePost: "Compartir publicación",
  shareArticle: "Compartir artículo",
  continueon: "Continúa en",
  bestwishes: "Un saludo,",
  goOn: `Continúa en ${name}`,
  goOnAt: `Continúa en ${name}:`,

  // Invitations
  e13166: (people) =>
    markup`Has traído a <b>${counted(people, { one: "persona", other: "personas" })}</b> a una red libre`,
  e13168: "Recibes monedas por cada persona que se une con tu enlace",
  e13169: "Enlace directo",
  e13170: `Invita a gente a unirse a ${name}`,
  e13171: "Únete a mí en la red libre:",
  e13172: `Regístrate en ${name} y los dos recibiremos unas monedas`,
  e13173: "Enviar por correo",
  e13350: `Únete a ${name} y gana Zeltcoin`,
});
