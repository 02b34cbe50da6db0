import type { CategoryTable } from "../built-in-categories";

/** The topics in French: name and tags of each. */
export default {
  c2: ["Mèmes/Humour", "mèmes", "humour"],
  c3: ["Politique", "politique"],
  c4: ["Cryptomonnaie", "cryptomonnaie"],
  c5: ["Sciences/Techno", "technologie", "scientifique"],
  c55: ["Foi/Religion", "foi", "religion"],
  c6: ["Finances", "finances", "investissements"],
  c63: ["ZELT/peer-to-peer", "zelt_commerce"],
  c72: ["COVID/Confinements", "covid", "verrouillages"],
  c7: ["Voitures/Courses", "voitures", "courses"],
  c71: ["Corvella/Tessarine", "corvella", "tessarine"],
  c8: ["Sport", "sport"],
  c9: ["Jeux", "jeux"],
  c11: ["Art/Musique", "art", "musique"],
  c12: ["Actualités", "nouvelles", "commentaires"],
  c13: ["Histoire", "histoire"],
  c14: ["Récits", "letempsdeshistoires"],
  c15: ["Cinéma/Animation", "cinéma", "animation"],
  c16: ["Nature/Animaux", "nature", "animaux"],
  c17: ["Voyage/Architecture", "voyage", "architecture"],
  c18: ["Bricolage", "faisletoimême"],
} satisfies CategoryTable;
