/** The editor of articles: a title, a cover, and parts that are written one below the other. What is written is kept by itself. */
import { nModule } from "../../frame/module";
import type { OpeningOf, Screen, Started, TemplateData } from "../../frame/screen";
import { rifticker } from "../../page/ticker";
import type { ArticleDraft } from "../../platform/posts/articles.service";
import { html, icon, nothing, type Template } from "../../ui/html";
import { takePicture } from "../../ui/picture-conversion";
import type { WindowDescriptor } from "../../ui/widgets";
import { ArticleWriting } from "./writing";
import "../../ui/kit/article.css";
import "../../ui/kit/writing.css";
import "./index.css";

interface Data {
  readonly writing: ArticleWriting;
  readonly hasSettings: boolean;
  readonly on: Readonly<
    Record<"publish" | "preview" | "drafts" | "removeCover", () => void> &
      Record<"caption" | "cover" | "visibility", (event: Event) => void>
  >;
}

const BOX = { width: 1920, height: 1080 };

export default nModule("articlev", { create: (screen) => new ArticleEditor(screen), index });

class ArticleEditor {
  readonly #screen: Screen<"articlev">;
  #writing: ArticleWriting | undefined;
  #hasSettings = false;
  #draw = () => {};
  readonly clearparameters = ["art"];

  constructor(screen: Screen<"articlev">) {
    this.#screen = screen;
  }

  get wnd(): WindowDescriptor {
    return { class: "wnd-full", label: this.#screen.e("art_newarticle"), noButtons: true };
  }

  async getdata({ essenseData, parameters, scope }: OpeningOf<"articlev">): Promise<Data> {
    const { sdk } = this.#screen;
    const { editing, article } = essenseData;
    const id = article ?? parameters["art"] ?? "";
    const draft = editing
      ? await sdk.articles.fromshare(editing)
      : (id && (await sdk.articles.getbyid(id))) || (await sdk.articles.empty());
    this.#writing = new ArticleWriting(this.#screen, draft, () => this.#draw(), scope);
    const state = await sdk.ustate.me().catch(() => undefined);
    this.#hasSettings = state !== undefined && (state.reputation > 50 || !state.trial);
    return this.#dataOf(this.#writing);
  }

  async init({ el, draw, scope }: Started<"articlev", Data>): Promise<void> {
    const writing = this.#writing;
    if (!writing) return;
    this.#draw = () => {
      if (!scope.closed) draw(this.#dataOf(writing));
    };
    const { draft } = writing;
    if (!draft.editing) this.#note(draft);
    const tags = el.querySelector<HTMLElement>("[data-tags]");
    if (tags) void this.#screen.embed("taginput", tags, this.#tagOptions(writing)).catch(() => {});
    const place = el.querySelector<HTMLElement>("[data-editor]");
    if (place) await writing.start(place);
  }

  /** A reload goes on with the same draft. */
  #note({ id }: ArticleDraft): void {
    rifticker.add(() => this.#screen.nav.api.history.addParameters({ art: id }, { replaceState: true }));
  }

  #tagOptions(writing: ArticleWriting) {
    const { sdk, localization, widgets, e } = this.#screen;
    const add = (more: readonly string[]) => {
      const tags = [...new Set([...writing.draft.tags, ...more])];
      if (tags.length > 15 || sdk.categories.countcompleted(tags, localization.key) > 2)
        widgets.sitemessage(e("e13162"));
      else writing.change({ tags });
    };
    const remove = (gone: readonly string[]) =>
      writing.change({ tags: writing.draft.tags.filter((tag) => !gone.includes(tag)) });
    return {
      tags: () => writing.draft.tags,
      addTag: (tag: string) => add([tag]),
      addTags: add,
      removeTag: (tag: string) => remove([tag]),
      removeTags: remove,
      filter: ({ tag }: { readonly tag?: string }) => tag !== "zelt_commerce",
      language: () => localization.key,
    };
  }

