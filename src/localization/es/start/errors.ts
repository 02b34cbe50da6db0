/** What people read when something goes wrong. The platform's error table looks these up by code. */
import type { Catalogue } from "../../texts";

export const texts = (): Catalogue => ({
  // Something went wrong
  error: "Error",
  errorreload: "Algo ha salido mal. Recarga la página e inténtalo de nuevo",
  tryagain: "Reintentar",
  postWaitConf: "La publicación espera la confirmación de la blockchain",

  // Errors of the network, by their numbers
  e13230: "Ahora mismo no podemos conectar con la red. Comprueba tu conexión e inténtalo de nuevo",
  e13231: "Se ha perdido la conexión. Comprueba tu acceso a internet",
  e13232: "No podemos conectar con el nodo. Inténtalo de nuevo dentro de un momento",
  e2000: "No hemos recibido respuesta. Comprueba tu conexión e inténtalo de nuevo",
  error408: "Error de conexión",
});
