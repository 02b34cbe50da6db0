/**
 * The editor of articles: a title, a cover, and parts that are written one below the other. What is written is kept by
 * itself.
 */
import type { Scope } from "../../base/scope";
import { audiences } from "../../cards/audiences";
import { nModule } from "../../frame/module";
import type { Application } from "../../frame/application";
import type { Parameters } from "../../frame/href";
import type { Opened } from "../../frame/load-record";
import type { OpeningOf, Screen, Started, TemplateData } from "../../frame/screen";
import type { Translate } from "../../localization/texts";
import { choosesWord } from "../../page/inputs";
import { rifticker } from "../../page/ticker";
import { isOnItsOwn, type ArticleDraft } from "../../platform/posts/article-draft";
import { growsByItself } from "../../ui/forms/writing";
import { html, icon, nothing, type Content, type Template } from "../../ui/html";
import { catchMissedDrops } from "../../ui/missed-drops";
import { plissing } from "../../ui/pulse-hint";
import type { WindowDescriptor } from "../../ui/widgets";
import { shownPicture } from "./text/schema";
import { ArticleWriting } from "./writing";
import "../../ui/kit/article.css";
import "../../ui/kit/fields.css";
import "../../ui/kit/writing.css";
import "./index.css";

interface Data {
  readonly writing: ArticleWriting;
  readonly hasSettings: boolean;
  /** The writer has set a price: followers can pay to read what is written for them alone. */
  readonly hasPrice: boolean;
  /** The id of the latest draft, offered as long as nothing is written here. */
  readonly last: string | undefined;
  readonly on: Readonly<
    Record<"publish" | "preview" | "drafts" | "goOn" | "writeHere" | "cancel" | "removeCover", () => void> &
      Record<"caption" | "cover" | "visibility", (event: Event) => void> & {
        leaveCaption: (event: KeyboardEvent) => void;
        dropCover: (event: DragEvent) => void;
      }
  >;
}

/** Milliseconds of the hint at tags that are missing. */
const HINT = { after: 200, lasts: 2000 };

export default nModule("articlev", { create: (screen) => new ArticleEditor(screen), index });

class ArticleEditor {
  readonly #screen: Screen<"articlev">;
  #writing: ArticleWriting | undefined;
  #hasSettings = false;
  #hasPrice = false;
  #last: string | undefined;
  #tags: Opened<"taginput"> | undefined;
  #el: HTMLElement | undefined;
  #draw = () => {};
  readonly clearparameters = ["art"];

  constructor(screen: Screen<"articlev">) {
    this.#screen = screen;
  }

