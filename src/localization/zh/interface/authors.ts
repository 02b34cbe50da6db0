/** Pages of authors: who they are, what they have written, whom they follow. */
import type { Catalogue } from "../../texts";

export const texts = (): Catalogue => ({
  shareAuthor: "分享这位作者",
  authorSince: (date) => `${date}加入`,
  authorFollowers: () => "粉丝",
  authorFollows: () => "关注",
  authorReputation: "信誉",
  authorSections: (name) => `${name} 的帖子`,
  moreAboutAuthor: (name) => `进一步了解 ${name}`,
  sendCoinsTo: (name) => `向 ${name} 转账`,
  chatWith: (name) => `和 ${name} 聊天`,
  changeCover: "更换封面",
  copyName: "复制昵称",
  copyAddress: "复制地址",
  addressLabel: "地址",
  openExplorer: "在区块浏览器中查看",
  searchClose: "关闭搜索",
  authorFailed: "无法加载此页面。请检查您的连接，然后重试",
  monthlyPrice: (amount) => `每月 ${amount} ZELT`,
  authorContents: "目录",
  postOf: ({ number, all }) => `${number} / ${all}`,
});
