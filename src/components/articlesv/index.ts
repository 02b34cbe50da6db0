/** Unfinished articles: to go on with one, to look at it, to throw it away. */
import { nModule } from "../../frame/module";
import type { OpeningOf, Screen, Started, TemplateData } from "../../frame/screen";
import type { ArticleDraft } from "../../platform/posts/articles.service";
import { html, icon, type Template } from "../../ui/html";

interface Data {
  readonly drafts: readonly ArticleDraft[];
  readonly current: string;
  readonly on: { open(draft?: ArticleDraft): void; remove(draft: ArticleDraft): void };
}

export default nModule("articlesv", { create: (screen) => new Drafts(screen), index });

class Drafts {
  readonly #screen: Screen<"articlesv">;
  #drafts: readonly ArticleDraft[] = [];
  #current = "";
  #show = () => {};

  constructor(screen: Screen<"articlesv">) {
    this.#screen = screen;
  }

  get wnd() {
    return { header: this.#screen.e("drafts"), class: "normalizedmobile", noButtons: true };
  }

  async getdata({ essenseData }: OpeningOf<"articlesv">): Promise<Data> {
    this.#current = essenseData.current ?? "";
    this.#drafts = await this.#screen.sdk.articles.getlist();
    return this.#data;
  }

  init({ draw }: Started<"articlesv", Data>): void {
    this.#show = () => draw(this.#data);
  }

  get #data(): Data {
    return { drafts: this.#drafts, current: this.#current, on: this.#on };
  }

  readonly #on: Data["on"] = {
    open: (draft) => {
      const { nav } = this.#screen;
      this.#screen.close();
      // In place of the one that stands there
      void nav.api
        .load({ id: "articlev", inWnd: true, history: true, essenseData: { article: draft?.id ?? "" } })
        .catch(() => {});
    },
    remove: (draft) => void this.#remove(draft),
  };

  async #remove({ id }: ArticleDraft): Promise<void> {
    const { e, sdk, widgets } = this.#screen;
    const question = { btn1text: e("dyes"), btn2text: e("dno"), btn1kind: "danger" } as const;
    if (!(await widgets.ask(e("deletedraftquestion"), question))) return;
    await sdk.articles.deletebyid(id);
    this.#drafts = await sdk.articles.getlist();
    this.#show();
  }
}

function index({ drafts, current, on, e, app }: TemplateData<Data, "articlesv">): Template {
  const row = (draft: ArticleDraft) => html`
    <li class="list-row">
      <button class="person-text list-open" aria-current="${draft.id === current}" @click=${() => on.open(draft)}>
        <strong class="person-name">${draft.caption.value || "Draft"}</strong>
        <span class="person-note">
          ${draft.time ? app.reltime(new Date(draft.time)) : e("e13019")}
          ${draft.tags.map((tag) => `#${tag}`).join(" ")}
        </span>
      </button>
      <button
        class="icon-button"
        aria-label="${e("deletearticledraft")}: ${draft.caption.value}"
        @click=${() => on.remove(draft)}
      >
        ${icon("trash")}
      </button>
    </li>
  `;
  return html`
    <div class="stack">
      <button class="button" @click=${() => on.open()}>${icon("plus")}${e("create")}</button>
      ${
        drafts.length > 0
          ? html`<ul class="list">
              ${drafts.map(row)}
            </ul>`
          : html`<p class="note">${e("empty")}</p>`
      }
    </div>
  `;
}
