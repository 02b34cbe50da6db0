/** Signing in with words or a key, and what becomes of them on this device. */
import type { Catalogue } from "../../texts";

export const texts = (name: string): Catalogue => ({
  id0: "登录现有账户",
  id1: "已经注册过？请登录",
  stay: "保持登录",
  signinHint: "十二个单词的助记词，或私钥",
  showSecret: "显示已输入的内容",
  keyFromFile: "从图片或文件中读取",
  secretLocked: "您的私钥保存在此设备上，但现在无法读取。请关闭此页面后重新打开，或在这里输入私钥",
  secretNotKept: "此设备无法保存您的私钥。请把它放在手边：下次登录时还要用到",
  orcreate: "还没有账户？",
  createnew: "创建新账户",
  e13024: "您的登录私钥",
  e13025: "创建新账户",
  e13026: `注册 ${name}`,
  e13027: "保持登录",
  e13028: "此私钥无效",
  unknownWord: (word) => `“${word}”不是用来打开账户的单词`,
  copyprivkey: "复制单词",
  filedamaged: "文件中没有有效的私钥",
  successfullycopied: "私钥已复制",
  signoutKey: "没有这十二个单词，谁也无法再打开这个账户，我们也不能。请先把它们记下来",

  // What acts ask of visitors
  stateactionDefault: "要执行此操作，您必须注册或登录您的账户。",
});
