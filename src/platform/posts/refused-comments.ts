/** A comment that the network refuses goes back to whoever wrote it, wherever they are by then. */
import type { Application } from "../../frame/application";
import type { pComment } from "../../payloads/shown-comment";
import { findAndReplaceLinkClearReverse } from "../../ui/linked-text";
import { Drafts } from "./comment-drafts";

export async function giveBack(
  { settings, nav, localization, user, widgets }: Application,
  comment: pComment,
): Promise<void> {
  const author = comment.actor ?? comment.address;
  const drafts = new Drafts(settings, author, comment.postid);
  if (!(await drafts.takeBack(comment, (words) => findAndReplaceLinkClearReverse(words, nav.ownLinks)))) return;
  // They have gone on as another of their accounts
  if (!user.isItMe(author)) return;
  await localization.more("interface").catch(() => {});
  widgets.sitemessage(localization.e("commentGivenBack"));
}
