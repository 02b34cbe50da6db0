/** The page around every screen: its start, its menus and footer, its windows. */
import type { Catalogue } from "../../texts";

export const texts = (name: string): Catalogue => ({
  // Start
  splashNetConnecting: "正在连接网络…",
  splashNetFinding: "正在寻找代理…",
  splashNetConnected: "已连接",
  splashNetFailed: "无法连接",
  splashTorStarting: "正在启动 Tor…",
  splashTorConnected: "Tor 已连接",
  splashTorFailed: "Tor 连接失败",
  localNodeProxy: "本地节点代理",
  torusing_directProxy: "内置代理",
  connecting: "正在连接",

  // Menus and footer
  signinmenu: "登录",
  signupmenu: "注册",
  footerLanguage: "语言",
  skipToContent: "跳到正文",
  tothetop: "回到顶部",
  getApplication: `获取 ${name} 应用`,

  // Windows and menus, for those who hear them
  wndHide: "最小化",
  wndShow: "重新打开",
  wndExpand: "展开",
  wndPlace: "移到另一个角落",
  menu: "菜单",
});