  #dataOf(writing: ArticleWriting): Data {
    const { nav } = this.#screen;
    return {
      writing,
      hasSettings: this.#hasSettings,
      on: {
        caption: ({ currentTarget }) =>
          writing.change({ caption: { value: (currentTarget as HTMLTextAreaElement).value.trim() } }),
        cover: ({ currentTarget }) => void this.#takeCover(writing, (currentTarget as HTMLInputElement).files),
        removeCover: () => writing.change({ cover: "" }),
        visibility: ({ currentTarget }) =>
          writing.change({ visibility: Number((currentTarget as HTMLSelectElement).value) }),
        drafts: () =>
          void writing
            .keep()
            .then(() => nav.api.load({ id: "articlesv", inWnd: true, essenseData: { current: writing.draft.id } })),
        preview: () => void this.#preview(writing),
        publish: () => void this.#publish(writing),
      },
    };
  }

  async #takeCover(writing: ArticleWriting, files: FileList | null): Promise<void> {
    const [file] = files ?? [];
    const taken = file && (await takePicture(file, BOX).catch(() => undefined));
    if (taken) writing.change({ cover: taken.data });
  }

  async #publish(writing: ArticleWriting): Promise<void> {
    const { e, nav, widgets } = this.#screen;
    const question = writing.draft.editing ? "usavechanges" : "publishquestion";
    if (!(await widgets.ask(e(question), { btn1text: e("dyes"), btn2text: e("dno") }))) return;
    const problem = await writing.publish();
    if (problem) return void widgets.sitemessage(problem);
    widgets.successCheck();
    if (nav.hasWindows) this.#screen.close();
    else void nav.api.load({ href: "index", history: true }).catch(() => {});
  }

  async #preview(writing: ArticleWriting): Promise<void> {
    const { nav, sdk, user } = this.#screen;
    await writing.keep();
    const post = (await sdk.articles.share(writing.draft)).alias();
    post.address = user.address.value;
    await nav.api.load({ id: "post", inWnd: true, essenseData: { shareobj: post, preview: true, comments: "no" } });
  }
}

function index({ writing, hasSettings, on, e }: TemplateData<Data, "articlev">): Template {
  const { draft, kept, isBusy, words, size } = writing;
  const choices = [e("visibletoeveryone"), e("visibleonlytosubscribers"), e("visibleonlytoregistered")];
  return html`
    <div class="article-editor" aria-busy="${isBusy}">
      <header class="article-bar">
        <p class="article-state" role="status">
          <strong class="wide-only">${draft.caption.value || e("art_newarticle")}</strong>
          <span class="note">
            ${draft.editing ? e("art_editingsh") : kept === "yes" ? e("art_draftsaved") : kept === "no" ? e("draftNotSaved") : e("art_newarticlecreation")}
          </span>
        </p>
        <button class="button button-plain wide-only" @click=${on.drafts}>${e("art_myarticles")}</button>
        ${
          hasSettings
            ? html`<select class="input wide-only" aria-label="${e("whoSees")}" @change=${on.visibility}>
                ${choices.map((choice, value) => html`<option value="${value}" ?selected=${String(value) === String(draft.visibility)}>${choice}</option>`)}
              </select>`
            : nothing
        }
        <button class="icon-button" aria-label="${e("art_preview")}" @click=${on.preview}>${icon("eye")}</button>
        <button class="button button-strong" ?disabled=${isBusy} @click=${on.publish}>
          ${isBusy ? html`<span class="spinner"></span>` : nothing}${e(draft.editing ? "art_saveedited" : "art_publish")}
        </button>
      </header>
      <div class="article-top">
        ${draft.cover ? html`<img src="${draft.cover}" alt="" />` : nothing}
        <div class="row">
          <label class="button button-small">
            ${icon("image")}${e("art_changecover")}
            <input class="visually-hidden" type="file" accept="image/*" @change=${on.cover} />
          </label>
          ${draft.cover ? html`<button class="button button-small" @click=${on.removeCover}>${e("art_removecover")}</button>` : nothing}
        </div>
      </div>
      <div class="article-writing">
        <div data-tags></div>
        <textarea
          class="write-area article-caption"
          rows="1"
          dir="auto"
          aria-label="${e("art_caption")}"
          placeholder="${e("art_caption")}"
          .value=${draft.caption.value}
          @change=${on.caption}
        ></textarea>
        <div class="article_body" data-editor></div>
      </div>
      ${
        words > 0
          ? html`<footer class="article-size note">
              <span>${e("art_wordscount")} <strong>${words}</strong></span>
              <span class="${size > 1 ? "bad" : ""}"
                >${e("art_volumepercent")} <strong>${Math.round(size * 100)}/100%</strong></span
              >
            </footer>`
          : nothing
      }
    </div>
  `;
}
