/** The captcha. */
import type { Catalogue } from "../../texts";

export const texts = (): Catalogue => ({
  e13109: "请输入图片中的单词，领取 Zeltcoin 并继续",
  e13109lg: "请输入图片中的单词，然后继续",
  e13109h: "点击六边形，拼好图片，然后输入图片中的文字",
  captchaTitle: "您是真人吗？",
  captchaTile: (tile) => `旋转第 ${tile} 块`,
  e13110: "输入单词",
  e13118: "单词不正确",
});
