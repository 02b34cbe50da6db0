/** The page that invites people to run a node. */
import { markup } from "../../../base/safe-html";
import type { Catalogue } from "../../texts";

export const texts = (name: string): Catalogue => ({
  IHave: "我有",
  downloadNode: "下载 Windows 版应用（含节点）",
  months: "个月",
  year: "年",
  stakingCalculator: "质押计算器：算一算，把 Zeltcoin (ZELT) 放进节点，您能赚多少。",
  easyNode_e2000: markup`畅所欲言，<b>赚取</b>加密货币`,
  easyNode_e2001: `Zeltcoin (ZELT) 是 ${name} 的币。它不由哪个中心出售：网络本身把它发给维持网络运行的人，以及写出受欢迎内容的人。`,
  easyNode_e2002: markup`节点是一个程序，它保存 ${name} 的副本，并把它传给别人。谁运行节点，谁就能<b>赚取</b>新的币。您的节点中币越多，您<b>赚取</b>的就越多。您需要一台一直开着的电脑，以及 SSD 上至少 50 GB 的可用空间。`,
  nodeAssumes: "按固定数值计算，并假设您取出赚到的币，谁也无法保证",
});
