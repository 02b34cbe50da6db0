/** What differs from kind to kind of act. */
import { COIN, unitsOf } from "../base/amounts";
import type { ActKind } from "../payloads/acts";
import type { Collection } from "../payloads/collection";
import type { Comment } from "../payloads/comment";
import type { LockedTransfer } from "../payloads/locked-transfer";
import type { Payload } from "../payloads/payload";
import type { ContentBoost, UpvoteShare } from "../payloads/scores";
import type { Miniapp } from "../payloads/apps";
import type { Share } from "../payloads/share";
import type { Transaction } from "../payloads/transfer";
import type { Output } from "./coins";

export interface Options<Kind extends Payload = Payload> {
  /** Lower ones first. */
  readonly priority?: number;
  /** Base units that the act costs beside its fee. */
  readonly amount?: (payload: Kind, test: boolean) => number;
  /** Whom it pays; without it all goes back as change. */
  readonly destination?: (payload: Kind) => readonly Output[];
  /** The amount goes to nobody. Answers what it is burnt for. */
  readonly burn?: (payload: Kind) => string;
  /** The fee follows the transaction's size. */
  readonly calculateFee?: (payload: Kind) => boolean;
  readonly feeIncluded?: (payload: Kind) => boolean;
  /** Whose coins may be spent. */
  readonly addresses?: (payload: Kind) => readonly string[];
  /** Text for the data output of a payment. */
  readonly opreturn?: (payload: Kind) => string;
  readonly validation?: (payload: Kind) => boolean;
  /** A new act takes the place of an older one, unless that has arrived. */
  readonly replaces?: (payload: Kind, older: Kind) => boolean;
  /**
   * What to do when nodes have lost its transaction. With neither of these the act is given up at once. Otherwise all
   * proxies are asked later (`remedies.ts`): if none knows it, `sendAgain` makes another transaction, and `rejectedAsk`
   * alone gives the act up.
   */
  readonly sendAgain?: boolean;
  readonly rejectedAsk?: boolean;
  /** Codes of refusals that don't end the act: `remedies.ts` asks the person what to do. */
  readonly attention?: readonly unknown[];
  /**
   * May be sent before the account is registered, with coins that no block has yet. Its block registers the account.
   */
  readonly registers?: boolean;
  /** Seconds since 1970 at which it shall appear; 0 for at once. */
  readonly delayedNtime?: (payload: Kind) => number;
  /** Stays in the list when it is done. */
  readonly keep?: boolean;
}

const transfer: Options<Transaction> = {
  priority: 1,
  calculateFee: () => true,
  rejectedAsk: true,
  amount: ({ reciever }) => reciever.v.reduce((sum, { amount }) => sum + unitsOf(amount), 0),
  validation: ({ reciever }) => reciever.v.length > 0,
  destination: ({ reciever }) => reciever.v.map(({ address, amount }) => ({ address, value: unitsOf(amount) })),
  opreturn: ({ message }) => message.v,
  addresses: ({ source }) => source.v,
  feeIncluded: ({ feemode }) => feemode.v === "include",
};

const locked: Options<LockedTransfer> = {
  priority: 1,
  calculateFee: () => true,
  rejectedAsk: true,
  amount: ({ amount }) => unitsOf(amount.v),
  destination: ({ reciever, amount, script }) => [{ address: reciever.v, value: unitsOf(amount.v), script: script.v }],
  addresses: ({ source }) => source.v,
  feeIncluded: ({ feemode }) => feemode.v === "include",
};

const donations = (comment: Comment) => (comment.typeop() === "comment" ? comment.donate.v : []);
const comment: Options<Comment> = {
  // Before most others: people wait for an answer
  priority: 2,
  rejectedAsk: true,
  amount: (payload) => donations(payload).reduce((sum, { amount }) => sum + unitsOf(amount), 0),
  destination: (payload) => donations(payload).map(({ address, amount }) => ({ address, value: unitsOf(amount) })),
  calculateFee: (payload) => donations(payload).length > 0,
  replaces: (payload, older) =>
    payload.typeop() === "commentEdit" && older.typeop() === "commentEdit" && payload.id === older.id,
};

const changesSame = (payload: Share | Collection, older: Share | Collection) =>
  payload.aliasid !== "" && payload.aliasid === older.aliasid;

const share: Options<Share> = {
  priority: 2,
  rejectedAsk: true,
  replaces: changesSame,
  delayedNtime: ({ settings }) => (Number(settings.t) > 1 ? Number(settings.t) : 0),
};

const collection: Options<Collection> = { replaces: changesSame };

const boost: Options<ContentBoost> = {
  rejectedAsk: true,
  burn: ({ txid }) => txid,
  amount: ({ amount }) => unitsOf(amount.v),
  destination: () => [],
};

const miniapp: Options<Miniapp> = {
  rejectedAsk: true,
  burn: ({ id }) => id ?? "",
  amount: ({ hash }, test) => (test || hash ? 0 : 50 * COIN),
  destination: () => [],
};

const score: Options<UpvoteShare> = { replaces: (payload, older) => payload.share.v === older.share.v };

const profile: Options = {
  priority: 1,
  registers: true,
  sendAgain: true,
  attention: [18],
  replaces: () => true,
};

/** Each says everything anew, also what the one before it has changed. */
const whole: Options = { replaces: () => true };

const OPTIONS: Readonly<Partial<Record<ActKind, Options<never>>>> = {
  transaction: transfer,
  htls: locked,
  comment,
  share,
  collection,
  contentBoost: boost,
  miniapp,
  upvoteShare: score,
  userInfo: profile,
  accSet: whole,
  vdxaccount: whole,
  modVote: { keep: true },
};

export function optionsOf({ type }: Payload): Options {
  return (OPTIONS[type as ActKind] as Options | undefined) ?? {};
}
