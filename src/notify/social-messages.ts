/** What people do to each other: loads who and what a message is about, and tells the record store. */
import type { Application } from "../frame/application";
import type { SocketMessage } from "../net/wire/socket";
import { ignored } from "./messages";
import type { Actor, Notice, NoticeKind } from "./notice";

type App = Pick<Application, "meta" | "zsdk">;
type Loaded = Partial<Pick<Notice, "addrFrom" | "user" | "share" | "shareReposted" | "comment">>;

export interface SocialEntry {
  loadMore(message: Notice): Promise<Loaded | typeof ignored>;
  readonly clbks: Map<string, (message: Notice, loaded: Loaded) => void>;
}
export type SocialTable = Readonly<Record<Exclude<NoticeKind, "transaction">, SocialEntry>>;

type Followed = Parameters<Application["zsdk"]["ws"]["update"]>[1];

export function socialMessages({ meta, zsdk }: App): SocialTable {
  const follow = (type: string, message: Notice) => zsdk.ws.update(type, message as SocketMessage as Followed);
  const entry = (loadMore: SocialEntry["loadMore"]): SocialEntry => ({ loadMore, clbks: new Map() });

  const actor = async (address = ""): Promise<Actor> => {
    if (address) await zsdk.userInfo.load(address, true);
    const { name, image, letter, real, dev } = zsdk.userInfo.getShortForm(address);
    return { address, name, image, letter, real, dev };
  };
  const post = async (txid = "") => {
    if (txid) await zsdk.share.load(txid);
    const share = zsdk.share.get(txid);
    return share && { share };
  };
  const comment = async (id = "") => {
    if (id) await zsdk.comment.load(id);
    const found = zsdk.comment.get(id);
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
      const [user, written, about] = await Promise.all([actor(addrFrom), comment(commentid), post(posttxid)]);
      follow("comment", message);
      return { user, ...written, ...about };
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
