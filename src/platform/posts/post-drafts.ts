/** Unfinished posts, and what else is published: each is sent under an id of its own, by which a refused one is known. */
import { makeid } from "../../base/ids";
import type { ModuleSettings } from "../../frame/module-settings";
import { fingerprint } from "../../payloads/digest";
import type { RecordOf } from "../../payloads/payload";
import { record, text, texts } from "../../payloads/reading";
import { hasContent, holds, KeptDrafts, MOST_KNOWN, wordsOf, type DraftKind } from "./kept-drafts";

export const POSTS: DraftKind = { screen: "share", item: "currentShare_v1", changed: new Map() };

export class PostDrafts extends KeptDrafts {
  /** `kind`: what else is written with pictures, such as collections, has drafts of its own. */
  constructor(settings: ModuleSettings, author: string, kind = POSTS) {
    super(settings, author, kind);
  }

  /**
   * Puts a refused post back among the drafts. Answers false when its words still stand there, or were given back
   * before: all tabs hear of a refusal, and some hear of it again when they open. `name` is where the change of
   * something published is kept.
   */
  giveBack(post: RecordOf, act: string, name?: string): boolean {
    const { posts, acts } = this.waiting;
    if (acts.includes(act)) return false;
    const repost = name ?? text(post["txidRepost"]);
    const present = this.get(repost);
    // By its order, since the words differ: what was sent has links to our own site in another form
    const isSame = present !== undefined && act.startsWith(`${orderOf(present)}.`);
    // Whoever changes something again begins with their last change, so the refused words are in that draft
    const isChangedOn = present !== undefined && name !== undefined;
    const isThere = isSame || isChangedOn || (present !== undefined && holds(present, post));
    const isFree = !present || !hasContent(present);
    // With an order of its own, so that it is one post even if two tabs send it again
    const back = { ...post, order: makeid() };
    const known = [...acts, act].slice(-MOST_KNOWN);
    if (isFree) this.bring(back, repost, { acts: known, posts });
    else this.putWaiting({ acts: known, posts: isThere ? posts : [...posts, back] });
    return isFree || !isThere;
  }
}

/**
 * Under which id a draft is sent: the same words and pictures for the same readers once, whatever tab sends them, also
 * after a reload.
 */
export function orderOf(draft: RecordOf): string {
  const { order, caption, url, txidRepost, poll, images, settings, more } = draft;
  const content = [caption, wordsOf(draft), url, txidRepost, poll, texts(images).length, record(settings)["f"]];
  if (more !== undefined) content.push(more);
  return `${text(order)}-${fingerprint(JSON.stringify(content))}`;
}
