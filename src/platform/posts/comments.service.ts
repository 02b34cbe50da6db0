/** Comments of posts: lists with what is still on its way in them, and what people write, rate and take back. */
import { CodedError } from "../../base/coded-error";
import type { OnDemand } from "../../base/on-demand";
import type { Application } from "../../frame/application";
import type { NodeOptions } from "../../net/wire/node";
import type { Comment } from "../../payloads/comment";
import { listOf } from "../../payloads/reading";
import type { CScore } from "../../payloads/scores";
import type { pComment } from "../../payloads/shown-comment";
import type { ShownOf } from "../../queue/action";
import type { AskOptions } from "../../records/answers";
import { markOf } from "./comment-drafts";

declare module "../../frame/services" {
  interface PlatformSdk {
    readonly comments: OnDemand<CommentsService>;
  }
}

type App = Pick<Application, "Actions" | "api" | "localization" | "sdk" | "user" | "zsdk">;

const NEWEST = "20";

export default class CommentsService {
  readonly #app: App;

  constructor(app: App) {
    this.#app = app;
  }

  /** Those of a post, or the replies to one of them. */
  async getclear(postid: string, parentid = "", rpc: NodeOptions = {}, options?: AskOptions): Promise<pComment[]> {
    const { api, user, zsdk } = this.#app;
    const parameters = [postid, parentid, user.address.value] as const;
    const ask = () => api.rpc("getcomments", parameters, { rpc });
    const records = listOf(await zsdk.comment.request(ask, { parameters }, options));
    const comments = zsdk.comment.gets(records.map(({ id }) => id));
    // The words of refused ones are in their writer's field again; here they would ask to be sent a second time
    return zsdk.comment.tempAdd(
      comments,
      (act) =>
        act.optype === "comment" && act.postid === postid && act.parentid === parentid && act.rejected === undefined,
    );
  }

  /** The latest of the whole network, in the interface's language. */
  async last(): Promise<pComment[]> {
    const { api, localization, zsdk } = this.#app;
    const parameters = [NEWEST, "", localization.key] as const;
    const ask = () => api.rpc("getlastcomments", parameters);
    const records = listOf(await zsdk.comment.request(ask, { parameters }));
    return zsdk.comment.gets(records.map(({ id }) => id)).filter(({ deleted }) => !deleted);
  }

  /** With their authors, as far as those can be loaded. */
  async getbyid(ids: string | readonly string[], reload = false): Promise<pComment[]> {
    const wanted = typeof ids === "string" ? [ids] : ids;
    const { comment } = this.#app.zsdk;
    await comment.load(wanted, reload);
    const comments = comment.gets(wanted);
    await this.users(comments).catch(() => {});
    return comments;
  }

  async users(comments: readonly pComment[]): Promise<void> {
    await this.#app.sdk.users.get(
      comments.map(({ address }) => address),
      true,
    );
  }

  /**
   * A comment that can't be sent now is refused: minutes later nobody would know what it answers. `order` is an id of `makeid` that the
   * editor keeps until the comment is gone: pressed twice, it is written and its donation paid once.
   */
  async send(comment: Comment, order: string): Promise<ShownOf<"comment">> {
    const { Actions, sdk, user } = this.#app;
    // Pictures take a while, and another tab may change the account meanwhile
    const author = user.address.value;
    await comment.uploadImages(sdk.imageUploader.upload).catch(() => {});
    if (comment.checkloaded()) throw new CodedError("imageerror");
    // Without a form it isn't remembered as long as payments are
    const press = { form: "", content: markOf(comment) };
    const outcome = await sdk.orders.pay({ id: order, payload: comment, author, ifNotNow: "refuse", press });
    if (outcome.status === "refused") throw new CodedError(outcome.code);
    const action = Actions.getActionById(outcome.actionId);
    // Refused before, and nobody can say now whether it has arrived all the same: it isn't on its way
    if (outcome.status === "unclear" && (!action || action.status === "rejected")) throw new CodedError("network");
    // Sent so long ago that the queue has no act of it any more
    if (!action) throw new CodedError("actions_completed");
    return action.get() as ShownOf<"comment">;
  }

  async upvote(score: CScore, author: string): Promise<ShownOf<"cScore">> {
    return (await this.#app.Actions.addActionAndSendIfCan(score, undefined, author)).get();
  }

  async delete(comment: Comment): Promise<ShownOf<"comment">> {
    return (await this.#app.Actions.addActionAndSendIfCan(comment)).get();
  }
}
