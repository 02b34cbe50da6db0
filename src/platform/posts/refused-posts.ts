/** What the network refuses for good goes back to whoever made it. If they are making something new, it comes after that. */
import type { Application } from "../../frame/application";
import { Collection } from "../../payloads/collection";
import type { pCollection } from "../../payloads/shown-collection";
import type { pShare } from "../../payloads/shown-post";
import { Share } from "../../payloads/share";
import { ARTICLE } from "./publishing";
import { CollectionDraft } from "./collection-draft";
import { changeOf } from "./kept-drafts";
import { PostDrafts } from "./post-drafts";

export function giveBack(
  { sdk, settings, localization, widgets, user }: Application,
  made: pShare | pCollection,
  act: string,
): void {
  const author = user.address.value;
  const tell = (news: "collectionGivenBack" | "articleGivenBack" | "postGivenBack") =>
    widgets.sitemessage(localization.e(made.editing ? "changeGivenBack" : news));
  const changed = made.editing ? made.txid : "";
  if (made.type === "collection") {
    const collection = new Collection();
    collection.import(made.export());
    collection.aliasid = changed;
    if (new CollectionDraft(settings, author, changed).giveBack(collection, act)) tell("collectionGivenBack");
    return;
  }
  if (made.itisarticle()) {
    void sdk.articles
      .giveback(act)
      .then((isNews) => isNews && tell("articleGivenBack"))
      .catch(reportError);
    return;
  }
  const share = new Share();
  share.import(made.export());
  const name = changed ? changeOf(changed) : undefined;
  if (new PostDrafts(settings, author).giveBack(share.export(true), act, name)) tell("postGivenBack");
}

/** The page may go before an article is given back, since the code for that comes late. Each start looks for such ones. */
export async function giveBackArticles({
  sdk,
  localization,
  widgets,
}: Pick<Application, "sdk" | "localization" | "widgets">): Promise<void> {
  for (const outcome of (await sdk.orders.findAll(ARTICLE)).values()) {
    if (outcome.status !== "refused" || !(await sdk.articles.giveback(outcome.actionId ?? ""))) continue;
    // Who has taken it back knows
    if (outcome.code === "actions_rejectedByUser") continue;
    await localization.more("interface");
    widgets.sitemessage(localization.e("articleGivenBack"));
  }
}
