/** An article while somebody writes it: the editor, the draft that follows it, and the way to the chain. */
import EditorJS, { type OutputData, type ToolConstructable } from "@editorjs/editorjs";
import Header from "@editorjs/header";
import ImageTool from "@editorjs/image";
import List from "@editorjs/list";
import { codeOf } from "../../base/coded-error";
import type { Screen } from "../../frame/screen";
import type { Scope } from "../../base/scope";
import { wordCount, type EditableDocument } from "../../payloads/article-document";
import type { ArticleDraft } from "../../platform/posts/articles.service";
import { takePicture } from "../../ui/picture-conversion";
import { Delimiter, Film, LinkCard, PictureRow, Quote, type BlockHost } from "./blocks";

/** Milliseconds after the last letter. */
const PAUSE = 1000;
const BOX = { width: 1920, height: 1080 };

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
  #editor: EditorJS | undefined;
  #timer: (() => void) | undefined;

  constructor(screen: Screen<"articlev">, draft: ArticleDraft, changed: () => void, scope: Scope) {
    this.#screen = screen;
    this.draft = draft;
    this.#changed = changed;
    this.#scope = scope;
    scope.listen(document, "visibilitychange", () => void this.keep());
  }

  async start(el: HTMLElement): Promise<void> {
    const { e, sdk } = this.#screen;
    const take = async (file: File) => (await takePicture(file, BOX)).data;
    const host: BlockHost = { e, takePicture: take, preview: (link) => sdk.remote.getnew(link) };
    const own = (tool: unknown) => ({ class: tool as ToolConstructable, config: { host } });
    const editor = new EditorJS({
      holder: el,
      placeholder: e("art_placeholder"),
      data: { blocks: [], ...this.draft.content } as unknown as OutputData,
      minHeight: 120,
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
      onChange: () => this.#soon(),
    });
    this.#editor = editor;
    this.#scope.own(() => void editor.isReady.then(() => editor.destroy()).catch(() => {}));
    await editor.isReady;
    await this.#measure();
  }

  #soon(): void {
    this.#timer?.();
    this.#timer = this.#scope.timeout(() => void this.keep(), PAUSE);
  }

  /** Title, tags and cover count at once. */
  change(change: Partial<ArticleDraft>): void {
    this.draft = { ...this.draft, ...change, time: new Date().toISOString() };
    this.#changed();
    void this.#store();
  }

  /** What stands in the editor, on the device. */
  async keep(): Promise<void> {
    this.#timer?.();
    this.#timer = undefined;
    const editor = this.#editor;
    if (!editor) return;
    const content = (await editor.save()) as unknown as EditableDocument;
    if (JSON.stringify(content.blocks) === JSON.stringify(this.draft.content?.blocks ?? [])) return;
    this.draft = { ...this.draft, content, time: new Date().toISOString() };
    await this.#store();
    await this.#measure();
  }

  async #store(): Promise<void> {
    const { draft } = this;
    try {
      if (await this.#screen.sdk.articles.save(draft)) this.kept = "yes";
    } catch {
      this.kept = "no";
    }
    this.#changed();
  }

  async #measure(): Promise<void> {
    this.words = wordCount(this.draft.content);
    const post = await this.#screen.sdk.articles.share(this.draft);
    this.size = post.size() / post.sizelimit();
    this.#changed();
  }

  /** Answers why it can't be published; nothing once it is on its way. */
  async publish(): Promise<string | undefined> {
    const { app, e, platform, sdk, user } = this.#screen;
    const author = user.address.value;
    await this.keep();
    const { draft } = this;
    if (draft.tags.length === 0) return e("art_validatetags");
    if (!draft.caption.value) return e("art_validatecaption");
    if (!draft.content?.blocks?.length) return e("art_validatecontent");
    this.isBusy = true;
    this.#changed();
    try {
      const ready = await sdk.articles.uploadresources(draft);
      this.draft = { ...this.draft, cover: ready.cover, content: ready.content };
      await this.#store();
      const post = await sdk.articles.share(ready);
      if (draft.editing && post.shash() === draft.shash) return e("art_nothingchange");
      const act = await app.Actions.addActionAndSendIfCan(post, undefined, author);
      const txid = act.transaction ?? act.id;
      await sdk.articles.save({ ...ready, txid, ptime: Math.floor(Date.now() / 1000) }).catch(() => {});
      return undefined;
    } catch (error) {
      return platform.errorHandlerSimple(codeOf(error)) || e("e13230");
    } finally {
      this.isBusy = false;
      this.#changed();
    }
  }
}
