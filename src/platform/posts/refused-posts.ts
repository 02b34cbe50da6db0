/** What the network refuses for good goes back to whoever made it. If they are making something new, it comes after that. */
import type { Application } from "../../frame/application";
import { Collection } from "../../payloads/collection";
import type { pCollection } from "../../payloads/shown-collection";
import type { pShare } from "../../payloads/shown-post";
import { Share } from "../../payloads/share";
import { isFirstToTell, isLeftOver } from "../session/late-refusals";
import { ARTICLE } from "./publishing";
import { giveBackCollection } from "./collection-draft";
import { changeOf } from "./kept-drafts";
import { PostDrafts } from "./post-drafts";

export function giveBack(app: Application, made: pShare | pCollection, act: string): void {
  const { Actions, sdk, settings, localization, widgets, user } = app;
  const author = made.actor ?? user.address.value;
  const say = async (news: "collectionGivenBack" | "articleGivenBack" | "postGivenBack") => {
    // They have gone on as another of their accounts
    if (!user.isItMe(author)) return;
    await localization.more("interface").catch(() => {});
    widgets.sitemessage(localization.e(made.editing ? "changeGivenBack" : news));
  };
  const changed = made.editing ? made.txid : "";
  if (made.type === "collection") {
    const collection = new Collection();
    collection.import(made.export());
    collection.aliasid = changed;
    if (giveBackCollection(settings, { author, collection, changes: changed }, act)) void say("collectionGivenBack");
    return;
  }
  if (made.itisarticle()) {
    // Each start looks for articles, also that of the account which comes back
    if (!user.isItMe(author)) return;
    const action = Actions.getActionById(act);
    // The page went before the draft heard that it was being sent
    const isTorn = action !== null && isLeftOver(action);
    void sdk.articles
      .giveback(act)
      .then(async (isNews) => (isNews || isTorn) && (await isFirstToTell(app, act, author)) && say("articleGivenBack"))
      .catch(reportError);
    return;
  }
  const share = new Share();
  share.import(made.export());
  const name = changed ? changeOf(changed) : undefined;
  if (new PostDrafts(settings, author).giveBack(share.export(true), act, name)) void say("postGivenBack");
}

/** The page may go before an article is given back, since the code for that comes late. Each start looks for such ones. */
export async function giveBackArticles(
  app: Pick<Application, "deviceStorage" | "sdk" | "localization" | "user" | "widgets">,
): Promise<void> {
  const { sdk, localization, user, widgets } = app;
  const author = user.address.value;
  const news: string[] = [];
  for (const outcome of (await sdk.orders.findAll(ARTICLE)).values()) {
    const { status, actionId = "" } = outcome;
    if (status !== "refused" || !(await sdk.articles.giveback(actionId))) continue;
    // Who has taken it back knows
    if (outcome.code !== "actions_rejectedByUser") news.push(actionId);
  }
  for (const act of news) {
    if (!(await isFirstToTell(app, act, author))) continue;
    await localization.more("interface");
    widgets.sitemessage(localization.e("articleGivenBack"));
  }
}
