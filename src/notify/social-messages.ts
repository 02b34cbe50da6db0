/** What people do to each other: loads who and what a message is about, and tells the record store. */
import { CodedError, codeOf } from "../base/coded-error";
import type { Scope } from "../base/scope";
import type { Application } from "../frame/application";
import type { SocketMessage } from "../net/wire/socket";
import { ignored } from "./messages";
import type { Actor, Notice, NoticeKind } from "./notice";
import { patiently, UNKNOWN } from "./unreached";

type App = Pick<Application, "meta" | "platform" | "zsdk">;
type Loaded = Partial<Pick<Notice, "addrFrom" | "user" | "share" | "shareReposted" | "comment">>;

interface Kind<Value> {
  load(id: string, refresh: boolean): Promise<unknown>;
  get(id: string): Value | undefined;
}

export interface SocialEntry {
  loadMore(message: Notice): Promise<Loaded | typeof ignored>;
  readonly clbks: Map<string, (message: Notice, loaded: Loaded) => void>;
}
export type SocialTable = Readonly<Record<Exclude<NoticeKind, "transaction">, SocialEntry>>;

type Followed = Parameters<Application["zsdk"]["ws"]["update"]>[1];

export function socialMessages({ meta, platform, zsdk }: App, scope: Scope): SocialTable {
  const follow = (type: string, message: Notice) => {
    // Records are dated by the device's clock, which may be wrong
    const time = Number(message.time) - platform.timeDifference;
    zsdk.ws.update(type, { ...message, time } as SocketMessage as Followed);
  };
  const entry = (loadMore: SocialEntry["loadMore"]): SocialEntry => ({ loadMore, clbks: new Map() });

  const actor = async (address = ""): Promise<Actor> => {
    if (address) await zsdk.userInfo.load(address, true);
    const { name, image, letter, real, dev } = zsdk.userInfo.getShortForm(address);
    return { address, name, image, letter, real, dev };
  };
  /** Waits a while until a node knows the record. Without it there is nothing to tell. */
  const newest = async <Value>(id: string, kind: Kind<Value>): Promise<Value | undefined> => {
    let isAgain = false;
    const look = async () => {
      await kind.load(id, isAgain);
      isAgain = true;
      const found = kind.get(id);
      if (found === undefined) throw new CodedError(UNKNOWN);
      return found;
    };
    return patiently(look, scope).catch((error: unknown) => {
      if (codeOf(error) !== UNKNOWN) throw error;
      return undefined;
    });
  };
  const post = async (txid = "") => {
    const share = txid ? await newest(txid, zsdk.share) : undefined;
    return share && { share };
  };
  const comment = async (id = "") => {
    const found = id ? await newest(id, zsdk.comment) : undefined;
    return found && { comment: found };
  };

  return {
    cScore: entry(async (message) => {
      follow("cScore", message);
      const [user, scored] = await Promise.all([actor(message.addrFrom), comment(message.commentid)]);
      return { user, ...scored };
    }),
    reshare: entry(async (message) => {
      const { txidRepost } = message as { readonly txidRepost?: string };
      const [user, made, reposted] = await Promise.all([actor(message.addrFrom), post(message.txid), post(txidRepost)]);
      return { user, ...made, ...(reposted && { shareReposted: reposted.share }) };
    }),
    postfromprivate: entry(async (message) => {
      if (!message.addrFrom) return {};
      const [user, made] = await Promise.all([actor(message.addrFrom), post(message.txid)]);
      follow("share", message);
      return { user, ...made };
    }),
    sharetessarine: entry(async (message) => {
      const addrFrom = message.addrFrom || meta.accounts?.official;
      const [user, made] = await Promise.all([actor(addrFrom), post(message.txid)]);
      return { ...(addrFrom && { addrFrom }), user, ...made };
    }),
    comment: entry(async (message) => {
      if (message.reason === "system") return {};
      const { addrFrom, commentid, posttxid } = message;
      const [user, written] = await Promise.all([
        actor(addrFrom),
        comment(commentid),
        posttxid && zsdk.share.load(posttxid),
      ]);
      const share = zsdk.share.get(posttxid ?? "");
      follow("comment", message);
      return { user, ...written, ...(share && { share }) };
    }),
    event: entry(async (message) => {
      const { addrFrom, mesType = "", posttxid } = message;
      if (!addrFrom) return ignored;
      const isRating = mesType === "upvoteShare";
      const [user, rated] = await Promise.all([actor(addrFrom), isRating ? post(posttxid) : undefined]);
      follow(mesType, message);
      return { user, ...rated };
    }),
    message: entry(async ({ address }) => (address ? { user: await actor(address) } : ignored)),
  };
}
