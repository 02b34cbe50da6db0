/** Brings records up to date to which others have just done something. Loaded with the first news of that. */
import type { SocketMessage } from "../net/wire/socket";
import type { ActOf } from "../payloads/acts";
import type { Comments } from "./comments";
import type { Posts } from "./posts";
import type { zSDK } from "./record-store";
import { withChanges } from "./records-of";

export type Notice = Extract<
  SocketMessage,
  { readonly msg: "event" | "comment"; readonly addrFrom: string; readonly txid: string }
>;

/** Asks for the record again, and answers the act as listeners hear of it. `me` is who is signed in. */
export async function follow(store: zSDK, type: string, message: Notice, me: string): Promise<ActOf | undefined> {
  const { addr, addrFrom, txid, posttxid = "", commentid = "" } = message;
  const about = { actor: addrFrom, txid };
  const value = { v: message.msg === "event" ? (message.upvoteVal ?? 0) : 0 };
  const address = { v: addr };
  switch (type) {
    case "comment": {
      const id = commentid || txid;
      store.comment.outdateAnswers();
      await Promise.all([again(store.share, posttxid), store.comment.load(id, true).catch(() => {})]);
      const comment = store.comment.get(id);
      return comment && withChanges(comment, about);
    }
    case "cScore":
      await again(store.comment, commentid);
      return { ...about, type, comment: { v: commentid }, address, value };
    case "upvoteShare":
      store.postScores.outdate(posttxid);
      await again(store.share, posttxid);
      return { ...about, type, share: { v: posttxid }, address, value };
    case "userInfo": {
      await store.userInfo.load(addrFrom, false, true).catch(() => {});
      const profile = store.userInfo.get(addrFrom);
      return profile && Object.assign(profile.clone(), about);
    }
    case "subscribe":
    case "subscribePrivate":
    case "unsubscribe":
      store.subscribers.outdate();
      if (addr === me) store.userInfo.setFollower(addrFrom, type !== "unsubscribe", Number(message.time));
      return { ...about, type, address };
    case "share": {
      const post = store.share.get(txid);
      return post && withChanges(post, about);
    }
    default:
      return undefined;
  }
}

/** Only what somebody has already read is worth a question. */
async function again(kind: Posts | Comments, id: string): Promise<void> {
  if (kind.getclear(id)) await kind.load(id, true).catch(() => {});
}
