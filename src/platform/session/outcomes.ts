/** Tells screens what becomes of the signed-in person's acts, and lets services draw their conclusions first. */
import type { ErrorCode } from "../../base/coded-error";
import type { Application } from "../../frame/application";
import { tell } from "../../page/listeners";
import { rifticker } from "../../page/ticker";
import { outcomeOf, type ActOf } from "../../payloads/acts";
import type { pComment } from "../../payloads/shown-comment";
import type { pCollection } from "../../payloads/shown-collection";
import type { pShare } from "../../payloads/shown-post";
import type { Action, ShownAct } from "../../queue/action";
import type { Actions } from "../../queue/actions";
import { isPassing, LOST_BY_NODES, LOST_FOR_GOOD } from "../../queue/refusals";
import { isAway } from "./away";

type App = Pick<Application, "platform" | "settings" | "user" | "zsdk">;

export interface OutcomeHost {
  /** The chain has the post of a video, so the video no longer waits for one. */
  videoPosted(url: string): void;
  /** The network will never take a post or a collection that the person has made, or what they have changed in one. */
  refused(made: pShare | pCollection, act: string): void;
  /** The same of a comment, or of what the person has changed in one. */
  refusedComment(comment: pComment, act: string): void;
  /** The same of a moderator's verdict. */
  refusedVerdict(vote: ActOf<"modVote">, reason: ErrorCode): void;
  /** Coins that had been sent, as the person was told, haven't arrived and never will. */
  lostPayment(action: Action): void;
  /** The person has rated a post; its tags say what they like. `weight` goes from -1 to 1. */
  rated(post: pShare, weight: number): void;
  /** The person's collections have changed, so nobody may answer from memory. */
  collectionsChanged(address: string): void;
}

/** Kinds of acts of which screens are told. Boosts and complaints concern none. */
const FOLLOWED: ReadonlySet<string> = new Set(
  `share upvoteShare cScore comment subscribe subscribePrivate unsubscribe blocking unblocking userInfo contentDelete collection
  accSet accDel transaction modVote`.split(/\s+/),
);

/** Another act has brought the same, or something newer. */
const REPLACED = "actions_collision";

export function relayOutcomes(app: App, actions: Pick<Actions, "on">, host: OutcomeHost): void {
  /** Acts that nodes had lost: their words have come back already when the queue gives them up. */
  const lost = new Set<string>();
  actions.on("actionFiltered", ({ action, address, status }) => {
    const { object } = action;
    const isMine = app.user.isItMe(address);
    // Whoever has gone on as another account comes back, and wants to find their words
    if (!isMine && !action.account.keyPair && !isAway(app.settings, address)) return;
    const alias = action.get();
    if (isMine && status === "completed") app.zsdk.settle(alias);
    const isRefused = status === "rejected";
    // A comment comes back with its donation
    if (isRefused && action.rejected === LOST_FOR_GOOD && action.cost > 0 && alias.type !== "comment")
      host.lostPayment(action);
    if (!FOLLOWED.has(object.type)) return;
    // The queue tries again by itself after some refusals: words that came back then would be published twice
    const isOver = isRefused && !isPassing(action.rejected) && !lost.has(action.id);
    if (isRefused && action.rejected === LOST_BY_NODES) lost.add(action.id);
    const isMade = alias.type === "share" || alias.type === "collection";
    if (isMade && isOver && !isUnwanted(action, alias)) host.refused(alias, action.id);
    const isLost = isOver && action.rejected !== REPLACED && action.isReplaced === false;
    if (alias.type === "comment" && isLost && !alias.deleted) host.refusedComment(alias, action.id);
    if (!isMine) return;
    if (alias.type === "modVote" && isOver && action.rejected !== null) host.refusedVerdict(alias, action.rejected);
    // Before that it may be refused, and the video waits for another post
    if (alias.type === "share" && status === "completed" && alias.itisvideo()) host.videoPosted(alias.url);
    if (alias.type === "upvoteShare" && status === "relay") {
      const post = app.zsdk.share.getclear(alias.share.v);
      if (post) host.rated(post, (Number(alias.value.v) - 3) / 2);
    }
    const isCollection =
      object.type === "collection" ||
      (object.type === "contentDelete" && app.zsdk.collection.getclear(alias.txid) !== undefined);
    if (isCollection && !isRefused) host.collectionsChanged(address);
    // For screens it waits until it is over: who took it for refused would do it once more
    const shown = isRefused && isPassing(action.rejected) ? "relay" : status;
    rifticker.add(() => tell(app.platform.actionListeners, outcomeOf(alias, shown)));
  });
  actions.on("arrived", (news) => void app.zsdk.getfromtotransactions.arrive(news).catch(() => {}));
  // Nobody writes on in an article that is being sent. Its writer has it back as soon as it is refused, though an earlier attempt may still
  // turn up: until that is clear it can't go out again
  actions.on("action", ({ action, address }) => {
    if (!action.isInDoubt || isPassing(action.rejected) || !app.user.isItMe(address)) return;
    const alias = action.get();
    if (alias.type === "share" && alias.itisarticle() && !isUnwanted(action, alias)) host.refused(alias, action.id);
  });
}

/** Somebody took it back, or another act has taken its place. */
function isUnwanted({ rejected, isReplaced }: Action, { editing = false }: ShownAct): boolean {
  return rejected === "actions_rejectedByUser" || rejected === REPLACED || (editing && isReplaced !== false);
}
