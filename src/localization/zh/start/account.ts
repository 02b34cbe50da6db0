/** Signing in, signing up, the first steps, and the menu of one's own pages. */
import type { Catalogue } from "../../texts";

export const texts = (): Catalogue => ({
  // Sign-in
  signin: "登录",

  // Sign-up and its key
  rtip1: "记下您的十二个单词",
  rcontinue: "继续",
  refresh: "刷新",
  skip: "跳过",
  registration: "注册",

  // First steps
  welcome: "欢迎",

  // An account's own pages
  rprofile: "个人资料",
  rwallet: "钱包",
  mypage: "我的主页",
  raccounts: "账户",
  rsettings: "设置",
  profile: "个人资料",
  signout: "退出",
  ractivities: "我的活动",
  notifications: "通知",
  reputation: "信誉",
});
