/** The page that presents the network with a film. */
import type { Catalogue } from "../../texts";

export const texts = (name: string): Catalogue => ({
  presentation_title: `${name} - 区块链上的去中心化社交网络`,
  presentation_words: (site) =>
    `${name} 是一个不属于任何人的发布与交流平台：帖子、视频和代币都在区块链上，每个人都可以保存一份副本。没有人能关闭 ${name}。欢迎加入我们：${site}`,
  presentation_film: "介绍网络的影片",
  presentation_join: "订阅邮件新闻",
  presentation_name: "您的姓名",
  presentation_send: "订阅",
  presentation_failed: "发送失败，请重试",
  presentation_joined: (email) => `谢谢，我们会写信到 ${email}`,
});