  get wnd(): WindowDescriptor {
    return { class: "wnd-full article-window", label: this.#screen.e("art_newarticle"), noButtons: true };
  }

  async getdata({ essenseData, parameters, scope }: OpeningOf<"articlev">): Promise<Data> {
    const { sdk } = this.#screen;
    const { editing, article } = essenseData;
    const writing = new ArticleWriting(this.#screen, await sdk.articles.empty(), () => this.#draw(), scope);
    await (editing ? writing.edit(editing) : writing.open(article ?? parameters["art"] ?? ""));
    this.#writing = writing;
    this.#last = (await sdk.articles.findlastdraft())?.id;
    return this.#dataOf(writing, scope);
  }

  async init({ el, draw, scope }: Started<"articlev", Data>): Promise<void> {
    const writing = this.#writing;
    if (!writing) return;
    this.#el = el;
    catchMissedDrops(scope);
    const { classList } = document.documentElement;
    classList.add("has-article");
    scope.own(() => classList.remove("has-article"));
    let shown = writing.draft;
    // Whoever begins an article types at once
    const beginToWrite = ({ time, editing }: ArticleDraft) => {
      if (!time && !editing) rifticker.add(() => el.querySelector<HTMLElement>(".article-caption")?.focus());
    };
    this.#draw = () => {
      if (scope.closed) return;
      draw(this.#dataOf(writing, scope));
      const { draft } = writing;
      if (shown.tags !== draft.tags) this.#tags?.handle.refresh();
      // Another article is read from its beginning
      if (shown.id !== draft.id) {
        el.scrollIntoView();
        beginToWrite(draft);
      }
      shown = draft;
    };
    void this.#findSettings(scope);
    const { draft } = writing;
    beginToWrite(draft);
    if (isOnItsOwn(draft)) this.#note(draft);
    const tags = el.querySelector<HTMLElement>("[data-tags]");
    if (tags)
      void this.#screen.embed("taginput", tags, this.#tagOptions(writing)).then(
        (opened) => (this.#tags = opened),
        () => {},
      );
    const place = el.querySelector<HTMLElement>("[data-editor]");
    if (place) await writing.start(place);
  }

  /** Finds out what the writer may choose. They can write before the node has answered. */
  async #findSettings(scope: Scope): Promise<void> {
    const { paidsubscription, ustate } = this.#screen.sdk;
    const takePrice = (price: number) => {
      this.#hasPrice = price > 0;
      this.#draw();
    };
    scope.hear(paidsubscription.pricechanged, takePrice);
    void paidsubscription.getcondition(this.#screen.user.address.value).then(takePrice, () => {});
    const state = await ustate.me().catch(() => undefined);
    this.#hasSettings = state !== undefined && (state.reputation > 50 || !state.trial);
    if (this.#hasSettings) this.#draw();
  }

  /** The steps of the browser's history lead from draft to draft. */
  async parametersHandler({ art }: Parameters): Promise<void> {
    if (art && this.#writing && isOnItsOwn(this.#writing.draft)) await this.#writing.turnTo(art);
  }

  /** Names the draft in the address, so that a reload goes on with it. */
  #note({ id }: ArticleDraft): void {
    rifticker.add(() => this.#screen.nav.api.history.addParameters({ art: id }, { replaceState: true }));
  }

  #tagOptions(writing: ArticleWriting) {
    const { sdk, localization, widgets, e } = this.#screen;
    const isTooMany = (tags: readonly string[]) =>
      tags.length > 15 || sdk.categories.countcompleted(tags, localization.key) > 2;
    /** Adds tags until one is too many. Answers whether all were taken. */
    const add = (more: readonly string[]): boolean => {
      let { tags } = writing.draft;
      for (const tag of more) {
        const longer = [...new Set([...tags, tag])];
        if (isTooMany(longer)) {
          widgets.sitemessage(e("e13162"));
          break;
        }
        tags = longer;
      }
      if (tags.length !== writing.draft.tags.length) writing.change({ tags });
      return more.every((tag) => tags.includes(tag));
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
      addonlytagsFk: () => sdk.categories.countcompleted(writing.draft.tags, localization.key) >= 2,
    };
  }

  #dataOf(writing: ArticleWriting, scope: Scope): Data {
    return {
      writing,
      hasSettings: this.#hasSettings,
      hasPrice: this.#hasPrice,
      last: writing.draft.time ? undefined : this.#last,
      on: {
        caption: ({ currentTarget }) =>
          writing.change({ caption: { value: (currentTarget as HTMLTextAreaElement).value } }),
        // A title has one line: what comes next is the article
        leaveCaption: (event) => {
          if (event.key !== "Enter" || choosesWord(event)) return;
          event.preventDefault();
          if (!event.repeat) writing.focus();
        },
        cover: ({ currentTarget }) => {
          const input = currentTarget as HTMLInputElement;
          void this.#takeCover(writing, input.files?.[0]);
          // Otherwise the same file couldn't be chosen again
          input.value = "";
        },
        dropCover: (event) => {
          event.preventDefault();
          void this.#takeCover(writing, event.dataTransfer?.files[0]);
        },
        removeCover: () => writing.change({ cover: "" }),
        visibility: ({ currentTarget }) =>
          writing.change({ visibility: Number((currentTarget as HTMLSelectElement).value) }),
        drafts: () => void this.#openDrafts(writing, scope),
        goOn: () => void writing.turnTo(this.#last ?? ""),
        preview: () => void this.#preview(writing, scope),
        publish: () => void this.#publish(writing, scope),
        writeHere: () => void writing.writeHere(),
        cancel: () => void this.#cancel(writing),
      },
    };
  }

  async #openDrafts(writing: ArticleWriting, scope: Scope): Promise<void> {
    await writing.keep();
    const essenseData = { current: () => writing.draft.id, select: (id: string) => writing.turnTo(id) };
    await this.#screen.nav.api.load({ id: "articlesv", inWnd: true, essenseData, within: scope });
  }

  async #takeCover(writing: ArticleWriting, file: File | undefined): Promise<void> {
    if (!file) return;
    const { nav } = this.#screen;
    const { id, cover: before } = writing.draft;
    // The whole picture is the cover until it is cut: should the page go meanwhile, it isn't lost
    const original = await writing.takeCover(file).catch(() => writing.refusePicture(file.name));
    if (!original || writing.isBusy) return;
    const images = [{ original, index: 0 }];
    const edited = await nav.api.ask("imageGalleryEdit", { images, apply: true, crop: { autoCropArea: 0.95 } });
    if (writing.draft.id === id && writing.draft.cover === original)
      writing.change({ cover: edited?.[0]?.original ?? before });
  }

  async #cancel(writing: ArticleWriting): Promise<void> {
    const { e, widgets } = this.#screen;
    const question = { btn1text: e("dyes"), btn2text: e("dno"), btn1kind: "danger" } as const;
    if ((await writing.isChanged()) && !(await widgets.ask(e("articleDropChanges"), question))) return;
    await writing.discard();
    this.#leave();
  }

