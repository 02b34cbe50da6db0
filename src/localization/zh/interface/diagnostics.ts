/** The check of the video servers. */
import type { Catalogue } from "../../texts";

export const texts = (): Catalogue => ({
  diagnose_about: "如果您无法观看或上传视频，可以在这里查看视频服务器是否响应，只需几秒钟",
  diagnose_noList: "无法获取服务器列表。",
  diagnose_plays: "可以播放",
  diagnose_playsNot: "无法播放",
  diagnose_noVideos: "那里没有视频",
  diagnose_in: "您可以在那里登录",
  diagnose_out: "您无法在那里登录",
  diagnose_result: ({ errors, all }) => `${all} 台服务器中有 ${errors} 台存在问题`,
});
