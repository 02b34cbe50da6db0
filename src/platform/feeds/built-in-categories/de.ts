import type { CategoryTable } from "../built-in-categories";

/** The topics in German: name and tags of each. */
export default {
  c2: ["Memes/Humor", "memes", "humor"],
  c3: ["Politik", "politik"],
  c4: ["Krypto", "krypto"],
  c5: ["Technologie/Wissenschaft", "technologie", "wissenschaft"],
  c55: ["Glaube/Religion", "glaube", "religion"],
  c6: ["Geldanlage/Finanzen", "geldanlage", "finanzen"],
  c63: ["ZELT/peer-to-peer", "zelt_commerce"],
  c72: ["COVID/Lockdowns", "covid", "lockdowns"],
  c7: ["Autos/Rennsport", "autos", "rennsport"],
  c71: ["Corvella/Tessarine", "corvella", "tessarine"],
  c8: ["Sport", "sport"],
  c9: ["Videospiele", "videospiele"],
  c11: ["Kunst/Musik", "kunst", "musik"],
  c12: ["Nachrichten/Kommentare", "nachrichten", "kommentare"],
  c13: ["Geschichte", "geschichte"],
  c14: ["Geschichten aus dem Leben", "geschichten"],
  c15: ["Film/Animation", "film", "animation"],
  c16: ["Natur/Tiere", "natur", "tiere"],
  c17: ["Reisen/Architektur", "reisen", "architektur"],
  c18: ["Selbermachen", "selbermachen"],
} satisfies CategoryTable;