  async #publish(writing: ArticleWriting, scope: Scope): Promise<void> {
    if (writing.isBusy) return;
    const { e, widgets } = this.#screen;
    // Takes the tag that is still being typed
    if (this.#tags?.handle.finish() === false) return this.#tags.handle.focus();
    const question = writing.draft.editing ? "usavechanges" : "publishquestion";
    if (!(await widgets.ask(e(question), { btn1text: e("dyes"), btn2text: e("dno") }))) return;
    if (writing.isBusy) return;
    if (!(await writing.publish())) {
      // The editor is inert until it is drawn anew, and would take no focus
      await rifticker.frame();
      const { tags, caption } = writing.draft;
      if (tags.length === 0) this.#pointAtTags(scope);
      else if (!caption.value.trim()) this.#el?.querySelector<HTMLElement>(".article-caption")?.focus();
      else (this.#halfLink ?? this.#el?.querySelector<HTMLElement>(".article-bar .button-strong"))?.focus();
      return;
    }
    widgets.successCheck();
    // If the person has left already, they stay where they are now
    if (!scope.closed) this.#leave(() => writing.beginAnew());
  }

  #pointAtTags(scope: Scope): void {
    this.#tags?.handle.focus();
    const el = this.#el?.querySelector<HTMLElement>("[data-tags]");
    if (el) scope.timeout(() => plissing({ el, time: HINT.lasts }), HINT.after);
  }

  get #halfLink(): HTMLInputElement | undefined {
    const fields = this.#el?.querySelectorAll<HTMLInputElement>(".article-part [type=url]") ?? [];
    return [...fields].find(({ value }) => value.trim() !== "");
  }

  #leave(orElse: () => unknown = () => {}): void {
    const { nav } = this.#screen;
    if (nav.hasWindows) this.#screen.close();
    // The next screen replaces this one in the history: a step back would only find an empty editor
    else void nav.api.load({ href: "index", history: true, replaceState: true }).catch(orElse);
  }

  async #preview(writing: ArticleWriting, scope: Scope): Promise<void> {
    const { nav, sdk, user } = this.#screen;
    await writing.keep();
    const post = (await sdk.articles.share(writing.draft)).alias();
    post.address = user.address.value;
    const essenseData = { shareobj: post, preview: true, comments: "no" } as const;
    await nav.api.load({ id: "post", inWnd: true, essenseData, within: scope });
  }
}

