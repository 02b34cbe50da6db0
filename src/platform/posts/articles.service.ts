/**
 * Unfinished articles of the signed-in person, as they lie on the device. While one is written, each letter goes into a note of its own: the
 * list of all takes longer, and other windows write it, too. Pictures that haven't been uploaded lie beside both, for which they are too large.
 */
import { CodedError } from "../../base/coded-error";
import { makeid } from "../../base/ids";
import { waitPromise } from "../../base/wait";
import type { OnDemand } from "../../base/on-demand";
import type { Application } from "../../frame/application";
import { forgetPictures, keepFiles, keepPictures, keptFiles, keptPictures } from "../../page/kept-pictures";
import { exclusively } from "../../page/taking-turns";
import { isUnkeptBy, noteKept } from "../../page/unkept";
import {
  articleDecode,
  articleEncode,
  picturesIn,
  withPictures,
  withTexts,
  type EditableDocument,
} from "../../payloads/article-document";
import { fingerprint } from "../../payloads/digest";
import { parsed, record } from "../../payloads/reading";
import { Share, type ArticleDocument } from "../../payloads/share";
import {
  blank,
  changePictures,
  hasWords,
  idAfter,
  isLater,
  isOnItsOwn,
  publishingTime,
  LISTED,
  readDrafts,
  timeAfter,
  unpublished,
  type ArticleDraft,
} from "./article-draft";
import { ArticleNotes } from "./article-notes";
import { ARTICLE, isGivenUp, publish } from "./publishing";

declare module "../../frame/services" {
  interface PlatformSdk {
    readonly articles: OnDemand<ArticlesService>;
  }
}

type App = Pick<Application, "Actions" | "deviceStorage" | "localization" | "sdk" | "user">;

/** Stands in a stored draft for a picture that lies elsewhere. */
const KEPT = "kept:";
/** Milliseconds until what had no room is written again. */
const RETRY = 5000;
/** Milliseconds after which the queue refuses nothing any more. */
const SETTLED = 86_400_000;

export default class ArticlesService {
  readonly #app: App;
  readonly #notes: ArticleNotes;
  /** Names of pictures that lie on the device, by draft. */
  readonly #names = new Map<string, Map<string, string>>();
  /** Addresses of pictures whose article hasn't gone out yet, so that a second attempt doesn't upload them again. */
  readonly #uploaded = new Map<string, string>();

  constructor(app: App) {
    this.#app = app;
    this.#notes = new ArticleNotes(app.deviceStorage, () => app.user.address.value);
  }

