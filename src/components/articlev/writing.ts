/** An article while somebody writes it: the editor, the draft that follows it, and the way to the chain. */
import EditorJS, { type BlockAPI, type ToolConstructable } from "@editorjs/editorjs";
import Header from "@editorjs/header";
import ImageTool from "@editorjs/image";
import List from "@editorjs/list";
import { codeOf } from "../../base/coded-error";
import { makeid } from "../../base/ids";
import type { Scope } from "../../base/scope";
import type { Screen } from "../../frame/screen";
import type { ArticleBlock } from "../../payloads/article-document";
import { rifticker } from "../../page/ticker";
import { idAfter, isOnItsOwn, timeAfter, unpublished, type ArticleDraft } from "../../platform/posts/article-draft";
import { isNewsOf, publishedIn } from "../../platform/posts/article-notes";
import { takePicture } from "../../ui/picture-conversion";
import { Delimiter, Film, LinkCard, PictureRow, Quote, type BlockHost } from "./blocks";
import { editorWords } from "./editor-words";
import { fieldOf } from "./half-links";
import { sizeOf } from "./size";
import { documentOf, WrittenBlocks } from "./written-blocks";

/** Milliseconds after the last letter. */
const PAUSE = 1000;
/** Milliseconds until what had no room is written again. */
const RETRY = 5000;
/** Milliseconds after the last letter in another window. */
const THEIR_PAUSE = 300;
const BOX = { width: 1920, height: 1080 };
/** Those of this page: the browser tells only other windows what one has stored. */
const open = new Set<ArticleWriting>();

export class ArticleWriting {
  readonly #screen: Screen<"articlev">;
  readonly #scope: Scope;
  readonly #changed: () => void;
  draft: ArticleDraft;
  /** Nothing has been kept yet, all is on the device, or there is no room for it. */
  kept: "yes" | "no" | undefined;
  isBusy = false;
  words = 0;
  /** The part of the room that posts have. */
  size = 0;
  /** What is typed is kept from now on. */
  isReady = false;
  #blocks: WrittenBlocks | undefined;
  #pause = () => {};
  #theirPause = () => {};
  /** Another window has written, and this one doesn't show it yet. */
  #isBehind = false;
  /** When another editor has published what stands here. */
  #published: string | undefined;
  #noting: Promise<unknown> = Promise.resolve();
  /** Pictures that are being made small. */
  readonly #chosen = new Set<File>();

