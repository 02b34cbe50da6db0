import type { CategoryTable } from "../built-in-categories";

/** The topics in Spanish: name and tags of each. */
export default {
  c2: ["Memes/Humor", "memes", "humor"],
  c3: ["Política", "política"],
  c4: ["Criptomonedas", "criptomonedas"],
  c5: ["Tecnología/Ciencia", "tecnología", "ciencia"],
  c55: ["Fe/Religión", "fe", "religión"],
  c6: ["Inversiones/Finanzas", "inversiones", "finanzas"],
  c63: ["ZELT/peer-to-peer", "zelt_commerce"],
  c72: ["COVID/Confinamientos", "covid", "confinamientos"],
  c7: ["Motor/Carreras", "coches", "carreras"],
  c71: ["Corvella/Tessarine", "corvella", "tessarine"],
  c8: ["Deportes", "deportes"],
  c9: ["Videojuegos", "videojuegos"],
  c11: ["Arte/Música", "arte", "música"],
  c12: ["Noticias/Opinión", "noticias", "opinión"],
  c13: ["Historia", "historia"],
  c14: ["Historias para contar", "historias"],
  c15: ["Cine/Animación", "cine", "animación"],
  c16: ["Naturaleza/Animales", "naturaleza", "animales"],
  c17: ["Viajes/Arquitectura", "viajes", "arquitectura"],
  c18: ["Hazlo tú mismo", "hazlo_tú_mismo"],
} satisfies CategoryTable;