function index({ writing, hasSettings, hasPrice, last, on, e, app }: TemplateData<Data, "articlev">): Template {
  const { draft, barrier, isReady, words, size } = writing;
  const isBusy = writing.isBusy || barrier !== undefined;
  const visibility = () =>
    html`<select class="input" aria-label="${e("whoSees")}" ?disabled=${isBusy} @change=${on.visibility}>
      ${audiences(e, String(draft.visibility), hasPrice).map(
        ([value, choice]) =>
          html`<option value="${value}" ?selected=${value === String(draft.visibility)}>${choice}</option>`,
      )}
    </select>`;
  return html`
    <div class="whole-page article-editor" aria-busy="${writing.isBusy || !isReady}">
      <header class="article-bar">
        <p class="article-state" role="status">
          <strong class="wide-only" dir="auto">${draft.caption.value || e("art_newarticle")}</strong>
          <span class="note">
            ${stateOf(writing, app, e)}
            ${last ? html`/ <button class="text-button" @click=${on.goOn}>${e("art_gotolastdraft")}</button>` : nothing}
          </span>
        </p>
        <button class="button button-plain wide-only" ?disabled=${writing.isBusy} @click=${on.drafts}>
          ${e("art_myarticles")}
        </button>
        ${hasSettings ? html`<div class="wide-only">${visibility()}</div>` : nothing}
        <button class="icon-button" aria-label="${e("art_preview")}" ?disabled=${isBusy} @click=${on.preview}>
          ${icon("eye")}
        </button>
        ${draft.editing ? html`<button class="button" ?disabled=${isBusy} @click=${on.cancel}>${e("ucancel")}</button>` : nothing}
        <button
          class="button button-strong"
          ?disabled=${barrier !== undefined}
          aria-busy="${writing.isBusy}"
          @click=${on.publish}
        >
          ${e(draft.editing ? "art_saveedited" : "art_publish")}
        </button>
      </header>
      ${
        barrier
          ? html`<div class="article-barrier" role="status">
              <p>${e(barrier === "elsewhere" ? "articleElsewhere" : "articleBeingPublished")}</p>
              ${
                barrier === "elsewhere"
                  ? html`<button class="button button-strong" @click=${on.writeHere}>${e("articleWriteHere")}</button>`
                  : html`<span class="spinner"></span>`
              }
            </div>`
          : nothing
      }
      <div
        class="article-top"
        ?inert=${isBusy}
        @dragover=${(event: Event) => event.preventDefault()}
        @drop=${on.dropCover}
      >
        ${draft.cover ? html`<img src="${shownPicture(draft.cover)}" alt="" />` : nothing}
        <div class="row">
          <label class="button button-small">
            ${icon("image")}${e("art_changecover")}
            <input class="visually-hidden" type="file" accept="image/*" @change=${on.cover} />
          </label>
          ${draft.cover ? html`<button class="button button-small" @click=${on.removeCover}>${e("art_removecover")}</button>` : nothing}
        </div>
      </div>
      <div class="article-writing">
        <div class="row touch-only">
          ${hasSettings ? visibility() : nothing}
          <button class="button button-small" ?disabled=${writing.isBusy} @click=${on.drafts}>
            ${icon("files")}${e("art_myarticles")}
          </button>
        </div>
        <div data-tags ?inert=${isBusy}></div>
        <div class="writing">
          <textarea
            class="write-area article-caption"
            rows="1"
            dir="auto"
            ?inert=${isBusy}
            aria-label="${e("art_caption")}"
            placeholder="${e("art_caption")}"
            .value=${draft.caption.value}
            @input=${on.caption}
            @keydown=${on.leaveCaption}
          ></textarea>
          ${growsByItself() ? nothing : html`<div class="writing-height" aria-hidden="true">${draft.caption.value}</div>`}
        </div>
        <div data-editor ?inert=${isBusy || !isReady}></div>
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

function stateOf({ draft, kept }: ArticleWriting, app: Pick<Application, "reltime">, e: Translate): Content {
  if (kept === "no") return e("draftNotSaved");
  const { editing, time } = draft;
  if (editing && kept === undefined) return e("art_editingsh");
  if (!time) return e("art_newarticlecreation");
  // The device's clock may have gone back since
  const saved = new Date(Math.min(Date.parse(time), Date.now()));
  const words = app.reltime(saved);
  return html`${e("art_draftsaved")}, <span class="realtime" time="${saved.toISOString()}">${words}</span>`;
}
