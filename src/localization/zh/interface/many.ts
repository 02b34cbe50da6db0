/** Sending coins to many people at once, and one sum in many pieces. */
import { markup } from "../../../base/safe-html";
import type { Catalogue } from "../../texts";

export const texts = (): Catalogue => ({
  manyTitle: "批量发送",
  manyReceivers: "收款方",
  manyReceiversExample: "地址 金额\n地址 金额",
  manyMessage: "留言",
  manyMessageExample: "例如：a:donate",
  manyEmpty: "列表为空",
  manyCount: (count) => `${count} 个地址`,
  manySkipped: (lines) => `以下各行不是“地址 金额”的格式，已略过：${lines}`,
  manyQuestion: ({ total, count }) => `您确定要向 ${count} 个地址发送 ${total} 吗？`,
  manyQuestionGroups: ({ groups, total, count }) =>
    markup`重要！这将产生 <b>${groups}</b> 笔交易。您确定要向 ${count} 个地址发送 ${total} 吗？`,
  manyFee: (fee) => `手续费 ${fee} 将从金额中扣除。`,
  manyUnpaid: (count) => `${count} 个地址没有收到币，仍留在列表中。`,
  manyDone: "发送结果",
  manyWaits: "等待中，会自动发送",
  manyUnclear: "可能已经到账，请不要重复付款",
  splitTitle: "拆分发送",
  splitKey: "私钥",
  splitKeyHint: "留空：币从您的账户扣除",
  splitKeyWrong: "这不是私钥",
  splitOutputs: "份数",
  splitMessage: "您的留言",
  splitOwn: "您要从当前账户发送币吗？",
  splitOwnNo: "否，取消",
  splitNoReceiver: "请输入收款方地址",
  splitNoAmount: "请输入金额",
  splitTooSmall: "份数太多，这笔金额不够分",
  splitPieces: "分成",
  splitStay: "在此之前请不要关闭此窗口：私钥不会被保存。如果关闭，下次在此使用该私钥时付款会继续",
  splitSignIn: "此私钥之前向该地址的付款尚未完成。请用该私钥登录以继续",
  splitEarlier: "之前的付款",
  splitEarlierOnly: "您刚才填写的付款尚未发送",
  splitDone: "成功！",
});
