/** Unfinished articles: to go on with one, to look at it, to throw it away. */
import { nModule } from "../../frame/module";
import type { OpeningOf, Screen, Started, TemplateData } from "../../frame/screen";
import type { ArticleDraft } from "../../platform/posts/article-draft";
import { html, icon, nothing, type Template } from "../../ui/html";
import type { IconName } from "../../ui/icon-names";
import type { WindowDescriptor } from "../../ui/widgets";
import type { DraftsOptions } from "./options";
import "../../ui/kit/insets.css";
import "../../ui/kit/notice-rows.css";
import "./index.css";

interface Data {
  readonly drafts: readonly ListedDraft[];
  readonly current: string | undefined;
  /** As a page the list has a heading and a button of its own, which a window has around it. */
  readonly isPage: boolean;
  readonly on: Readonly<Record<"open" | "remove" | "preview", (draft: ArticleDraft) => void>> & {
    create(): void;
    menu(draft: ArticleDraft, event: Event): void;
  };
}

interface ListedDraft {
  readonly draft: ArticleDraft;
  /** The article's topics, and tags that belong to none. */
  readonly about: string;
}

export default nModule("articlesv", { create: (screen) => new Drafts(screen), index });

class Drafts {
  readonly #screen: Screen<"articlesv">;
  #drafts: readonly ListedDraft[] = [];
  #options: DraftsOptions = {};
  #isPage = false;
  #show = () => {};

  constructor(screen: Screen<"articlesv">) {
    this.#screen = screen;
  }

  get wnd(): WindowDescriptor {
    const { e } = this.#screen;
    return {
      header: e("drafts"),
      class: "normalizedmobile",
      buttons: { create: { html: e("create"), fn: () => this.#on.create() } },
    };
  }

  async getdata({ essenseData, stands }: OpeningOf<"articlesv">): Promise<Data> {
    this.#options = essenseData;
    this.#isPage = stands === "page";
    await this.#read();
    return this.#data;
  }

  init({ draw }: Started<"articlesv", Data>): void {
    this.#show = () => draw(this.#data);
  }

  get #data(): Data {
    return { drafts: this.#drafts, current: this.#options.current?.(), isPage: this.#isPage, on: this.#on };
  }

  async #read(): Promise<void> {
    const { sdk } = this.#screen;
    const drafts = await sdk.articles.getlist();
    this.#drafts = await Promise.all(
      drafts.map(async (draft) => {
        const alone = { categories: [], tags: draft.tags };
        const { categories, tags } = await sdk.categories.fromTags(draft.tags).catch(() => alone);
        return {
          draft,
          about: [...categories.map(({ name }) => `@${name}`), ...tags.map((tag) => `#${tag}`)].join(" "),
        };
      }),
    );
  }

  readonly #on: Data["on"] = {
    create: () => void this.#open(""),
    open: ({ id }) => void this.#open(id),
    remove: (draft) => void this.#remove(draft),
    preview: (draft) => void this.#preview(draft),
    menu: (draft, { currentTarget }) => {
      const { e, widgets } = this.#screen;
      const item = (text: string, sign: IconName, press: () => void) => ({
        text,
        icon: sign,
        action: (done: () => void) => {
          done();
          press();
        },
      });
      widgets.menuDialog({
        anchor: currentTarget as HTMLElement,
        items: [
          item(e("editarticledraft"), "pencil-simple", () => this.#on.open(draft)),
          item(e("deletearticledraft"), "trash", () => this.#on.remove(draft)),
          item(e("previewarticledraft"), "article", () => this.#on.preview(draft)),
        ],
      });
    },
  };

  /** Opens an article in the editor below, if there is one. Without an id a new article begins. */
  async #open(id: string): Promise<void> {
    const { nav } = this.#screen;
    const { select } = this.#options;
    if (!this.#isPage) this.#screen.close();
    if (select) return select(id);
    await nav.api.load({ href: id ? `articlev?art=${id}` : "articlev", history: true }).catch(() => {});
  }

  async #remove({ id }: ArticleDraft): Promise<void> {
    const { e, sdk, widgets } = this.#screen;
    const question = { btn1text: e("dyes"), btn2text: e("dno"), btn1kind: "danger" } as const;
    if (!(await widgets.ask(e("deletedraftquestion"), question))) return;
    const { current, select } = this.#options;
    // The editor turns to a new article first: otherwise it would store the deleted one again
    if (id === current?.()) await select?.("");
    await sdk.articles.deletebyid(id);
    await this.#read();
    this.#show();
  }

  async #preview({ id }: ArticleDraft): Promise<void> {
    const { nav, sdk, user } = this.#screen;
    const draft = await sdk.articles.getbyid(id);
    if (!draft) return;
    const post = (await sdk.articles.share(draft)).alias();
    post.address = user.address.value;
    await nav.api.load({ id: "post", inWnd: true, essenseData: { shareobj: post, preview: true, comments: "no" } });
  }
}

function index(view: TemplateData<Data, "articlesv">): Template {
  const { e, isPage, on } = view;
  if (!isPage) return list(view);
  return html`
    <div class="stack">
      <h1 class="page-title">${e("drafts")}</h1>
      <div><button class="button" @click=${on.create}>${icon("plus")}${e("create")}</button></div>
      ${list(view)}
    </div>
  `;
}

function list({ drafts, current, on, e, app }: TemplateData<Data, "articlesv">): Template {
  if (drafts.length === 0) return html`<p class="note">${e("empty")}</p>`;
  const row = ({ draft, about }: ListedDraft) => {
    const name = draft.caption.value || "Draft";
    return html`
      <li class="list-row" aria-current="${draft.id === current ? "true" : nothing}">
        <button class="draft-open" @click=${() => on.open(draft)}>
          ${
            draft.cover
              ? html`<img class="notice-picture" src="${draft.cover}" alt="" />`
              : html`<span class="notice-picture link-card-mark">${icon("article")}</span>`
          }
          <span class="person-text">
            <span class="person-name">
              <bdi>${name}</bdi>${draft.id === current ? icon("pencil-simple") : nothing}
            </span>
            <span class="person-note">${draft.time ? app.reltime(new Date(draft.time)) : e("e13019")} ${about}</span>
          </span>
        </button>
        <button
          class="icon-button"
          aria-label="${e("labelled", { label: e("more"), value: name })}"
          @click=${(event: Event) => on.menu(draft, event)}
        >
          ${icon("dots-three")}
        </button>
      </li>
    `;
  };
  return html`<ul class="list">
    ${drafts.map(row)}
  </ul>`;
}
