/** A post that the network refuses for good goes back to whoever wrote it. If they are writing something new, it comes after that. */
import type { Application } from "../../frame/application";
import type { pShare } from "../../payloads/shown-post";
import { Share } from "../../payloads/share";
import { PostDrafts } from "./post-drafts";

export function giveBack({ settings, localization, widgets, user }: Application, post: pShare, act: string): void {
  const share = new Share();
  share.import(post.export());
  if (new PostDrafts(settings, user.address.value).giveBack(share.export(true), act))
    widgets.sitemessage(localization.e("postGivenBack"));
}
