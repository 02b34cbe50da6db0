/** Words that many screens use, but not the first. */
import type { Catalogue } from "../../texts";

export const texts = (): Catalogue => ({
  // Buttons that everybody uses
  ok: "确定",
  dsa: "不再显示",
  dontShowAgain: "不再显示",
  dcode: "代码",
  dcopyToClipboard: "复制到剪贴板",
  dwarning: "警告",
  dyesclose: "是，关闭",
  remove: "移除",
  continue: "继续",
  showmore: "显示更多",
  showall: "显示全部",
  successcopied: "文本已成功复制",
  urlsuccesscopied: "链接已复制",

  // Waiting
  pleasewait: "请稍等",

  // Times
  fewseconds: "几秒前",
  oneminute: "1 分钟前",
  minutes: (count) => `${count} 分钟前`,
  tenminutes: "10 分钟前",
  halfanhour: "半小时前",
  anhour: "1 小时前",
  today: "今天",

  // What has happened to an account or to a request
  pleaseTryAgain: "出错了，请重试",
  id189_1: "您已退出登录，请重新登录",
  e13229: "此私钥无效",
  lockedaccount: "您的账户因被举报或陪审团裁定而被封禁",
});
