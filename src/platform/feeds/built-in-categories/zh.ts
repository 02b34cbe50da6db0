import type { CategoryTable } from "../built-in-categories";

/** The topics in Chinese: name and tags of each. */
export default {
  c2: ["模因/幽默", "模因", "幽默"],
  c3: ["政治", "政治"],
  c4: ["加密貨幣", "加密貨幣"],
  c5: ["科學/技術", "技術", "科學"],
  c55: ["信仰/宗教", "信仰", "宗教"],
  c6: ["金融/投資", "金融", "投資"],
  c63: ["ZELT/peer-to-peer", "zelt_commerce"],
  c72: ["冠狀病毒病/封鎖", "冠狀病毒病", "封鎖"],
  c7: ["汽車/賽車", "汽車", "賽車"],
  c71: ["Corvella/Tessarine", "corvella", "tessarine"],
  c8: ["運動", "運動"],
  c9: ["遊戲", "遊戲"],
  c11: ["藝術/音樂", "藝術", "音樂"],
  c12: ["新聞/評論", "新聞", "評論"],
  c13: ["歷史", "歷史"],
  c14: ["故事時間", "故事時間"],
  c15: ["電影/動畫", "電影", "動畫"],
  c16: ["自然/動物", "自然", "動物"],
  c17: ["旅遊/建築", "旅遊", "建築"],
  c18: ["自己做", "自己做"],
} satisfies CategoryTable;
