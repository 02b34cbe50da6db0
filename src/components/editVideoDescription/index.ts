/**
 * The editor of a film's name, words, tags and picture, as its video server keeps them. Words that the server doesn't
 * take stay.
 */
import { parselink } from "../../base/peertube-link";
import { urlextended } from "../../base/server-address";
import type { Scope } from "../../base/scope";
import { lengthOf } from "../../cards/post-link";
import { nModule, notShown } from "../../frame/module";
import type { OpeningOf, Screen, Started, TemplateData } from "../../frame/screen";
import type { RecordOf } from "../../payloads/payload";
import { text, texts } from "../../payloads/reading";
import { changeFilmCover } from "../../platform/posts/film-cover";
import { FILMS } from "../../platform/posts/film-words";
import { Manuscript } from "../../platform/posts/manuscript";
import { Form } from "../../ui/forms/form";
import { line } from "../../ui/forms/text-fields";
import { writing } from "../../ui/forms/writing";
import { html, icon, nothing, type Template } from "../../ui/html";
import type { WindowDescriptor } from "../../ui/widgets";
import { failureText } from "../../video/failure-text";
import type { ServerRecord } from "../../video/peertubeHandler.service";
import "../../ui/kit/tag-fields.css";
import "../../ui/kit/video-files.css";

interface Words {
  readonly caption: string;
  readonly message: string;
  readonly tags: readonly string[];
}

interface Data {
  readonly fields: Template;
  readonly picture: string;
  readonly duration: number;
  readonly isChangingPicture: boolean;
  readonly isUnkept: boolean;
  readonly problem: string;
  readonly changePicture: () => void;
}

/** How many letters, tags and topics video servers take. */
const NAME = { least: 3, most: 120 };
const MOST_WORDS = 10_000;
const MOST_TAGS = 15;
const MOST_TOPICS = 2;

export default nModule("editVideoDescription", { create: (screen) => new FilmEditor(screen), index });

class FilmEditor {
  readonly #screen: Screen<"editVideoDescription">;
  readonly #form: Form<{ caption: ReturnType<typeof line>; message: ReturnType<typeof writing> }>;
  #link = "";
  #scope: Scope | undefined;
  #manuscript: Manuscript | undefined;
  /** The words as the server has them. */
  #published: Words = { caption: "", message: "", tags: [] };
  #tags: readonly string[] = [];
  #video: ServerRecord = {};
  #isChangingPicture = false;
  #problem = "";
  #draw = () => {};
  #refreshTags = () => {};
  #taken = () => {};
  #finishTags = () => true;

