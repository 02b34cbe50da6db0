/** What the network refuses for good goes back to whoever made it. If they are making something new, it comes after that. */
import type { Application } from "../../frame/application";
import { Collection } from "../../payloads/collection";
import type { pCollection } from "../../payloads/shown-collection";
import type { pShare } from "../../payloads/shown-post";
import { Share } from "../../payloads/share";
import type { Action } from "../../queue/action";
import { bringNews, type GivenBack, type LateApp } from "../session/late-news";
import { isLeftOver } from "../session/late-refusals";
import { DETACHED } from "./article-draft";
import { giveBackCollection } from "./collection-draft";
import { changeOf } from "./kept-drafts";
import { PostDrafts } from "./post-drafts";
import { ARTICLE, findRefused } from "./publishing";

/** The code with which nodes say that what somebody changes isn't there. */
const GONE = 11;

/** Cancels what waits in the queue. The words of a post come back: its author may only want to change them. */
export async function takeBack(app: Application, act: Action): Promise<void> {
  const made = act.get();
  await app.Actions.cancelAction(act.account.address, act.id);
  if (made.type === "share" || made.type === "collection") giveBack(app, made, act.id);
}

export function giveBack(app: Application, made: pShare | pCollection, act: string): void {
  const { Actions, settings, user } = app;
  const author = made.actor ?? user.address.value;
  const action = Actions.getActionById(act);
  // What has been deleted meanwhile can't be changed again, so these words are new ones. `made` names no refusal while
  // that is in doubt: then the act does
  const changed = made.editing && (made.rejected ?? action?.rejected) !== GONE ? made.txid : "";
  const say = async (news: GivenBack) => {
    // Who has taken it back knows
    if (action?.rejected === "actions_rejectedByUser") return;
    await bringNews(app, { id: act, author, text: changed ? "changeGivenBack" : news });
  };
  if (made.type === "collection") {
    const collection = new Collection();
    collection.import(made.export());
    collection.aliasid = changed;
    if (giveBackCollection(settings, { author, collection, changes: changed }, act))
      say("collectionGivenBack").catch(reportError);
    return;
  }
  if (made.itisarticle()) {
    // An article of another account waits for its author: `giveBackArticles` looks for it at each start
    if (!user.isItMe(author)) return;
    // The page went before the draft heard that it was being sent
    const isTorn = action !== null && isLeftOver(action);
    giveBackArticle(app, act, made.editing && !changed ? made.txid : "")
      .then((isNews) => (isNews || isTorn ? say("articleGivenBack") : undefined))
      .catch(reportError);
    return;
  }
  const share = new Share();
  share.import(made.export());
  if (!changed) share.aliasid = "";
  const name = changed ? changeOf(changed) : undefined;
  if (new PostDrafts(settings, author).giveBack(share.export(true), act, name)) say("postGivenBack").catch(reportError);
}

/** Answers whether that is news. The change of one that has been `deleted` meanwhile, whose id that is, becomes an article of its own. */
async function giveBackArticle({ sdk }: Pick<Application, "sdk">, act: string, deleted: string): Promise<boolean> {
  const isNews = await sdk.articles.giveback(act);
  const draft = isNews && deleted ? await sdk.articles.getbyid(deleted) : undefined;
  if (draft) await sdk.articles.note({ ...draft, ...DETACHED });
  return isNews;
}

/** The page may go before an article is given back, since the code for that comes late. Each start looks for such ones. */
export async function giveBackArticles(app: LateApp & Pick<Application, "Actions">): Promise<void> {
  const { sdk, user } = app;
  const author = user.address.value;
  const news: string[] = [];
  for (const outcome of (await sdk.orders.findAll(ARTICLE)).values()) {
    const { status, actionId = "" } = outcome;
    if (status !== "refused" || !(await sdk.articles.giveback(actionId))) continue;
    // Who has taken it back knows
    if (outcome.code !== "actions_rejectedByUser") news.push(actionId);
  }
  for (const id of news) await bringNews(app, { id, author, text: "articleGivenBack" });
  // Changes are no orders, and their author may have been away when they were refused
  for (const { editing = "", txid = "" } of await sdk.articles.changes()) {
    const act = findRefused(app, txid);
    if (!act || act.rejected === "actions_rejectedByUser") continue;
    const isGone = act.rejected === GONE;
    if (await giveBackArticle(app, txid, isGone ? editing : ""))
      await bringNews(app, { id: txid, author, text: isGone ? "articleGivenBack" : "changeGivenBack" });
  }
}
