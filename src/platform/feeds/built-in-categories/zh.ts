import type { CategoryTable } from "../built-in-categories";

/** The topics in Chinese: name and tags of each. */
export default {
  c2: ["梗图/搞笑", "模因", "幽默"],
  c3: ["政治", "政治"],
  c4: ["加密货币", "加密貨幣"],
  c5: ["科学/技术", "技術", "科學"],
  c55: ["信仰/宗教", "信仰", "宗教"],
  c6: ["金融/投资", "金融", "投資"],
  c63: ["ZELT/peer-to-peer", "zelt_commerce"],
  c72: ["新冠/封锁", "冠狀病毒病", "封鎖"],
  c7: ["汽车/赛车", "汽車", "賽車"],
  c71: ["Corvella/Tessarine", "corvella", "tessarine"],
  c8: ["运动", "運動"],
  c9: ["游戏", "遊戲"],
  c11: ["艺术/音乐", "藝術", "音樂"],
  c12: ["新闻/评论", "新聞", "評論"],
  c13: ["历史", "歷史"],
  c14: ["故事", "故事時間"],
  c15: ["电影/动画", "電影", "動畫"],
  c16: ["自然/动物", "自然", "動物"],
  c17: ["旅游/建筑", "旅遊", "建築"],
  c18: ["手工/DIY", "自己做"],
} satisfies CategoryTable;
