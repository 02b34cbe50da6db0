import type { CategoryTable } from "../built-in-categories";

/** The topics in Italian: name and tags of each. */
export default {
  c2: ["Meme/Umorismo", "meme", "umorismo"],
  c3: ["Politica", "politica"],
  c4: ["Criptovalute", "criptovalute"],
  c5: ["Tecnologia/Scienza", "tecnologia", "scienza"],
  c55: ["Fede/Religione", "fede", "religione"],
  c6: ["Investimenti/Finanza", "investimenti", "finanza"],
  c63: ["ZELT/peer-to-peer", "zelt_commerce"],
  c72: ["COVID/Lockdown", "covid", "lockdown"],
  c7: ["Auto/Corse", "auto", "corse"],
  c71: ["Corvella/Tessarine", "corvella", "tessarine"],
  c8: ["Sport", "sport"],
  c9: ["Videogiochi", "videogiochi"],
  c11: ["Arte/Musica", "arte", "musica"],
  c12: ["Notizie/Commenti", "notizie", "commenti"],
  c13: ["Storia", "storia"],
  c14: ["Storie da raccontare", "storie"],
  c15: ["Cinema/Animazione", "cinema", "animazione"],
  c16: ["Natura/Animali", "natura", "animali"],
  c17: ["Viaggi/Architettura", "viaggi", "architettura"],
  c18: ["Fai da te", "fai_da_te"],
} satisfies CategoryTable;
