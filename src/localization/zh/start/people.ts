/** Authors: following them, blocking them, and who follows whom. */
import type { Catalogue } from "../../texts";

export const texts = (name: string): Catalogue => ({
  sub: "关注",
  shares: "帖子",
  followers: "粉丝",
  stpreal: "已认证",
  stpdev: `${name} 开发者`,
  stpmoderator: "版主",
  stpshark: "高信誉",
  settings: "管理",
  blocked: "已屏蔽",
  block: "屏蔽",
  startchat: "聊天",
  e13131: "您已屏蔽此用户",
  unblock: "取消屏蔽",
  e13021: "显示更多",
});
