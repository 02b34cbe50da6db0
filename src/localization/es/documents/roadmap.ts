/** What the network has reached, and what it wants to. */
import type { Documents, LongText } from "../../documents";

/**
 * Gives the entries of the roadmap as plain data, each with a period in d, a sentence in n and a
 * flag in r that tells what is reached from what is still wanted. The order is that of the array,
 * from 2019 to 2022, and nothing here sorts it. The flag can't be worked out from the position or
 * the date: April 2021 has false between entries with true. The period is wording, not a date to
 * parse, and three entries share "2022", so d can't serve as a unique key. The name enters the two
 * entries about platforms.
 */
const roadmap: LongText<Documents["roadmap"]> = ({ name }) => ({
  entries: [
    { d: "Febrero de 2019", n: "El primer bloque y la primera publicación.", r: true },
    { d: "Marzo de 2019", n: "Valoraciones con estrellas y una reputación que crece con ellas.", r: true },
    { d: "Mayo de 2019", n: "Comentarios y respuestas a comentarios.", r: true },
    { d: "Julio de 2019", n: `${name} para Windows, macOS y Linux.`, r: true },
    { d: "Septiembre de 2019", n: "La interfaz en más de un idioma.", r: true },
    { d: "Noviembre de 2019", n: "Una cartera propia junto a la cuenta y enlaces que piden monedas.", r: true },
    { d: "Enero de 2020", n: "El explorador de bloques: todos pueden mirar dentro de la cadena.", r: true },
    { d: "Abril de 2020", n: "Artículos largos con imágenes, títulos y listas.", r: true },
    { d: "Julio de 2020", n: `${name} para Android.`, r: true },
    { d: "Septiembre de 2020", n: "Chats privados, cifrados de un dispositivo a otro.", r: true },
    { d: "Diciembre de 2020", n: "Videos en servidores que mantiene mucha gente.", r: true },
    { d: "Febrero de 2021", n: "Donaciones y publicaciones que se muestran más.", r: true },
    { d: "Abril de 2021", n: "Pagos entre desconocidos que puede vigilar un tercero.", r: false },
    { d: "Junio de 2021", n: "Directos.", r: true },
    { d: "Agosto de 2021", n: "El camino por Tor, para los lugares donde la red está bloqueada.", r: true },
    { d: "Octubre de 2021", n: "Grupos con reglas propias.", r: false },
    { d: "Diciembre de 2021", n: "Un mercado con ofertas del barrio.", r: false },
    { d: "2022", n: "Nodos que funcionan en un teléfono.", r: false },
    { d: "2022", n: "Votaciones sobre las reglas de la red.", r: false },
    { d: "2022", n: "Un nombre para cada cuenta que también entiendan otras redes.", r: false },
  ],
});

export default roadmap;
