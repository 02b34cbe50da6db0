/** Sending coins to many people at once, and one sum in many pieces. */
import { markup } from "../../../base/safe-html";
import { counting } from "../../plural";

const counted = counting("en");
const ADDRESS = { one: "address", other: "addresses" };

export const texts = () => ({
  manyTitle: "Send to many",
  manyReceivers: "Receivers",
  manyReceiversExample: "address amount\naddress amount",
  manyMessage: "Message",
  manyMessageExample: "example: a:donate",
  manyEmpty: "Empty list",
  manyCount: (count: number) => counted(count, ADDRESS),
  manySkipped: (lines: string) => `These lines don't have an address and an amount, and are left out: ${lines}`,
  manyQuestion: ({ total, count }: { total: string; count: number }) =>
    `Do you really want to send ${total} to ${counted(count, ADDRESS)}?`,
  manyQuestionGroups: ({ groups, total, count }: { groups: number; total: string; count: number }) =>
    markup`IMPORTANT! There will be <b>${String(groups)}</b> ${groups === 1 ? "transaction" : "transactions"}. Do you really want to send ${total} to ${counted(count, ADDRESS)}?`,
  manyFee: (fee: string) => `The fee of ${fee} is taken off the amounts.`,
  manyUnpaid: (count: number) =>
    counted(count, {
      one: "address got nothing and is still in the list.",
      other: "addresses got nothing and are still in the list.",
    }),
  manyDone: "What was sent",
  manyWaits: "Waits, and is sent by itself",
  manyUnclear: "May have arrived. Please don't pay again",
  splitTitle: "Send in pieces",
  splitKey: "Private Key",
  splitKeyHint: "Empty: the coins come from your account",
  splitKeyWrong: "This isn't a private key",
  splitOutputs: "Count of outputs",
  splitMessage: "Your message",
  splitOwn: "Do you want to send coins from current account?",
  splitOwnNo: "No, cancel",
  splitNoReceiver: "You Must Enter Receiver Address",
  splitNoAmount: "You must enter Amount",
  splitTooSmall: "The amount can't be split into that many pieces",
  splitPieces: "Pieces",
  splitStay:
    "Leave this window open until then: the key isn't stored. If you close it, the payment goes on as soon as the key is used here again",
  splitSignIn:
    "An earlier payment from this key to this address isn't settled yet. Please sign in with the key to go on with it",
  splitEarlier: "An earlier payment",
  splitEarlierOnly: "What you have just written hasn't been sent",
  splitDone: "Success!",
});

declare module "../../texts" {
  interface English extends ReturnType<typeof texts> {}
}
