/** A comment that the network refuses goes back to whoever wrote it, wherever they are by then. */
import type { Application } from "../../frame/application";
import type { pComment } from "../../payloads/shown-comment";
import { findAndReplaceLinkClearReverse } from "../../ui/linked-text";
import { bringNews } from "../session/late-news";
import { COMMENTS, Drafts } from "./comment-drafts";
import { KeptDrafts } from "./kept-drafts";

export async function giveBack(app: Application, comment: pComment, act: string): Promise<void> {
  const author = comment.actor ?? comment.address;
  const known = new KeptDrafts(app.settings, author, COMMENTS);
  if (known.knows(act)) return;
  const drafts = new Drafts(app.settings, author, comment.postid);
  const isNews = await drafts.takeBack(comment, (words) => findAndReplaceLinkClearReverse(words, app.nav.ownLinks));
  known.know(act);
  // Whoever has cancelled it needs no message
  const isCancelled = app.Actions.getActionById(act)?.rejected === "actions_rejectedByUser";
  if (isNews && !isCancelled) await bringNews(app, { id: act, author, text: "commentGivenBack" });
}
