/** Fields for words: text areas with emoji and mentions, search boxes, tags. */
import type { Catalogue } from "../../texts";

export const texts = (): Catalogue => ({
  emojiAdd: "添加表情",
  emojiPick: "表情",
  emojiPeople: "笑脸与人物",
  emojiFailed: "表情加载失败，请重试",
  mentionPeople: "可以提到的用户",
  searchEmpty: "清空输入框",
  searchFound: (count) => `${count} 条建议`,
  tagAdd: (tag) => `添加 #${tag}`,
  tagRemove: (name) => `移除 ${name}`,
  tagsAdded: (names) => `已添加 ${names}`,
});
