/** Fields for words: text areas with emoji and mentions, search boxes, tags. */
import type { Catalogue } from "../../texts";

export const texts = (): Catalogue => ({
  emojiAdd: "이모지 추가",
  emojiPick: "이모지",
  emojiPeople: "표정과 사람",
  emojiFailed: "이모지를 불러오지 못했습니다. 다시 시도하세요",
  mentionPeople: "언급할 사용자",
  searchEmpty: "입력란 비우기",
  searchFound: (count) => `추천 검색어 ${count}개`,
  tagAdd: (tag) => `#${tag} 추가`,
  tagRemove: (name) => `${name} 삭제`,
  tagsAdded: (names) => `${names} 추가됨`,
});
