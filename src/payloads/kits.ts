/** All kinds of payload by their type. The queue makes stored acts again with it. */
import { DeleteAccount, Remove, Settings, UserInfo } from "./account";
import { Miniapp, VdxAccount, VdxOffer } from "./apps";
import { Collection } from "./collection";
import { Comment } from "./comment";
import { LockedTransfer } from "./locked-transfer";
import type { Payload, RecordOf } from "./payload";
import { Blocking, Subscribe, SubscribePrivate, Unblocking, Unsubscribe } from "./relations";
import { ComplainShare, ContentBoost, CScore, ModFlag, ModVote, UpvoteShare } from "./scores";
import { Share } from "./share";
import { Transaction } from "./transfer";

export const kits = {
  c: {
    accDel: DeleteAccount,
    accSet: Settings,
    blocking: Blocking,
    cScore: CScore,
    collection: Collection,
    comment: Comment,
    complainShare: ComplainShare,
    contentBoost: ContentBoost,
    contentDelete: Remove,
    deleteAccount: DeleteAccount,
    htls: LockedTransfer,
    miniapp: Miniapp,
    modFlag: ModFlag,
    modVote: ModVote,
    share: Share,
    subscribe: Subscribe,
    subscribePrivate: SubscribePrivate,
    transaction: Transaction,
    unblocking: Unblocking,
    unsubscribe: Unsubscribe,
    upvoteShare: UpvoteShare,
    userInfo: UserInfo,
    vdxaccount: VdxAccount,
    vdxoffer: VdxOffer,
  },
};

/** The payload that a stored record describes. Nothing when no kind fits or the record is broken. */
export function fromRecord(record: RecordOf): Payload | undefined {
  const type = String(record["type"]);
  if (!Object.hasOwn(kits.c, type)) return undefined;
  const payload: Payload = new kits.c[type as keyof typeof kits.c]();
  try {
    payload.import(record);
    return payload;
  } catch {
    return undefined;
  }
}
