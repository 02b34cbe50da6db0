/** What the network refuses for good goes back to whoever made it. If they are making something new, it comes after that. */
import type { Application } from "../../frame/application";
import { Collection } from "../../payloads/collection";
import type { pCollection } from "../../payloads/shown-collection";
import type { pShare } from "../../payloads/shown-post";
import { Share } from "../../payloads/share";
import { CollectionDraft } from "./collection-draft";
import { PostDrafts } from "./post-drafts";

export function giveBack(
  { sdk, settings, localization, widgets, user }: Application,
  made: pShare | pCollection,
  act: string,
): void {
  const author = user.address.value;
  if (made.type === "collection") {
    const collection = new Collection();
    collection.import(made.export());
    collection.aliasid = "";
    if (new CollectionDraft(settings, author).giveBack(collection, act))
      widgets.sitemessage(localization.e("collectionGivenBack"));
    return;
  }
  if (made.itisarticle()) {
    void sdk.articles
      .giveback(act)
      .then((isNews) => isNews && widgets.sitemessage(localization.e("articleGivenBack")))
      .catch(reportError);
    return;
  }
  const share = new Share();
  share.import(made.export());
  if (new PostDrafts(settings, author).giveBack(share.export(true), act))
    widgets.sitemessage(localization.e("postGivenBack"));
}
