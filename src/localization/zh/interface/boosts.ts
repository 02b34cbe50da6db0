/** Boosting a post, and the history of boosts. */
import { markup } from "../../../base/safe-html";
import type { Catalogue } from "../../texts";

export const texts = (): Catalogue => ({
  boost: "推广",
  enterTheAmount: "输入 ZELT 金额以查看广告覆盖范围并投放广告",
  probability: "概率",
  probabilitytext: (language) =>
    markup`帖子在约 <b>1</b> 天内出现在 <b>${language}</b> 语言动态前 <b>30</b> 篇帖子中的概率`,
  probabilitytexterror: "无法计算推广概率",
  reachtexterror: "无法计算覆盖范围",
  boostlabel: "如何在 Corvella 上投放广告",
  boosts_title: "推广",
  boosts_both: "全部",
  boosts_sent: "已发出",
  boosts_received: "已收到",
  boosts_sent_badge: "已发出",
  boosts_received_badge: "已收到",
  boosts_date: "日期",
  boosts_direction: "类型",
  boosts_amount: "金额",
  boosts_amount_loaded: "已加载金额",
  boosts_participants: "参与者",
  boosts_booster: "推广者",
  boosts_contentauthor: "作者",
  boosts_content: "内容",
  boosts_transaction: "交易",
  boosts_height: "高度",
  boosts_loaded: "已加载",
  boosts_empty: "未找到推广记录",
  boosts_error: "推广记录不可用",
  boosts_loadmore: "加载更多",
  boosts_me: "我",
  boosts_show: "显示",
  boosts_txcopied: "交易已复制",
  boosts_summary_stat: ({ count = 0, amount = "0" } = {}) => `${count} 次推广 · ${amount} ZELT`,
  boostReaders: "读者",
  boostSpent: "这些币无论如何都会被消耗：没有人会收到，也不会退回。",
  boostHow: "概率如何计算",
  boostHowText:
    "您的金额加上该帖子已有的金额，乘以三，再除以该语言所有其他帖子的金额。其他人也在推广，所以概率可能会变化。",
});
