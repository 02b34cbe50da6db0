/** Lists of people, search, and recommended authors and posts. */
import { counting } from "../../plural";
import type { Catalogue } from "../../texts";

const counted = counting("es");

export const texts = (name: string): Catalogue => ({
  // People
  users: "Usuarios",
  userstx: "usuarios",
  user: "usuario",
  postscount: "Publicaciones",
  about: "Información",
  posts: "Publicaciones",
  showmoreusers: "Mostrar más usuarios",
  followersCount: (count) => counted(count, { one: "seguidor", other: "seguidores" }),
  horizontalSearchUsers: "Cuentas",
  information: "Información",
  showblockedusers: "Mostrar usuarios bloqueados",
  e13290: "¿Quieres seguir a este autor?",
  subscribers3: "Seguidores",
  e13263: "Seguir y recibir una notificación de cada publicación",
  e13264: "Seguir sin notificaciones",
  lunsubscribe: "¿Quieres dejar de seguir a este autor?",
  lprivatepublic: "¿Quieres que los demás vean que sigues a este autor?",
  lprivate: "Solo yo",
  lpublic: "Todos",

  // Search
  searchRecent: "Recientes",
  searchbytext: "Buscar por texto",
  searchbytags: "Buscar por etiquetas",
  e13156: "Para acotar los resultados",
  e13157: "No hemos encontrado nada para",
  e13158: "Prueba con otras palabras.",
  e13159: "Escribe lo que buscas",
  e13146: "No hay más publicaciones",
  gotopage: "Ir a la página",

  // Recommendations
  topAuthors: "Autores recomendados",
  recommendedPosts: "Publicaciones recomendadas",
  norecommendedvideos: "Aún no hay videos recomendados",
  recommendations_menu_caption: "¿Por qué veo esto?",
  recommendations_caption_tags: "Temas que te interesan",
  recommendations_caption_users: "Personas con las que interactúas",
  recommendations_caption_disclamer: `Las estadísticas solo se guardan en tu dispositivo. No se envían a los servidores de ${name} ni a nadie más`,
  recommendations_tags_table_caption: "Etiqueta, probabilidad, puntos, fecha de la última interacción",
  recommendations_tags_completed_caption: "Temas de esta publicación",
  recommendations_tags_anotherShares: "Otras publicaciones sobre estos temas",
});
