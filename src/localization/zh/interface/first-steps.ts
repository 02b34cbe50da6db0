/** Signing up and the first steps. */
import { markup } from "../../../base/safe-html";
import type { Catalogue } from "../../texts";

export const texts = (name: string): Catalogue => ({
  // Sign-in
  loadqrcode: "上传二维码",
  staysafe: "此操作不安全，是否继续？",
  or: "或",

  // Sign-up and its key
  id71: "创建新账户",
  id72: "已有账户？请登录",
  rtip2: (onPhone) =>
    `以下为您的私钥，请记下，并将二维码保存到您的${onPhone ? "设备" : "电脑"}，切勿丢失。我们不会存储您的个人数据，私钥一旦丢失便无法找回！`,
  generatepkey: "生成私钥",
  rtip3: "请把私钥保存在安全的地方，我们无法为您找回",
  saveqrcode: "保存二维码",
  congratulations: markup`恭喜！您已加入 <span class="tslabel">${name}</span>`,
  creatingpreloader: "正在创建您的账户",
  removepaste: "这里不能粘贴，这样您才能确定自己已经记下了私钥",
  keysnotmatch: "两次输入的私钥不一致",
  confirmkey: "确认您的私钥",
  confirmkeyLabel: markup`请确认您的私钥：在这里输入，或<b>上传二维码</b>`,
  repeatetocreate: "重新生成私钥",
  confirmcreate: "创建账户",
  joinnow: "立即加入",
  e13135: "此用户没有私钥",

  // First steps
  useractivation: "正在激活您的账户",
  wesentmoney: "我们正在给您发送少量币，用来注册您的账户",
  wesentmoneym: "币已经在路上了",
  wesentmoneydelay: "这次比平时要久一些。您可以让页面开着，也可以稍后再来",
  funetworkproblems: "连接出现问题",
  welcometotessarine: `欢迎来到 ${name}`,
  continuewithvendrix: "使用 Vendrix 继续",
  chooseThemes: "选择感兴趣的主题",
  bloggers: "作者",
  chooseBloggers: "关注热门作者",
  showmorebloggers: "显示更多作者",
  welcomecaption1: `在 ${name} 自由发言、阅读和交流`,
  welcomecaption2: "阅读别处看不到的内容",
  welcomecaption3: "无需手机号的私密聊天",

  // An account's own pages
  rstate: "信誉",
  rstatistic: "统计",
  rsystem: "系统",
  rconnection: "连接",
  tsrnAddress: `${name} 地址`,
});
