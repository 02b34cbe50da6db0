/**
 * Unfinished articles of the signed-in person, as they lie on the device. One editor writes each at a time. Each letter
 * goes into a note of its own: the list of all takes longer, and other tabs write it, too. Pictures that haven't been
 * uploaded lie beside both, for which they are too large.
 */
import { CodedError } from "../../base/coded-error";
import { makeid } from "../../base/ids";
import { waitPromise } from "../../base/wait";
import type { OnDemand } from "../../base/on-demand";
import type { Application } from "../../frame/application";
import { forgetPictures, keepFiles, keepPictures, keptFiles, keptPictures } from "../../page/kept-pictures";
import { exclusively, Turn } from "../../page/taking-turns";
import { noteKept } from "../../page/unkept";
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
  isBegun,
  isKept,
  isOnItsOwn,
  KEPT,
  LISTED,
  readDrafts,
  timeAfter,
  unpublished,
  type ArticleDraft,
} from "./article-draft";
import { ArticleNotes } from "./article-notes";
import { ARTICLE, findRefused, isGivenUp, publish, publishChange } from "./publishing";

declare module "../../frame/services" {
  interface PlatformSdk {
    readonly articles: OnDemand<ArticlesService>;
  }
}

type App = Pick<Application, "Actions" | "deviceStorage" | "localization" | "sdk" | "user" | "zsdk">;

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
  /** What had no room on the device, or whose pictures had none: only this page has it, whole. */
  readonly #unkept = new Map<string, ArticleDraft>();
  /** Those of them that no editor shows any more. */
  readonly #held = new Set<ArticleDraft>();

  constructor(app: App) {
    this.#app = app;
    this.#notes = new ArticleNotes(app.deviceStorage, () => app.user.address.value);
  }

  /** Whoever writes an article takes its turn first, and then reads it. Waits while it is being published. */
  async take(id: string, lost: () => unknown, isWaiting?: () => boolean): Promise<Turn> {
    const turn = await Turn.take(this.#app.user.address.value + placeOf(id, "turn"), lost, isWaiting);
    if (turn.isOver) return turn;
    this.#notes.begin(id);
    // Who opens it here goes on with what had no room
    const unkept = this.#findUnkept(id);
    if (unkept && this.#held.delete(unkept)) noteKept(placeOf(id, ""), false);
    return turn;
  }

  /** With their covers, but no other pictures. The last one begun comes first. Published ones aren't among them, unless the network has refused them after all. */
  async getlist(): Promise<readonly ArticleDraft[]> {
    const drafts = this.#read().filter((draft) => draft.version >= LISTED && isOnItsOwn(draft) && isBegun(draft));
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
    const unkept = this.#findUnkept(id);
    if (unkept) return unkept;
    const draft = this.#find(id);
    // Deleted elsewhere, it has lost its pictures, too
    this.#names.delete(id);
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
    // One that can't be read now may be readable later
    return changePictures(draft, (address) => pictures.get(address) ?? address);
  }

  /**
   * Whether these words are published, or on their way. The queue is asked: the page may have closed before the draft
   * heard of it, and what the queue took may be refused hours later. Words that differ from the queue's are a draft.
   */
  async ispublished(draft: ArticleDraft): Promise<boolean> {
    const { id, txid } = draft;
    const order = txid === undefined ? orderOf(draft) : ARTICLE + id;
    const outcomes = [...(await this.#app.sdk.orders.findAll(order)).values()];
    return outcomes.length > 0 ? outcomes.some((outcome) => !isGivenUp(this.#app, outcome)) : txid !== undefined;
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
      this.#forgetUnkept(draft.id);
    } catch (error) {
      this.#unkept.set(draft.id, draft);
      noteKept(placeOf(draft.id, ""), false);
      throw error;
    }
  }

  async iskept(id: string): Promise<boolean> {
    return this.#findUnkept(id) === undefined;
  }

  /** What had no room on the device, unless another tab has written on meanwhile. */
  #findUnkept(id: string): ArticleDraft | undefined {
    const draft = this.#unkept.get(id);
    return draft && this.#find(id)?.time === draft.time ? draft : undefined;
  }

  #forgetUnkept(id: string): void {
    this.#unkept.delete(id);
    noteKept(placeOf(id, ""), true);
  }

  /**
   * For a draft that had no room when its editor closed: only this page has it, and writes it as soon as it can. That
   * waits until its author is signed in, since signing out may have closed the editor. If another editor has taken the
   * turn, the draft becomes an article of its own.
   */
  async hold(draft: ArticleDraft, author: string, turn: Turn): Promise<void> {
    this.#held.add(draft);
    let own = draft;
    while (this.#held.has(draft)) {
      if (turn.isOver && own === draft) {
        own = { ...draft, id: makeid() };
        noteKept(placeOf(draft.id, ""), true);
        noteKept(placeOf(own.id, ""), false);
      }
      const isAway = this.#app.user.address.value !== author;
      const isWritten =
        !isAway &&
        (await this.note(own).then(
          () => true,
          () => false,
        ));
      if (isWritten) this.#held.delete(draft);
      else await waitPromise(RETRY);
      // Somebody has opened the first one again, and sees all of it there
      if (!isWritten && !this.#held.has(draft) && own !== draft) {
        this.#notes.remove(own.id);
        this.#forgetUnkept(own.id);
      }
    }
    turn.end();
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
    try {
      // The words don't wait for the pictures: the page may go at any moment
      if (!this.#notes.write(draft, lighten)) throw new CodedError("notkept");
      await Promise.all(added.map((picture) => keepPictures(placeOf(draft.id, names.get(picture) ?? ""), [picture])));
    } catch (error) {
      // Otherwise the next note would take them for kept
      for (const picture of added) names.delete(picture);
      this.#notes.begin(draft.id);
      throw error;
    }
  }

  /** From its note into the list. False when it isn't a draft yet: then its note stays. */
  async save(draft: ArticleDraft, turn?: Turn): Promise<boolean> {
    if (!(await this.itisdraft(draft))) return false;
    await this.#change((list) => {
      const noted = this.#find(draft.id);
      if (!noted) return list;
      return list.some(({ id }) => id === draft.id)
        ? list.map((one) => (one.id === draft.id ? noted : one))
        : [noted, ...list];
    });
    // A page that has stopped for a while can't know yet that another one writes by now, nor see what that has written
    await turn?.hear();
    // If somebody has written on meanwhile, the note is newer than the list, and stays
    if (!turn?.isOver && this.#find(draft.id)?.time === draft.time) this.#notes.moved(draft);
    return true;
  }

  async deletebyid(id: string): Promise<void> {
    const turn = await this.take(id, () => {});
    try {
      await this.#change((list) => list.filter((one) => one.id !== id));
      this.#notes.remove(id);
      this.#forgetUnkept(id);
      this.#names.delete(id);
      await forgetPictures(placeOf(id, "")).catch(() => {});
    } finally {
      turn.end();
    }
  }

  /** Pictures that were chosen, and aren't in the article yet: large ones take a while to become small. */
  async chosen(id: string): Promise<readonly File[]> {
    return keptFiles(placeOf(id, "chosen"), this.#app.deviceStorage).catch(() => []);
  }

  async keepchosen(id: string, files: readonly File[]): Promise<void> {
    await keepFiles(placeOf(id, "chosen"), files, this.#app.deviceStorage).catch(() => {});
  }

  /** What others make of it elsewhere: with "changed" this change would replace words that its author hasn't seen here, with "deleted" nothing. */
  async standing({
    editing = "",
    readers,
    sent,
    shash,
    visibility,
  }: ArticleDraft): Promise<"same" | "changed" | "deleted"> {
    const posts = this.#app.zsdk.share;
    await posts.load(editing, true);
    const post = posts.getclear(editing);
    if (post?.deleted) return "deleted";
    // The hash leaves out who may read it. What the writer has changed of that a moment ago may still be on its way
    const present = posts.get(editing)?.settings.f || "0";
    if (post && readers !== undefined && present !== readers && present !== String(visibility)) return "changed";
    return !post || [shash, sent].includes((await this.fromshare(await post.alias())).shash) ? "same" : "changed";
  }

  /** Brings a draft to the chain, once, however often it is sent. Nobody may write it meanwhile. */
  async publish(draft: ArticleDraft, author: string): Promise<void> {
    const ready = await this.uploadresources(draft);
    const post = await this.share(ready);
    const sent = post.shash();
    // The network may have refused the last change since the editor was opened
    const before = this.#find(draft.id)?.sent ?? draft.shash;
    if (draft.editing && sent === before && !this.#hasOtherReaders(draft)) throw new CodedError("art_nothingchange");
    // By the time that pictures are uploaded or nodes answer, somebody else may be signed in
    const isHere = () => this.#app.user.address.value === author;
    // Noted as it goes out, so that the next page recognises it if this one closes
    if (isHere()) await this.note(ready).catch(() => {});
    let txid: string;
    if (draft.editing) txid = await publishChange(this.#app, post, author);
    else {
      const { outcome } = await publish(this.#app, { id: orderOf(draft), payload: post, author });
      txid = outcome.status === "sent" ? outcome.txid : (outcome.actionId ?? "");
    }
    this.#uploaded.clear();
    const published = { ...ready, txid, ptime: Math.floor(Date.now() / 1000), time: timeAfter(ready) };
    // Who has no room for that, or comes back later, finds it published all the same: the queue tells
    if (isHere()) await this.#replace(draft.editing ? { ...published, sent } : published).catch(() => {});
    this.#forgetUnkept(draft.id);
  }

  /** Whether others may read it from now on. The hash leaves that out. */
  #hasOtherReaders({ editing = "", visibility }: ArticleDraft): boolean {
    const published = this.#findWaiting(editing) ?? this.#app.zsdk.share.get(editing);
    return published !== undefined && (published.settings.f || "0") !== String(visibility);
  }

  /** The last change that the queue still brings. After a passing refusal the published article is shown without it. */
  #findWaiting(editing: string): Share | undefined {
    const accounts = [...this.#app.Actions.getAccounts().values()];
    const changes = accounts.flatMap((account) => account.getActions("share", ({ isToCome }) => isToCome));
    return changes
      .flatMap(({ object }) => (object instanceof Share && object.aliasid === editing ? object : []))
      .at(-1);
  }

  /** Of published articles, and taken by the queue. */
  async changes(): Promise<readonly ArticleDraft[]> {
    return this.#read().filter(({ editing, txid }) => editing && txid);
  }

  /**
   * The network has refused what the queue had taken. False when it is a draft already: all tabs hear of a refusal, and
   * some hear of it twice.
   */
  async giveback(act: string): Promise<boolean> {
    const refused = this.#read().find(({ id, txid }) => txid && (txid === act || act.startsWith(ARTICLE + id)));
    // With other words it may have gone out since
    if (!refused || (refused.txid !== act && (await this.ispublished(refused)))) return false;
    const { sent: _, ...back } = unpublished(refused);
    await this.#replace({ ...back, time: timeAfter(refused) });
    return true;
  }

  /** To change a published article. What was changed before and hasn't been published goes on. */
  async toedit(post: Share): Promise<ArticleDraft> {
    const draft = await this.fromshare(post);
    const last = this.#find(draft.id)?.txid;
    // The last change may have been taken back, or refused while another account was signed in: the draft can't know
    if (last && findRefused(this.#app, last)) await this.giveback(last);
    const noted = await this.getbyid(draft.id);
    // Who may read it may have been changed elsewhere since: the hash leaves that out
    if (noted?.txid && noted.sent === draft.shash)
      return { ...draft, visibility: this.#findWaiting(post.aliasid)?.settings.f || draft.visibility };
    // Of one that was published long ago the list has no words any more
    if (noted?.content && [noted.shash, noted.sent].includes(draft.shash)) return unpublished(noted);
    if (!noted || noted.txid) return draft;
    // Unchanged, or published, and the page went before that was noted
    const isKnown = [noted.shash, draft.shash].includes((await this.share(noted)).shash());
    // It has been changed elsewhere meanwhile: what was written here on the one before becomes a draft of its own
    const own = { ...noted, id: makeid() };
    try {
      if (!isKnown) await this.note(own);
    } catch {
      await this.deletebyid(own.id);
      return noted;
    }
    this.#notes.remove(draft.id);
    return draft;
  }

  /** As it was published. */
  async fromshare(post: Share): Promise<ArticleDraft> {
    // Nodes give the document as text
    const { blocks, version } = record(parsed(post.message.v)) as EditableDocument;
    const draft: ArticleDraft = {
      ...blank(post.language.v, post.aliasid),
      visibility: post.settings.f || "0",
      readers: post.settings.f || "0",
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
    const found = [draft.cover, ...picturesIn(draft.content ?? {})];
    if (found.some(isKept)) throw new CodedError("imageerror");
    const pictures = found.filter((address) => address.startsWith("data:"));
    // `#uploaded` is emptied when another article has gone out meanwhile
    const addresses = new Map<string, string>();
    await Promise.all(
      [...new Set(pictures)].map(async (picture) => {
        const address = this.#uploaded.get(picture) ?? (await upload(picture));
        if (!address) throw new CodedError("imageerror");
        this.#uploaded.set(picture, address);
        addresses.set(picture, address);
      }),
    );
    return changePictures(draft, (address) => addresses.get(address) ?? address);
  }

  async #replace(draft: ArticleDraft): Promise<void> {
    await this.note(draft);
    await this.save(draft);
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

  /** Tabs write the list one after the other. */
  #change(change: (list: readonly ArticleDraft[]) => readonly ArticleDraft[]): Promise<void> {
    const key = this.#key;
    return exclusively(key, async () => {
      // Only what has arrived loses its words: on a device that was off for days the queue may still hear of a refusal
      const orders = await this.#app.sdk.orders.findAll(ARTICLE).catch(() => undefined);
      const open = [...(orders ?? [])].flatMap(([order, { status }]) => (status === "sent" ? [] : order));
      const isOut = ({ id }: ArticleDraft) => orders && !open.some((order) => order.startsWith(ARTICLE + id));
      const list = change(this.#listed()).map((draft) => (isOut(draft) ? lightened(draft) : draft));
      if (!this.#app.deviceStorage.setItem(key, JSON.stringify(list))) throw new CodedError("notkept");
    });
  }
}

/** Under which id it is published: the same once, however often it is sent. Pictures have other addresses once they are uploaded. */
function orderOf({ id, caption, content, cover, tags, visibility }: ArticleDraft): string {
  const words = [caption.value, tags, String(visibility), cover !== "", content && withPictures(content, () => "")];
  return `${ARTICLE}${id}-${fingerprint(JSON.stringify(words))}`;
}

function placeOf(id: string, name: string): string {
  return `article ${id} ${name}`;
}

/** Nobody asks for the words of a published article any more, and the device has little room. */
function lightened(draft: ArticleDraft): ArticleDraft {
  const isSettled = draft.txid !== undefined && Number(draft.ptime) * 1000 < Date.now() - SETTLED;
  return isSettled ? { ...draft, content: null } : draft;
}
