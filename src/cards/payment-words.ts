/** What a payment was for, in words: the list of payments and the receipt of each say the same. */
import type { LabelKey, Translate } from "../localization/texts";
import type { Payment } from "../records/payments";
import { html, nothing, type Content } from "../ui/html";

/** Words that the application itself sends with coins. */
const OWN_WORDS: ReadonlyMap<string, LabelKey> = new Map([
  ["a:donate", "fastmessagedonate"],
  ["a:subscription", "fastmessagepaidsubscription"],
  ["a:monetization", "fastmessagemonetization"],
]);
const REWARDS = { staking: "paymentsStaking", prize: "paymentsReward" } as const;
/** Kinds of posts and of changes, as the chain names them, that are one thing for people. */
const KINDS: Readonly<Record<string, string>> = {
  video: "share",
  audio: "share",
  article: "share",
  commentEdit: "comment",
  commentDelete: "comment",
};

/** What a payment was for; nothing for coins that came without a word. */
export function purposeOf({ act, message, reward }: Payment, e: Translate): Content {
  if (reward) return e(REWARDS[reward]);
  if (act) return nameOfAct(act, e);
  const known = OWN_WORDS.get(message);
  if (known) return e(known);
  if (message.startsWith("pay_")) return e("payLink");
  return message ? html`<q dir="auto">${message}</q>` : nothing;
}

function nameOfAct(act: string, e: Translate): string {
  const kind = KINDS[act] ?? act;
  // The queue calls a post a "share". Beside coins that would sound like a part of something
  const key = kind === "share" ? "postHeading" : `object_${kind}`;
  const words = e(key as LabelKey);
  return words === key ? e("paymentsOwn") : words;
}
