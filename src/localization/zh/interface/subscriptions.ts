/** Privileged subscriptions, for authors and for those who pay. */
import { markup } from "../../../base/safe-html";
import type { Catalogue } from "../../texts";

export const texts = (): Catalogue => ({
  managePaidSubscription: "特权订阅",
  paidsubscription_condition_caption: "设置特权订阅",
  paidsubscription_condition_text:
    "为您的频道设置特权订阅价格后，您就可以发布仅限支持您的用户查看的内容。用户要查看您的内容，其在该期间的转账总额必须等于或超过您设定的金额。",
  paidsubscription_condition_hyvalue: "半年",
  paidsubscription_condition_yvalue: "每年",
  paidsubscription_condition_value: "特权订阅每月费用",
  paidsubscription_removecondition: "关闭特权订阅",
  paidsubscription_removecondition_question: "您确定要关闭您的特权订阅吗？关闭后，所有关注您的用户都能看到您的内容。",
  paidsubscription_addcondition: "添加特权订阅条件",
  paidsubscription_updatecondition: "更新您的特权订阅条件",
  paidsubscription_updatecondition_question: "您确定要更新特权订阅的价格吗？查看您以往内容的条件也会一起更新。",
  paidsubscription_updatecondition_success: "您的特权订阅条件已更改。更改将在一天内对用户生效。",
  getpaidsubscription2: "成为特权订阅者",
  getpaidsubscription3: "续订特权订阅",
  getpaidsubscription_text: "作者为特权订阅者发布的内容，您都能看到。",
  getpaidsubscription_acceptQuestion: "您是否确认以下操作： ",
  getpaidsubscription_acceptQuestion_paid: ({ name: author, amount }) =>
    markup`为特权订阅向 <b>${author}</b> 转账 <b>${amount} ZELT</b>`,
  getpaidsubscription_acceptQuestion_subscribe: ({ name: author }) => markup`关注 <b>${author}</b>`,
  getpaidsubscription_option_1m: "购买 1 个月订阅",
  getpaidsubscription_option_6m: "购买 6 个月订阅",
  getpaidsubscription_option_1y: "购买 1 年订阅",
  getpaidsubscription_option_1m_p: "补差价购买 1 个月订阅",
  getpaidsubscription_option_6m_p: "补差价购买 6 个月订阅",
  getpaidsubscription_option_1y_p: "补差价购买 1 年订阅",
  getpaidsubscription_select_option: "请选择特权订阅的付款方式",
  getpaidsubscription_option_p: (date) => `订阅将于 ${date} 结束，但之后可以以更低的价格续订。`,
  getPaidSubscription: "特权订阅",
  getpaidsubscription_paidsuccess_text: "您的特权订阅已付款。",
  getpaidsubscription_paidsuccess_until: (date) => markup`订阅已付款至 <b>${date}</b>`,
  getpaidsubscription_paidsuccess_text_relation: "您已付款，可以查看特权订阅者的内容，现在只需关注作者",
  getpaidsubscription_paidsuccess_removecodition_text:
    "作者已关闭特权订阅，所以现在所有关注作者的人都能看到为特权订阅者发布的内容。",
  getpaidsubscription_until: (date) => `至 ${date}`,
  getpaidsubscription_given: "已支付",
  getpaidsubscription_toPay: "应付",
  getpaidsubscription_pay: (amount) => `支付 ${amount} ZELT`,
  getpaidsubscription_changed: "您查看之后，所缺金额有变化。刚才没有支付任何费用。",
  getpaidsubscription_ends: "到期自动结束，之后不会再扣款。",
  getpaidsubscription_noprice: "该作者不提供特权订阅。",
});
