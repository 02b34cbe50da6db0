/** Authors: following them, blocking them, and who follows whom. */
import type { Catalogue } from "../../texts";

export const texts = (name: string): Catalogue => ({
  sub: "Seguir",
  shares: "Publicaciones",
  followers: "Seguidores",
  stpreal: "Verificado",
  stpdev: `Desarrollador de ${name}`,
  stpmoderator: "Moderador",
  stpshark: "Reputación alta",
  settings: "Gestionar",
  blocked: "Bloqueado",
  block: "Bloquear",
  startchat: "Chat",
  e13131: "Has bloqueado a este usuario",
  unblock: "Desbloquear",
  e13021: "Mostrar más",
});
