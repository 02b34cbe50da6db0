/**
 * Unfinished posts to which another site, a mini-app or another screen has brought something. Each has a draft of its own, to which nothing leads
 * but what has brought it, or the way that is offered here.
 */
import type { Application } from "../../frame/application";
import { splitHref } from "../../frame/href";
import type { EssenseData } from "../../frame/load-record";
import { PostDrafts } from "./post-drafts";

/** Begins the names of these drafts. */
export const BROUGHT = "given ";

let isOffered = false;

export function offerDraft(
  { localization: { e }, nav, widgets }: Pick<Application, "localization" | "nav" | "widgets">,
  essenseData: Partial<EssenseData<"share">>,
): void {
  const open = () => nav.api.load({ id: "share", inWnd: true, history: true, essenseData }).catch(() => {});
  widgets.sitemessage(e("draftSaved"), { action: { text: e("draftGoOn"), do: open } });
}

/** The one that was begun last, once for each start: its page may have gone while it was written. */
export function offerLastDraft(app: Application): void {
  const { nav, settings, user } = app;
  // Who just writes one, or is about to, knows of it
  const isWriting = nav.hasWindows || "ext" in splitHref(nav.get.href()).parameters;
  if (isOffered || isWriting || user.getstate() !== 1) return;
  isOffered = true;
  const drafts = new PostDrafts(settings, user.address.value);
  const draft = drafts.names.findLast((name) => name.startsWith(BROUGHT) && drafts.hasWordsAt(name));
  // On phones nothing has asked for these texts yet
  if (draft) void app.localization.more("interface").then(() => offerDraft(app, { draft }), reportError);
}