  constructor(screen: Screen<"articlev">, draft: ArticleDraft, changed: () => void, scope: Scope) {
    this.#screen = screen;
    this.draft = draft;
    this.#changed = changed;
    this.#scope = scope;
    this.kept = draft.time && isOnItsOwn(draft) ? "yes" : undefined;
    scope.listen(window, "storage", (event) => {
      const published = publishedIn(event, this.draft);
      if (published || isNewsOf(event, this.draft)) this.#hear(published);
    });
    open.add(this);
    scope.own(() => void open.delete(this));
    const author = screen.user.address.value;
    scope.own(() => this.kept === "no" && void screen.sdk.articles.hold(this.draft, author));
    // A page that the browser had put aside has heard nothing
    scope.listen(window, "pageshow", ({ persisted }) => persisted && void this.#follow().catch(reportError));
  }

  #hear(published: string | undefined): void {
    // What others wrote before that goes on without this one
    if (!this.#isBehind) this.#published = published;
    this.#isBehind = true;
    this.#theirPause();
    this.#theirPause = this.#scope.timeout(() => void this.#follow().catch(reportError), THEIR_PAUSE);
  }

  async start(el: HTMLElement): Promise<void> {
    const { e, sdk } = this.#screen;
    const take = (file: File) => this.#takePicture(file);
    const host: BlockHost = { e, takePicture: take, preview: (link) => sdk.remote.getnew(link) };
    const own = (tool: unknown) => ({ class: tool as ToolConstructable, config: { host } });
    const editor = new EditorJS({
      holder: el,
      placeholder: e("art_placeholder"),
      data: documentOf(this.#written),
      minHeight: 120,
      i18n: editorWords(e),
      tools: {
        header: {
          class: Header as unknown as ToolConstructable,
          config: { levels: [2, 3, 4], defaultLevel: 2 },
          shortcut: "CMD+SHIFT+H",
        },
        image: {
          class: ImageTool as unknown as ToolConstructable,
          config: {
            uploader: {
              uploadByFile: async (file: File) => ({ success: 1, file: { url: await take(file) } }),
              uploadByUrl: async (url: string) => ({ success: 1, file: { url } }),
            },
          },
        },
        carousel: own(PictureRow),
        linkTool: own(LinkCard),
        delimiter: own(Delimiter),
        quote: { ...own(Quote), inlineToolbar: true, shortcut: "CMD+SHIFT+O" },
        list: { class: List as unknown as ToolConstructable, inlineToolbar: true },
        embed: own(Film),
      },
      onChange: (_, changes) => {
        for (const { detail } of [changes].flat()) blocks.touch((detail as { readonly target: BlockAPI }).target);
        void this.#take();
      },
    });
    const blocks = new WrittenBlocks(editor, el, () => void this.#take());
    this.#scope.own(() => {
      blocks.end();
      void editor.isReady.then(() => editor.destroy()).catch(() => {});
    });
    await editor.isReady;
    if (this.#scope.closed) return;
    this.#blocks = blocks;
    blocks.begin(this.#written);
    await this.#begin();
    for (const file of await sdk.articles.chosen(this.draft.id)) await this.#insert(editor, file).catch(() => {});
  }

  /** What a reload has interrupted comes to the end of the article. */
  async #insert(editor: EditorJS, file: File): Promise<void> {
    const url = await this.#takePicture(file);
    if (!this.#scope.closed)
      editor.blocks.insert("image", { file: { url } }, undefined, editor.blocks.getBlocksCount());
  }

  /** A picture is there after a reload, also while it is still being made small. */
  async #takePicture(file: File): Promise<string> {
    const { articles } = this.#screen.sdk;
    const { id } = this.draft;
    this.#chosen.add(file);
    void articles.keepchosen(id, [...this.#chosen]);
    const letGo = async () => {
      // Its part of the article gets it first
      await rifticker.frame();
      if (this.#scope.closed) return;
      await this.#take();
      await this.#noting;
      this.#chosen.delete(file);
      await articles.keepchosen(id, [...this.#chosen]);
    };
    try {
      return (await takePicture(file, BOX)).data;
    } finally {
      void letGo();
    }
  }

  async #begin(): Promise<void> {
    this.isReady = true;
    await this.#take();
    await this.#measure();
  }

  get #written(): readonly ArticleBlock[] {
    return this.draft.content?.blocks ?? [];
  }

  /** Title, tags and cover. */
  change(change: Partial<ArticleDraft>): void {
    this.#write(change);
    this.#changed();
  }

  /** What was typed in the editor since. */
  async #take(): Promise<void> {
    // Half of an article stands there while the editor draws it, and nothing once it has closed: it tells of the last letters even after that
    const blocks = this.isReady && !this.#scope.closed ? await this.#blocks?.read() : undefined;
    const before = this.#written;
    if (
      !blocks ||
      !this.isReady ||
      (blocks.length === before.length && blocks.every((block, place) => block === before[place]))
    )
      return;
    this.#write({ content: { version: EditorJS.version, ...this.draft.content, blocks } });
  }

  /** The page may go at any moment: each letter is noted at once. The list of drafts and the figures follow in the next pause. */
  #write(change: Partial<ArticleDraft>): void {
    const { articles } = this.#screen.sdk;
    const { draft: before } = this;
    const published = this.#isBehind ? this.#published : undefined;
    // Both windows keep what was typed in them
    if (this.#isBehind) {
      void articles.leave(before.id);
      this.#become({ ...before, id: published ? idAfter({ id: before.id, time: published }) : makeid() });
    }
    this.draft = { ...this.draft, ...change, time: timeAfter(before) };
    const noting = articles.note(this.draft);
    this.#noting = this.#told(noting);
    if (published) void noting.then(() => articles.forgetlate(before)).catch(() => {});
    this.#pause();
    this.#pause = this.#scope.timeout(() => void this.keep(), PAUSE);
  }

  async #told(keeping: Promise<unknown>): Promise<void> {
    const kept = await keeping.then(
      () => "yes" as const,
      () => "no" as const,
    );
    if (this.kept === kept) return;
    this.kept = kept;
    this.#changed();
  }

  /** Among the drafts, with all that stands in the editor. */
  async keep(): Promise<void> {
    this.#pause();
    await this.#take();
    this.#pause();
    const { articles } = this.#screen.sdk;
    // There may be room now
    if (this.kept === "no") {
      const { draft } = this;
      const noting = articles.noteagain(draft);
      const isOurs = await noting.catch(() => true);
      if (draft === this.draft && !isOurs) {
        this.#isBehind = true;
        return this.#write({});
      }
      if (draft === this.draft) await this.#told(noting);
    }
    if (this.kept === "no") this.#pause = this.#scope.timeout(() => void this.keep(), RETRY);
    if (this.kept === "yes" && !this.isBusy && !this.#isBehind) await this.#told(articles.save(this.draft));
    await this.#measure();
  }

  async #measure(): Promise<void> {
    const { draft } = this;
    const { words, letters } = sizeOf(this.#written);
    const post = await this.#screen.sdk.articles.share({ ...draft, content: { ...draft.content, blocks: [] } });
    this.words = words;
    this.size = (post.size() + letters) / post.sizelimit();
    this.#changed();
  }

  /** What was changed in a published article is forgotten. */
  async discard(): Promise<void> {
    this.#blocks?.end();
    this.#blocks = undefined;
    this.#pause();
    await this.#screen.sdk.articles.deletebyid(this.draft.id);
  }

  // ---------- Other drafts, other windows ----------

  /** Goes on with another one; without an id, with a new one. */
  async turnTo(id: string): Promise<void> {
    if (id && id === this.draft.id) return;
    await this.keep();
    await this.#show(await openDraft(this.#screen, id));
  }

  /** This one is published, and no other screen could be opened. */
  async beginAnew(): Promise<void> {
    this.isBusy = false;
    await this.turnTo("");
  }

  async #show(draft: ArticleDraft): Promise<void> {
    if (this.#scope.closed) return;
    this.#become(draft);
    this.kept = draft.time ? "yes" : undefined;
    this.isReady = false;
    await this.#blocks?.show(this.#written);
    await this.#begin();
  }

  #become(draft: ArticleDraft): void {
    this.#isBehind = false;
    this.#published = undefined;
    this.draft = draft;
    if (isOnItsOwn(draft)) this.#screen.nav.api.history.addParameters({ art: draft.id }, { replaceState: true });
  }

  async #follow(): Promise<void> {
    const { id, time } = this.draft;
    const { articles } = this.#screen.sdk;
    const theirs = await articles.getbyid(id);
    const published = this.#published;
    const end = published ?? (theirs?.txid ? theirs.time : undefined);
    const own = end ? await articles.getbyid(idAfter({ id, time: end })) : undefined;
    const next = theirs && (await this.#nextAfter(theirs, own));
    if (this.draft.time !== time || this.isBusy || this.#scope.closed) return;
    // Written before it was heard that the article is published: that is in no draft any more
    if (published && (time ?? "") > (own?.time ?? published)) return this.#write({});
    // Who comes back learns it only now
    this.#isBehind ||= theirs !== undefined && theirs.time !== time;
    // Only this window has these words
    if (this.kept === "no") return this.#isBehind ? this.#write({}) : undefined;
    this.#isBehind = false;
    if (next && theirs.time !== time) await this.#show(next);
  }

  /** Once it is published, what was written here meanwhile goes on: it has become an article of its own. */
  async #nextAfter(theirs: ArticleDraft, own: ArticleDraft | undefined): Promise<ArticleDraft> {
    const { articles } = this.#screen.sdk;
    if (own && own.time === this.draft.time) return own;
    const isOver = !theirs.editing && (await articles.ispublished(theirs));
    return isOver ? articles.empty() : unpublished(theirs);
  }

  // ---------- Publishing ----------

  /** Answers why it can't be published; nothing once it is on its way. */
  async publish(): Promise<string | undefined> {
    const { e, platform, sdk, user } = this.#screen;
    if (this.isBusy) return undefined;
    const author = user.address.value;
    await this.keep();
    const { draft } = this;
    if (draft.tags.length === 0) return e("art_validatetags");
    if (!draft.caption.value.trim()) return e("art_validatecaption");
    if (this.#written.length === 0) return e("art_validatecontent");
    const half = this.#written.map(fieldOf).find((field) => field !== undefined);
    if (half) return e(half.tool === "embed" ? "e13016" : "e13102");
    this.isBusy = true;
    this.#changed();
    try {
      const time = await sdk.articles.publish(draft, author);
      for (const other of open) if (other !== this && other.draft.id === draft.id) other.#hear(time);
      // Until the editor closes nobody writes on: that would be in no draft any more
      return undefined;
    } catch (error) {
      this.isBusy = false;
      this.#changed();
      const code = codeOf(error);
      return code === "art_nothingchange" ? e(code) : platform.errorHandlerSimple(code) || e("e13230");
    }
  }
}

/** One that is published already would be published again. One that was refused is a draft, whether it has heard of that or not. */
export async function openDraft({ sdk }: Screen<"articlev">, id: string): Promise<ArticleDraft> {
  const draft = id ? await sdk.articles.getbyid(id) : undefined;
  return draft && !(await sdk.articles.ispublished(draft)) ? unpublished(draft) : sdk.articles.empty();
}
