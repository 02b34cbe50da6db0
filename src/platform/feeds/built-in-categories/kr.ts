import type { CategoryTable } from "../built-in-categories";

/** The topics in Korean: name and tags of each. */
export default {
  c2: ["밈/유머", "밈", "유머"],
  c3: ["정치", "정치"],
  c4: ["암호 화폐", "암호_화폐"],
  c5: ["과학/기술", "기술", "과학"],
  c55: ["신앙/종교", "신앙", "종교"],
  c6: ["금융/투자", "금융", "투자"],
  c63: ["ZELT/peer-to-peer", "zelt_commerce"],
  c72: ["코로나/봉쇄", "코로나", "잠금"],
  c7: ["자동차/레이싱", "자동차", "레이싱"],
  c71: ["Corvella/Tessarine", "corvella", "tessarine"],
  c8: ["스포츠", "스포츠"],
  c9: ["게임", "계략"],
  c11: ["예술/음악", "예술", "음악"],
  c12: ["뉴스/논평", "뉴스", "댓글"],
  c13: ["역사", "역사"],
  c14: ["이야기", "이야기의시간"],
  c15: ["영화/애니메이션", "영화", "애니메이션"],
  c16: ["자연/동물", "자연", "동물"],
  c17: ["여행/건축", "여행", "건축"],
  c18: ["DIY", "너스스로해라"],
} satisfies CategoryTable;