  /** With their covers, but no other pictures. The last one begun comes first. Published ones aren't among them, unless the network has refused them after all. */
  async getlist(): Promise<readonly ArticleDraft[]> {
    const drafts = this.#read().filter((draft) => draft.version >= LISTED && isOnItsOwn(draft) && hasWords(draft));
    const arePublished = await Promise.all(drafts.map((draft) => this.ispublished(draft)));
    return Promise.all(
      drafts
        .filter((_, place) => !arePublished[place])
        .map(async (draft) => ({ ...draft, cover: await this.#pictureOf(draft, draft.cover) })),
    );
  }

  async findlastdraft(): Promise<ArticleDraft | undefined> {
    return (await this.getlist())[0];
  }

  /** With its pictures. */
  async getbyid(id: string): Promise<ArticleDraft | undefined> {
    const draft = this.#find(id);
    if (!draft) return undefined;
    const names = new Map<string, string>();
    await Promise.all(
      [draft.cover, ...picturesIn(draft.content ?? {})].filter(isKept).map(async (name) => {
        const picture = await this.#pictureOf(draft, name);
        if (picture) names.set(picture, name);
      }),
    );
    this.#names.set(id, names);
    const pictures = new Map([...names].map(([picture, name]) => [name, picture]));
    return changePictures(draft, (address) => (isKept(address) ? (pictures.get(address) ?? "") : address));
  }

  /** The queue knows best: the page may have gone before the draft heard of it, and what it took may be refused hours later. */
  async ispublished(draft: ArticleDraft): Promise<boolean> {
    const orders = [...(await this.#app.sdk.orders.findAll(ARTICLE + draft.id))];
    // A window that hasn't heard of it may have written on: those words are still a draft
    const own = draft.txid ? orders : orders.filter(([order]) => order.startsWith(orderOf(draft)));
    const isOut = own.some(([, outcome]) => !isGivenUp(this.#app, outcome));
    return own.length > 0 ? isOut : draft.txid !== undefined;
  }

  async empty(): Promise<ArticleDraft> {
    return blank(this.#app.localization.key);
  }

  /** A draft has a title and something in it, and isn't the change of a published article. */
  async itisdraft({ editing, caption, content }: ArticleDraft): Promise<boolean> {
    return !editing && caption.value !== "" && (content?.blocks?.length ?? 0) > 0;
  }

  /** What is being written, at once. Fails when the device has no room for it. */
  async note(draft: ArticleDraft): Promise<void> {
    try {
      await this.#note(draft);
      noteKept(placeOf(draft.id, ""), true);
    } catch (error) {
      noteKept(placeOf(draft.id, ""), false, draft);
      throw error;
    }
  }

  /** The same for what had no room before. False when another window has found room first, with other words. */
  async noteagain(draft: ArticleDraft): Promise<boolean> {
    return exclusively(placeOf(draft.id, ""), async () => {
      const there = this.#find(draft.id);
      if (there && there.time !== draft.time) return false;
      await this.note(draft);
      return true;
    });
  }

  /**
   * An editor has closed, and there was no room for what stood in it: only this page has it, and writes it down as soon as it can. That waits for
   * its author, whose account may have ended the editor.
   */
  async hold(draft: ArticleDraft, author: string): Promise<void> {
    const place = placeOf(draft.id, "");
    await waitPromise(RETRY);
    // Somebody may have opened it again, or thrown it away
    if (!isUnkeptBy(place, draft)) return;
    const isAway = this.#app.user.address.value !== author;
    if (isAway || (await this.noteagain(draft).catch(() => true))) return this.hold(draft, author);
    noteKept(place, true);
    const own = { ...draft, id: makeid() };
    await this.note(own).catch(() => this.hold(own, author));
  }

  /** What had no room here isn't needed any more: it is published, or has become an article of its own while another window goes on with this one. */
  async leave(id: string): Promise<void> {
    noteKept(placeOf(id, ""), true);
  }

  /** Letters that were noted before their window heard that the article is published: now they stand in one of their own. */
  async forgetlate({ id, time }: ArticleDraft): Promise<void> {
    const there = this.#find(id);
    if (there && !there.txid && there.time === time) this.#notes.forgetLetters(id);
  }

  async #note(draft: ArticleDraft): Promise<void> {
    const names = this.#namesOf(draft.id);
    const added: string[] = [];
    const lighten = (address: string) => {
      if (!address.startsWith("data:")) return address;
      if (!names.has(address)) {
        names.set(address, KEPT + makeid());
        added.push(address);
      }
      return names.get(address) ?? "";
    };
    // The words don't wait for the pictures: the page may go at any moment
    if (!this.#notes.write(draft, lighten)) throw new CodedError("notkept");
    try {
      await Promise.all(added.map((picture) => keepPictures(placeOf(draft.id, names.get(picture) ?? ""), [picture])));
    } catch (error) {
      for (const picture of added) names.delete(picture);
      throw error;
    }
  }

  /** From its note into the list. False when it isn't a draft yet: then its note stays. */
  async save(draft: ArticleDraft): Promise<boolean> {
    if (!(await this.itisdraft(draft))) return false;
    let isTaken = false;
    await this.#change((list) => {
      const noted = this.#find(draft.id);
      // Who writes on in a published one hasn't heard of that yet
      isTaken =
        noted !== undefined && (noted.txid !== undefined || !list.some(({ id, txid }) => id === draft.id && txid));
      return noted && isTaken ? withDraft(list, noted) : list;
    });
    if (isTaken) this.#moved(draft);
    return true;
  }

  async deletebyid(id: string): Promise<void> {
    await this.#change((list) => list.filter((one) => one.id !== id));
    this.#notes.remove(id);
    noteKept(placeOf(id, ""), true);
    this.#names.delete(id);
    await forgetPictures(placeOf(id, "")).catch(() => {});
  }

  /** Pictures that were chosen in this window, and aren't in the article yet: large ones take a while to become small. */
  async chosen(id: string): Promise<readonly File[]> {
    return keptFiles(placeOf(id, "chosen")).catch(() => []);
  }

  async keepchosen(id: string, files: readonly File[]): Promise<void> {
    await keepFiles(placeOf(id, "chosen"), files).catch(() => {});
  }

  /** Brings a draft to the chain, once: whatever window sends it, and however often. Answers when it was, for `idAfter`. */
  async publish(draft: ArticleDraft, author: string): Promise<string> {
    const ready = await this.uploadresources(draft);
    const post = await this.share(ready);
    if (draft.editing && post.shash() === draft.shash) throw new CodedError("art_nothingchange");
    const { Actions } = this.#app;
    let txid = "";
    if (draft.editing) {
      const act = await Actions.addActionAndSendIfCan(post, undefined, author);
      txid = act.id;
    } else {
      const { outcome } = await publish(this.#app, { id: orderOf(draft), payload: post, author });
      txid = outcome.status === "sent" ? outcome.txid : (outcome.actionId ?? "");
    }
    this.#uploaded.clear();
    // Other windows that show it learn of it by the time, and set apart themselves what they have written later
    const published = { ...ready, txid, ptime: Math.floor(Date.now() / 1000), time: publishingTime(draft) };
    await this.#setApart(draft, idAfter(published), author);
    // Who has no room for that finds it published all the same: the queue tells
    await this.#replace(published).catch(() => this.leave(draft.id));
    return published.time;
  }

  /** What another window has written on while this was being sent becomes an article of its own. */
  async #setApart(sent: ArticleDraft, id: string, author: string): Promise<void> {
    let last = sent;
    for (;;) {
      const there = this.#find(sent.id);
      // Asked just before the published one takes its place: nobody writes in between
      if (!there || there.txid || !isLater(there, last) || orderOf(there) === orderOf(sent)) return;
      last = there;
      const own = { ...there, ...(await this.getbyid(sent.id)), id };
      await this.note(own).catch(() => void this.hold(own, author));
    }
  }

  /** The network has refused what the queue had taken. False when it is a draft already: all windows hear of a refusal, some of them twice. */
  async giveback(act: string): Promise<boolean> {
    const refused = this.#read().find(({ id, txid }) => txid && (txid === act || act.startsWith(ARTICLE + id)));
    // With other words it may have gone out since
    if (!refused || (refused.txid !== act && (await this.ispublished(refused)))) return false;
    await this.#replace({ ...unpublished(refused), time: timeAfter(refused) });
    return true;
  }

  /** To change a published article. What was changed before and hasn't been published goes on. */
  async toedit(post: Share): Promise<ArticleDraft> {
    const draft = await this.fromshare(post);
    const noted = await this.getbyid(draft.id);
    // Of one that was published long ago the list has no words any more
    if (noted?.content && noted.shash === draft.shash) return unpublished(noted);
    if (!noted || noted.txid || (await this.share(noted)).shash() === noted.shash) return draft;
    // It has been changed elsewhere meanwhile: what was written here on the one before becomes a draft of its own
    const own = { ...noted, id: makeid() };
    const fresh = { ...draft, time: timeAfter(noted) };
    try {
      await this.note(own);
    } catch {
      await this.deletebyid(own.id);
      return noted;
    }
    // Another window may still show the one before
    await this.note(fresh).catch(() => this.leave(fresh.id));
    return fresh;
  }

  /** As it was published. */
  async fromshare(post: Share): Promise<ArticleDraft> {
    // Nodes give the document as text
    const { blocks, version } = record(parsed(post.message.v)) as EditableDocument;
    const draft: ArticleDraft = {
      ...blank(post.language.v, post.aliasid),
      visibility: post.settings.f || "0",
      caption: { value: post.caption.v },
      tags: [...post.tags.v],
      time: post.time?.toISOString() ?? null,
      cover: post.images.v[0] ?? "",
      editing: post.aliasid,
      content: withTexts({ ...(blocks && { blocks }), ...(version !== undefined && { version }) }, articleDecode),
    };
    // As this device writes it: others may put the same things in another order
    return { ...draft, shash: (await this.share(draft)).shash() };
  }

  /** The post that publishes it. */
  async share(draft: ArticleDraft): Promise<Share> {
    const post = new Share(draft.language || this.#app.localization.key);
    const { blocks = [], version = "" } = withTexts(draft.content ?? { blocks: [] }, articleEncode);
    post.settings = { ...post.settings, v: "a", version: draft.version, f: String(draft.visibility || 0) };
    post.tags.set([...draft.tags]);
    post.caption.set(draft.caption.value);
    post.message.set({ blocks, version } satisfies ArticleDocument);
    post.images.set(draft.cover ? [draft.cover] : []);
    if (draft.editing) post.aliasid = draft.editing;
    return post;
  }

  /** All its pictures get an address. Fails with the first that can't be uploaded. */
  async uploadresources(draft: ArticleDraft): Promise<ArticleDraft> {
    const { upload } = this.#app.sdk.imageUploader;
    const pictures = [draft.cover, ...picturesIn(draft.content ?? {})].filter((address) => address.startsWith("data:"));
    await Promise.all(
      [...new Set(pictures)].map(async (picture) => {
        const address = this.#uploaded.get(picture) ?? (await upload(picture));
        if (!address) throw new CodedError("imageerror");
        this.#uploaded.set(picture, address);
      }),
    );
    return changePictures(draft, (address) => this.#uploaded.get(address) ?? address);
  }

  /** Published, or given back: no letter that was written without knowing that undoes it. */
  async #replace(draft: ArticleDraft): Promise<void> {
    await this.note(draft);
    if (!(await this.itisdraft(draft))) return;
    await this.#change((list) => withDraft(list, draft));
    this.#moved(draft);
  }

  /** Written on meanwhile, the note is newer than the list. */
  #moved(draft: ArticleDraft): void {
    if (this.#find(draft.id)?.time === draft.time) this.#notes.moved(draft);
  }

  get #key(): string {
    return `${this.#app.user.address.value}articles`;
  }

  #namesOf(id: string): Map<string, string> {
    const names = this.#names.get(id) ?? new Map<string, string>();
    this.#names.set(id, names);
    return names;
  }

  /** Other addresses come back unchanged. */
  async #pictureOf({ id }: ArticleDraft, address: string): Promise<string> {
    if (!isKept(address)) return address;
    const [picture = ""] = await keptPictures(placeOf(id, address)).catch(() => []);
    return picture;
  }

  #noted(id: string): ArticleDraft | undefined {
    return readDrafts(`[${this.#notes.read(id)}]`)[0];
  }

  #find(id: string): ArticleDraft | undefined {
    const draft = this.#noted(id) ?? this.#listed().find((one) => one.id === id);
    return draft && this.#notes.completed(draft);
  }

  #listed(): readonly ArticleDraft[] {
    return readDrafts(this.#app.deviceStorage.getItem(this.#key) ?? "[]");
  }

  /** As they were written last, whether the list has it already or not. */
  #read(): readonly ArticleDraft[] {
    const noted = this.#notes.ids.flatMap((id) => this.#noted(id) ?? []);
    const listed = this.#listed();
    const fresh = new Map(noted.map((draft) => [draft.id, draft]));
    const begun = noted.filter(({ id }) => !listed.some((draft) => draft.id === id));
    const all = [...begun, ...listed.map((draft) => fresh.get(draft.id) ?? draft)];
    return all.map((draft) => this.#notes.completed(draft));
  }

  /** Windows write one after the other. */
  #change(change: (list: readonly ArticleDraft[]) => readonly ArticleDraft[]): Promise<void> {
    const key = this.#key;
    return exclusively(key, () => {
      const list = change(this.#listed()).map(lightened);
      if (!this.#app.deviceStorage.setItem(key, JSON.stringify(list))) throw new CodedError("notkept");
    });
  }
}

/** Under which id it is published: the same words once, whatever window sends them. Pictures have other addresses once they are uploaded. */
function orderOf({ id, caption, content }: ArticleDraft): string {
  const words = [caption.value, content && withPictures(content, () => "")];
  return `${ARTICLE}${id}-${fingerprint(JSON.stringify(words))}`;
}

function placeOf(id: string, name: string): string {
  return `article ${id} ${name}`;
}

function isKept(address: string): boolean {
  return address.startsWith(KEPT);
}

/** A new one comes first. */
function withDraft(list: readonly ArticleDraft[], draft: ArticleDraft): readonly ArticleDraft[] {
  return list.some(({ id }) => id === draft.id)
    ? list.map((one) => (one.id === draft.id ? draft : one))
    : [draft, ...list];
}

/** Nobody asks for the words of a published article any more, and the device has little room. */
function lightened(draft: ArticleDraft): ArticleDraft {
  const isSettled = draft.txid !== undefined && Number(draft.ptime) * 1000 < Date.now() - SETTLED;
  return isSettled ? { ...draft, content: null } : draft;
}
