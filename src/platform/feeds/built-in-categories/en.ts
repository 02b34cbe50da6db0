import type { CategoryTable } from "../built-in-categories";

/** The topics in English: name and tags of each. */
export default {
  c2: ["Memes/Funny", "funny", "memes"],
  c3: ["Politics", "politics"],
  c4: ["Crypto", "crypto"],
  c5: ["Technology/Science", "technology", "science"],
  c55: ["Faith/Religion", "faith", "religion"],
  c6: ["Investing/Finance", "investing", "finance"],
  c63: ["ZELT/peer-to-peer", "zelt_commerce"],
  c72: ["COVID/Lockdowns", "covid", "lockdowns"],
  c7: ["Auto/Racing", "auto", "racing"],
  c71: ["Corvella/Tessarine", "corvella", "tessarine"],
  c8: ["Sports", "sports"],
  c9: ["Gaming", "gaming"],
  c11: ["Art/Music", "art", "music"],
  c12: ["News/Commentary", "news", "commentary"],
  c13: ["History", "history"],
  c14: ["Story time", "storytime"],
  c15: ["Film/Animation", "film", "animation"],
  c16: ["Nature/Animals", "nature", "animals"],
  c17: ["Travel/Architecture", "travel", "architecture"],
  c18: ["DIY", "diy"],
} satisfies CategoryTable;