  constructor(screen: Screen<"editVideoDescription">) {
    const { e } = screen;
    this.#screen = screen;
    const short = (name: string) => (name.length < NAME.least ? () => e("videoNameIsIncorrectShort") : undefined);
    this.#form = new Form(
      e,
      () => ({
        caption: line(
          { label: e("videotitle"), placeholder: e("enterVideoName"), most: NAME.most, disabled: this.#isSending },
          { without: /$^/u, wrong: short },
        ),
        message: writing({
          label: e("videodesc"),
          placeholder: e("enterVideoDescription"),
          most: MOST_WORDS,
          disabled: this.#isSending,
        }),
      }),
      { draw: () => this.#typed() },
    );
  }

  get wnd(): WindowDescriptor {
    const { close, e } = this.#screen;
    return {
      class: "normalizedmobile",
      header: e("editVideoDescription"),
      buttons: {
        close: { html: e("ucancel"), class: "cancelEditing", fn: () => this.#cancel(close) },
        save: { html: e("save"), kind: "strong", class: "confirmEditing", fn: () => this.#save() },
      },
    };
  }

  /** Fails as the film's server does. */
  async getdata({ essenseData, scope }: OpeningOf<"editVideoDescription">): Promise<Data> {
    const { link = "", taken = () => {} } = essenseData;
    const { id, host } = parselink(link);
    if (!id) throw notShown();
    const { peertubeHandler } = this.#screen.sdk;
    const [video, message] = await Promise.all([
      peertubeHandler.getDirectVideoInfo(id, { host }),
      peertubeHandler.getDirectVideoDescription(id, { host }),
    ]);
    this.#link = link;
    this.#taken = taken;
    this.#scope = scope;
    this.#video = video;
    this.#published = { caption: text(video["name"]), message, tags: texts(video["tags"]) };
    this.#problem = "";
    this.#isChangingPicture = false;
    const manuscript = new Manuscript(
      this.#screen.app,
      { kind: FILMS, changes: id },
      { read: () => ({ ...this.#words }), show: (draft) => this.#show(draft), draw: () => this.#draw() },
      scope,
    );
    this.#manuscript = undefined;
    this.#take(this.#published);
    this.#manuscript = manuscript;
    await manuscript.open();
    return this.#data;
  }

  async init({ draw, el }: Started<"editVideoDescription", Data>): Promise<void> {
    this.#draw = () => draw(this.#data);
    const place = el.querySelector<HTMLElement>("[data-tags]");
    if (!place) return;
    const { handle } = await this.#screen.embed("taginput", place, {
      tags: () => this.#tags,
      addTag: (tag) => this.#add(tag),
      addTags: (more) => more.every((tag) => this.#add(tag)),
      removeTag: (tag) => this.#setTags(this.#tags.filter((one) => one !== tag)),
      removeTags: (gone) => this.#setTags(this.#tags.filter((one) => !gone.includes(one))),
    });
    this.#refreshTags = () => handle.refresh();
    this.#finishTags = () => handle.finish();
  }

  // ---------- What stands there ----------

  get #words(): Words {
    const { caption, message } = this.#form.values;
    return { caption, message, tags: this.#tags };
  }

  get #isChanged(): boolean {
    return JSON.stringify(this.#words) !== JSON.stringify(this.#published);
  }

  get #isSending(): boolean {
    return this.#manuscript?.isSending === true;
  }

  #take({ caption, message, tags }: Words): void {
    this.#tags = tags;
    this.#form.set({ caption, message });
    this.#refreshTags();
  }

  /** Shows the draft. If another tab has finished with it, what stands here stays until its writer is through. */
  #show(draft: RecordOf | undefined): void {
    if (!draft) return;
    this.#take({ caption: text(draft["caption"]), message: text(draft["message"]), tags: texts(draft["tags"]) });
  }

  #typed(): void {
    this.#problem = "";
    this.#keep();
    this.#draw();
  }

  #keep(): void {
    if (this.#isChanged) this.#manuscript?.changed();
    else this.#manuscript?.forget();
  }

  #add(tag: string): boolean {
    const { e, sdk, widgets } = this.#screen;
    const tags = [...new Set([...this.#tags, tag])];
    const isTaken = tags.length <= MOST_TAGS && sdk.categories.countcompleted(tags) <= MOST_TOPICS;
    if (isTaken) this.#setTags(tags);
    else widgets.sitemessage(e("e13162"));
    return isTaken;
  }

  #setTags(tags: readonly string[]): void {
    this.#tags = tags;
    this.#typed();
  }

  // ---------- Its way to the server ----------

  async #save(): Promise<void> {
    const manuscript = this.#manuscript;
    const words = this.#form.check();
    if (!manuscript || !words || manuscript.isSending || !this.#finishTags()) return;
    const { e, sdk } = this.#screen;
    const { caption: name, message: description } = words;
    this.#problem = "";
    try {
      const change = { ...(name && { name }), ...(description && { description }), tags: this.#tags };
      await manuscript.send(() => sdk.peertubeHandler.update(this.#link, change));
    } catch (error) {
      this.#problem = [e("errorChangingDescription"), failureText(error, e, "")].filter(Boolean).join(": ");
      return this.#draw();
    }
    await sdk.videos.clearstorage(this.#link);
    this.#taken();
    this.#screen.answer(true);
  }

  /**
   * Closes the window. If the person gives their changes up, they find the film's own words the next time. What is just
   * being sent is kept: the server may refuse it.
   */
  async #cancel(close: () => void): Promise<void> {
    const { e, widgets } = this.#screen;
    const question = { btn1text: e("dyes"), btn2text: e("dno"), btn1kind: "danger" } as const;
    if (!this.#isSending) {
      if (this.#isChanged && !(await widgets.ask(e("changesDiscard"), question))) return;
      this.#manuscript?.forget();
    }
    close();
  }

  #changePicture(): void {
    const { app, sdk } = this.#screen;
    const { id, host } = parselink(this.#link);
    if (!this.#scope) return;
    changeFilmCover(app, this.#link, this.#scope, (isChanging) => {
      this.#isChangingPicture = isChanging;
      this.#draw();
      if (isChanging) return;
      const look = sdk.peertubeHandler.getDirectVideoInfo(id, { host });
      void look.then((video) => (this.#video = video)).then(this.#draw, () => {});
    });
  }

  get #data(): Data {
    const { duration, previewPath } = this.#video;
    const path = text(previewPath);
    return {
      fields: this.#form.draw(),
      picture: path && urlextended(parselink(this.#link).host + path).current,
      duration: Number(duration) || 0,
      isChangingPicture: this.#isChangingPicture,
      isUnkept: this.#manuscript?.kept === "no",
      problem: this.#problem,
      changePicture: () => this.#changePicture(),
    };
  }
}

function index(view: TemplateData<Data, "editVideoDescription">): Template {
  const { changePicture, duration, e, fields, isChangingPicture, isUnkept, picture, problem } = view;
  return html`
    <div class="stack" style="--gap: var(--space-4)">
      <div class="upload-file">
        <span class="video ink">
          ${picture ? html`<img src="${picture}" alt="" />` : icon("video-camera")}
          ${duration ? html`<span class="video-time">${lengthOf(duration)}</span>` : nothing}
        </span>
        <span>
          <button class="button button-small" aria-busy="${isChangingPicture}" @click=${changePicture}>
            ${icon("image")}${e("editWallpaper")}
          </button>
        </span>
      </div>
      ${fields}
      <div data-tags></div>
      ${isUnkept ? html`<p class="notice">${icon("warning-circle")}<span>${e("draftNotSaved")}</span></p>` : nothing}
      ${problem ? html`<p class="field-error" role="alert">${icon("warning-circle")}${problem}</p>` : nothing}
    </div>
  `;
}
