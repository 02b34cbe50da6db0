/** A post that the network refuses for good goes back to whoever wrote it, unless they are writing something new. */
import type { Application } from "../../frame/application";
import type { pShare } from "../../payloads/shown-post";
import { Share } from "../../payloads/share";
import { PostDrafts } from "./post-drafts";

export async function giveBack({ settings, localization, widgets }: Application, post: pShare): Promise<void> {
  const drafts = new PostDrafts(settings);
  const share = new Share();
  share.import(post.export());
  if (drafts.get(post.repost)) return;
  await drafts.put(share.export(true), post.repost);
  widgets.sitemessage(localization.e("postGivenBack"));
}
