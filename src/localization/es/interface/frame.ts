/** What the page says beside its screens: on the way to another site, where there is none, and while a phone keeps it in the background. */
import type { Catalogue } from "../../texts";

export const texts = (name: string): Catalogue => ({
  // Leaving for another site
  anotherSiteHeader: "Otro sitio",
  anotherSiteCaption: "Este enlace lleva a un sitio que no es nuestro:",
  anotherSiteDisc: `Los creadores de ${name} no responden de lo que encuentres allí. No des datos personales a sitios que no conoces.`,
  openOriginal: "Abrir el original",

  // What the phone says while the application is in the background
  foreground_service_mediaPlayback_title: name,
  foreground_service_mediaPlayback_text: `${name} está reproduciendo un video`,
  foreground_service_mediaUploading_title: name,
  foreground_service_mediaUploading_text: `${name} está subiendo un video`,

  // Phrases in the middle of others
  etc: "y más",
  e13120: "Aplicaciones",
  e13196: "Esto puede tardar un poco",
  с: "Esto puede tardar",
  openin: "Abrir en",
  e404: "404",
  e404e: "Página no encontrada. Volver al inicio",

  // Pages that are not there, or not yet
  page404Title: "Esta página no está aquí",
  page404Text: "Puede que el enlace sea antiguo o que se haya perdido una letra por el camino.",
  page404Home: "Ir al inicio",

  // The server has another release than the page that is open
  newerRelease: "Hay una versión más reciente. Cárgala para continuar",
  newerReleaseLoad: "Cargar",

  // Ways to the makers' own pages
  aboutmenu: "más información",
  aboutus: "Sobre nosotros",
  howItWorks: "Cómo funciona",
  insteadOf: "En lugar de",
  alternativeTo: "Alternativa a…",
});
