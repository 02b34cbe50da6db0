import type { CategoryTable } from "../built-in-categories";

/** The topics in French: name and tags of each. */
export default {
  c2: ["Mèmes/Humour", "mèmes", "humour"],
  c3: ["Politique", "politique"],
  c4: ["Crypto-monnaie", "cryptomonnaie"],
  c5: ["Technologie/Scientifique", "technologie", "scientifique"],
  c55: ["Foi/Religion", "foi", "religion"],
  c6: ["Finances/Investissements", "finances", "investissements"],
  c63: ["ZELT/peer-to-peer", "zelt_commerce"],
  c72: ["COVID/Verrouillages", "covid", "verrouillages"],
  c7: ["Voitures/Courses", "voitures", "courses"],
  c71: ["Corvella/Tessarine", "corvella", "tessarine"],
  c8: ["Sport", "sport"],
  c9: ["Jeux", "jeux"],
  c11: ["Art/Musique", "art", "musique"],
  c12: ["Nouvelles/Commentaires", "nouvelles", "commentaires"],
  c13: ["histoire", "histoire"],
  c14: ["Le temps des histoires", "letempsdeshistoires"],
  c15: ["Cinéma/Animation", "cinéma", "animation"],
  c16: ["Nature/Animaux", "nature", "animaux"],
  c17: ["Voyage/Architecture", "voyage", "architecture"],
  c18: ["Fais le toi-même", "faisletoimême"],
} satisfies CategoryTable;
