/** What people read when something goes wrong. The platform's error table looks these up by code. */
import type { Catalogue } from "../../texts";

export const texts = (): Catalogue => ({
  // Something went wrong
  error: "错误",
  errorreload: "出错了，请重新加载页面后再试",
  tryagain: "重试",
  postWaitConf: "帖子正在等待区块链确认",

  // Errors of the network, by their numbers
  e13230: "暂时连不上网络。请检查您的连接，然后重试",
  e13231: "连接中断",
  e13232: "暂时连不上节点，请稍后重试",
  e2000: "连接错误，请重试",
  error408: "错误，连接出现问题",
});
