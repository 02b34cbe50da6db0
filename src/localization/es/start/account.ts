/** Signing in, signing up, the first steps, and the menu of one's own pages. */
import type { Catalogue } from "../../texts";

export const texts = (): Catalogue => ({
  // Sign-in
  signin: "Iniciar sesión",

  // Sign-up and its key
  rtip1: "Anota tus doce palabras",
  rcontinue: "Continuar",
  refresh: "Actualizar",
  skip: "Omitir",
  registration: "Registro",

  // First steps
  welcome: "Te damos la bienvenida",

  // An account's own pages
  rprofile: "Perfil",
  rwallet: "Cartera",
  mypage: "Mi página",
  raccounts: "Cuentas",
  rsettings: "Ajustes",
  profile: "Perfil",
  signout: "Cerrar sesión",
  ractivities: "Mi actividad",
  notifications: "Notificaciones",
  reputation: "Reputación",
});
