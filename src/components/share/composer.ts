/**
 * A post that somebody writes or changes. What they have written is kept on the device with every letter, and goes only once the post is
 * on its way to the chain.
 */
import { makeid } from "../../base/ids";
import { parseUrl } from "../../base/video-link";
import type { Scope } from "../../base/scope";
import { PostHost } from "../../cards/post-host";
import type { Opened } from "../../frame/load-record";
import type { OpeningOf, Screen } from "../../frame/screen";
import { rifticker } from "../../page/ticker";
import type { RecordOf } from "../../payloads/payload";
import type { PostPart } from "../../payloads/arrangement";
import { Share } from "../../payloads/share";
import { text } from "../../payloads/reading";
import type { pShare } from "../../payloads/shown-post";
import { EarlierSending } from "../../platform/posts/earlier-sending";
import { Keeping } from "../../platform/posts/keeping";
import { pictureEditing } from "../../platform/posts/picture-editing";
import { changeOf, goesOn } from "../../platform/posts/kept-drafts";
import { orderOf, PostDrafts } from "../../platform/posts/post-drafts";
import { Form } from "../../ui/forms/form";
import { writing } from "../../ui/forms/writing";
import { pollBlock } from "../../cards/post-body";
import { nothing } from "../../ui/html";
import { findAndReplaceLinkClearReverse } from "../../ui/linked-text";
import { PictureField } from "../../ui/picture-field";
import { Arranging } from "./arranging";
import { finishedPart, hashtagsIn, linkIn, withoutHashtag } from "./found-in-text";
import type { ComposerOptions } from "./options";
import { sendPost } from "./sending";
import { earliestTime } from "./time";
import { VideoWindows } from "./video-windows";

/** With what a post begins where nobody has written anything. */
const VIDEO_ORDER = ["i", "u", "cm", "p"] as const;
const BOX = { width: 1080, height: 1080 };

export class Composer {
  readonly screen: Screen<"share">;
  readonly options: Partial<ComposerOptions>;
  readonly host: PostHost;
  readonly #scope: Scope;
  readonly #drafts: PostDrafts;
  readonly #form: Form<{ caption: ReturnType<typeof writing>; message: ReturnType<typeof writing> }>;
  readonly #draw: () => void;
  readonly #stands: OpeningOf<"share">["stands"];
  /** Names what is written here in all windows: sent from two of them it is one post. */
  #order = makeid();
  readonly #earlier: EarlierSending;
  post: Share;
  pictures: PictureField;
  readonly arranging: Arranging;
  readonly videos: VideoWindows;
  #picturesScope: Scope;
  /** Why the post can't go as it stands. */
  problem = "";
  readonly #keeping: Keeping;
  isSending = false;
  /** Somebody has touched it. */
  isOpen: boolean;
  /** Newcomers can't choose who sees a post, nor when. */
  hasSettings = false;
  #tags: Opened<"taginput"> | undefined;
  #tagsEl: Element | undefined;
  /** The words when somebody looked for tags and links in them last. */
  #read = "";
  /** What is being changed, as it was published. */
  #published: string | undefined;

  constructor(
    screen: Screen<"share">,
    options: Partial<ComposerOptions>,
    {
      repost,
      draw,
      scope,
      stands,
    }: Pick<OpeningOf<"share">, "scope" | "stands"> & { readonly repost: string; readonly draw: () => void },
  ) {
    const { e, localization } = screen;
    this.screen = screen;
    this.options = options;
    this.#scope = scope;
    this.#draw = draw;
    this.#stands = stands;
    this.#drafts = new PostDrafts(screen.settings, screen.user.address.value);
    this.#keeping = new Keeping(
      screen,
      {
        drafts: this.#drafts,
        name: () => this.#draftName,
        by: this,
        written: () => this.#written,
        put: () => this.#drafts.put(this.#written, this.#draftName, this),
        files: () => this.pictures.files,
        isSending: () => this.isSending,
        again: () => this.keep(),
        follow: () => void this.#follow(),
        changed: draw,
      },
      scope,
    );
    this.#earlier = new EarlierSending(
      screen.sdk,
      {
        order: () => orderOf(this.#written),
        isSending: () => this.isSending,
        gone: (order) => this.#startAnew(order),
        changed: draw,
      },
      scope,
    );
    this.host = new PostHost(screen);
    this.isOpen = options.minimized !== true;
    this.post = options.share ?? new Share(localization.key);
    if (!options.share) this.post.repost.set(repost);
    this.#form = new Form(
      e,
      () => ({
        caption: writing({ label: e("scaption"), placeholder: e("scaption"), isBare: true, disabled: this.isSending }),
        message: writing({
          label: e("whatsnew"),
          placeholder: e(this.post.repost.v ? "whatsnewrepost" : "whatsnew"),
          isBare: true,
          disabled: this.isSending,
        }),
      }),
      { draw: () => this.#typed() },
    );
    this.#picturesScope = scope.child();
    this.pictures = this.#pictureField([]);
    this.arranging = new Arranging(
      {
        order: () => this.post.settings.a,
        has: (part) => this.#has[part](),
        change: (order) => {
          this.post.settings.a = order;
          this.keep();
          options.changeArrange?.();
        },
        draw,
      },
      scope,
    );
    this.videos = new VideoWindows(screen, scope, {
      link: () => this.post.url.v,
      take: (link) => {
        this.#takeVideo(link);
        this.isOpen = true;
        this.#show();
        this.keep();
        void this.#loadPreview();
      },
    });
  }

  get kept(): Keeping["kept"] {
    return this.#keeping.kept;
  }

  /** It may just be going out. */
  get isHeld(): boolean {
    return this.#earlier.isHeld;
  }

  get isPage(): boolean {
    return this.#stands === "page";
  }

  /** What comes from elsewhere is nobody's draft. */
  get #isDraft(): boolean {
    return !this.options.dontsave;
  }

  /** The draft of a repost is that of the post with which the composer was opened; a change has one of its own. */
  get #draftName(): string {
    const { repost, share } = this.options;
    return share ? changeOf(share.aliasid) : (repost ?? this.post.repost.v);
  }

  /** Takes what was written before, and what the opener brings. */
  async start(): Promise<void> {
    const { sdk, localization, user } = this.screen;
    if (this.#isDraft) this.#keeping.begin();
    const draft = this.#isDraft ? await this.#drafts.load(this.#draftName) : undefined;
    if (this.options.share) {
      this.#published = this.#state;
      // It may have been changed elsewhere since
      if (goesOn(draft, this.#published)) {
        this.post.import(draft);
        this.#keeping.kept ??= "yes";
      }
    } else if (draft) {
      // Before anybody writes on in it
      await this.#take(draft);
    } else if (this.#isDraft && !this.post.repost.v) {
      await sdk.categories.load().catch(() => {});
      const { preferredtags = [] } = this.screen.app.meta;
      this.post.tags.set(sdk.categories.tagsOf(preferredtags, localization.key));
    }
    if (!this.options.share) this.post.language.set(localization.key);
    this.#takeGiven();
    const time = Number(this.post.settings.t);
    if (time > 1 && time * 1000 < Date.now()) this.post.settings.t = "0";
    this.#show();
    const files = this.#isDraft ? await this.#drafts.files(this.#draftName) : [];
    if (files.length > 0) this.pictures.add(files);
    const state = user.getstate() === 1 ? await sdk.ustate.me().catch(() => undefined) : undefined;
    this.hasSettings = state !== undefined && (state.reputation > 50 || !state.trial);
    this.#draw();
    void this.#loadRepost();
    void this.#loadPreview();
    if (this.#isDraft && !this.options.share && !this.repost) this.videos.begin();
  }

  #take(draft: RecordOf): Promise<void> {
    this.post.import(draft);
    this.#order = text(draft["order"]) || this.#order;
    return this.#earlier.look();
  }

  get #written(): RecordOf {
    const published = this.#published;
    return { ...this.post.export(true), order: this.#order, ...(published !== undefined && { published }) };
  }

  #takeGiven(): void {
    const { videoLink, name, url, description, tags = [], images } = this.options;
    const { post } = this;
    if (videoLink) {
      post.caption.set("");
      this.#takeVideo(videoLink, name);
    }
    if (url) post.url.set(url);
    if (description) post.message.set(this.#stored(description));
    for (const tag of tags) post.tags.set([...post.tags.v, tag]);
    if (images) post.images.set([...images]);
  }

  #takeVideo(link: string, name = ""): void {
    const { post } = this;
    post.url.set(link);
    post.settings.a = VIDEO_ORDER;
    post.images.set([]);
    post.repost.set("");
    if (!post.caption.v) post.caption.set(this.#stored(name));
  }

  /** Fields and pictures show what the post holds. */
  #show(): void {
    this.#showWords();
    this.#picturesScope.close();
    this.#picturesScope = this.#scope.child();
    this.pictures = this.#pictureField(this.post.images.v);
  }

  #showWords(): void {
    const { caption, message } = this.post;
    const words = typeof message.v === "string" ? message.v : "";
    this.#read = words;
    this.#form.set({ caption: caption.v, message: words });
    this.#tags?.handle.refresh();
  }

  #pictureField(values: readonly string[]): PictureField {
    const { e, sdk, app } = this.screen;
    return new PictureField(
      {
        label: e("saddimages"),
        isQuiet: true,
        box: BOX,
        upload: sdk.imageUploader.upload,
        ...pictureEditing(app),
      },
      {
        e,
        draw: () => {
          if (this.#isDraft) this.#keeping.keepFiles();
          this.#draw();
        },
        changed: () => this.keep(),
      },
      this.#picturesScope,
      values,
    );
  }

  /** Another window, or another place on this page, has written. */
  async #follow(): Promise<void> {
    if (this.isSending) return;
    const draft = await this.#drafts.load(this.#draftName);
    if (this.#scope.closed || this.isSending) return;
    // What somebody is changing isn't cleared because another window has finished with it
    if (this.options.share && !goesOn(draft, this.#published)) return;
    const before = this.#state;
    if (!this.#drafts.isKept(this.#draftName)) this.#keeping.told(false);
    if (draft) void this.#take(draft);
    else this.#begin();
    if (before === this.#state) return;
    this.#showWords();
    this.pictures.follow(this.post.images.v);
    this.#draw();
  }

  #begin(): void {
    const { repost } = this.options;
    this.#order = makeid();
    this.post = new Share(this.screen.localization.key);
    if (repost) this.post.repost.set(repost);
  }

  // ---------- Words ----------

  #stored(words: string): string {
    return findAndReplaceLinkClearReverse(words, this.screen.nav.ownLinks);
  }

  #typed(): void {
    const { message, caption } = this.#form.values;
    const { post } = this;
    const isNews = message !== post.message.v || caption !== post.caption.v;
    if (!isNews) return this.#draw();
    post.message.set(message);
    post.caption.set(caption);
    this.problem = "";
    const control = this.control;
    const caret = control instanceof HTMLTextAreaElement ? control.selectionStart : message.length;
    const finished = finishedPart(message, caret);
    if (finished !== this.#read) {
      this.#read = finished;
      this.#lookInto(finished);
    }
    this.keep();
  }

  #lookInto(words: string): void {
    const { post } = this;
    const before = post.tags.v;
    // One too many is just a word
    for (const tag of hashtagsIn(words)) if (!post.tags.v.includes(tag)) post.tags.set([...post.tags.v, tag]);
    if (post.tags.v !== before) this.#tags?.handle.refresh();
    const link = post.url.v ? undefined : linkIn(words);
    if (link) this.setLink(link);
  }

  /** Where people write. */
  get control(): HTMLElement | undefined {
    return this.#form.control("message");
  }

  get hasCaption(): boolean {
    return this.post.caption.v !== "" || this.post.itisvideo() || this.post.itisaudio();
  }

  drawField(key: "caption" | "message") {
    return this.#form.draw(key);
  }

  get isEmpty(): boolean {
    const { message, caption, repost, url, tags } = this.post;
    return !(message.v || caption.v || repost.v || url.v || tags.v.length > 0 || this.#has.i() || this.#has.p());
  }

  // ---------- Parts ----------

  /** Which parts there are. Where people write is always there. */
  readonly #has: Readonly<Record<PostPart, () => boolean>> = {
    cm: () => true,
    r: () => this.repost !== "",
    i: () => this.pictures.pictures.length > 0,
    u: () => this.post.url.v !== "",
    p: () => pollBlock(this.post.poll.v) !== nothing,
  };

  setLink(link: string): void {
    this.post.url.set(link);
    this.keep();
    void this.#loadPreview();
  }

  async #loadPreview(): Promise<void> {
    const { v: link } = this.post.url;
    const { remote, videos } = this.screen.sdk;
    if (!link || remote.storage.has(link)) return;
    await (parseUrl(link).type ? videos.info([link], true) : remote.getnew(link)).catch(() => undefined);
    if (!this.#scope.closed) this.#draw();
  }

  /** The link goes from the words, too, or it would come back. */
  removeLink(): void {
    const { url } = this.post;
    const words = this.#form.values.message.replaceAll(url.v, "").replaceAll(this.#stored(url.v), "").trim();
    // The order in which videos come was nobody's choice
    if (this.post.itisvideo() || this.post.itisaudio()) this.post.settings.a = this.post.default.a;
    const link = url.v;
    url.set("");
    this.#form.set({ message: words });
    this.keep();
    void this.videos.removed(link);
  }

  get repost(): string {
    return this.post.repost.v;
  }

  async #loadRepost(): Promise<void> {
    if (!this.repost) return;
    const show = () => {
      if (!this.#scope.closed) this.#draw();
    };
    await this.host.load([this.repost]);
    show();
    // A post that was known may still lack its author
    this.host.complete([this.repost], this.#scope, show);
  }

  removeRepost(): void {
    this.post.repost.set("");
    this.screen.nav.api.history.removeParameters("repost", { replaceState: true });
    this.keep();
  }

  /** A question with up to five answers. */
  askForPoll(): void {
    const { widgets, e } = this.screen;
    widgets.dialog({
      poll: true,
      wrap: true,
      header: e("pollCreate"),
      btn1text: e("create"),
      class: "one",
      success: ({ el }) => {
        const fields = [...(el?.querySelectorAll<HTMLInputElement>(".poll input") ?? [])];
        const [title = "", ...answers] = fields.map(({ value }) => value.trim());
        const list = answers.filter(Boolean);
        if (!title && list.length === 0) {
          widgets.sitemessage(e("pollEmpty"));
          fields[0]?.focus();
          return false;
        }
        this.post.poll.set({ title, list });
        this.keep();
        return true;
      },
    });
  }

  removePoll(): void {
    this.post.poll.set({});
    this.keep();
  }

  /** Tags stand in an input of their own; reposts have none. */
  drawn(el: HTMLElement | undefined): void {
    this.arranging.drawn(el);
    const place = el?.querySelector<HTMLElement>("[data-tags]");
    if (!place || place === this.#tagsEl) return;
    this.#tagsEl = place;
    const { e } = this.screen;
    const change = (tags: readonly string[]) => {
      const isTaken = this.post.tags.set([...tags]);
      this.problem = isTaken ? "" : e("e13162");
      this.keep();
      return isTaken;
    };
    const remove = (tags: readonly string[]) => {
      change(this.post.tags.v.filter((tag) => !tags.includes(tag)));
      this.#form.set({ message: tags.reduce(withoutHashtag, this.#form.values.message) });
    };
    const tags = {
      tags: () => this.post.tags.v,
      language: () => this.post.language.v,
      addTag: (tag: string) => change([...this.post.tags.v, tag]),
      addTags: (more: readonly string[]) => change([...this.post.tags.v, ...more]),
      next: () => el?.querySelector(".write-bar"),
      removeTag: (tag: string) => remove([tag]),
      removeTags: remove,
      addonlytagsFk: () => this.screen.sdk.categories.countcompleted(this.post.tags.v, this.post.language.v) >= 2,
    };
    void this.screen.embed("taginput", place, tags).then(
      (opened) => {
        this.#tags = opened;
        // Somebody may have typed some meanwhile
        opened?.handle.refresh();
      },
      // The next drawing tries again
      () => (this.#tagsEl = undefined),
    );
  }

  // ---------- Who sees it, and when ----------

  setVisibility(f: string): void {
    this.post.settings.f = f;
    this.keep();
  }

  /** "1" while no time is chosen. */
  setLater(isLater: boolean): void {
    this.post.settings.t = isLater ? "1" : "0";
    this.keep();
  }

  setTime(date: Date | undefined): void {
    const { e, widgets } = this.screen;
    if (date && date < earliestTime()) widgets.sitemessage(e("pastdate"));
    this.post.settings.t = date && date >= earliestTime() ? String(Math.round(date.getTime() / 1000)) : "1";
    this.keep();
  }

  // ---------- Keeping and sending ----------

  keep(): void {
    // Pictures that fail to upload stay as they are
    this.post.images.set([...this.pictures.values]);
    this.#draw();
    if (!this.#isDraft) return;
    // Only what is published has something to be compared with, and pictures are long
    if (this.#published === undefined || this.#state !== this.#published) return this.#keeping.write();
    this.#keeping.end();
    this.#drafts.drop(this.#draftName, this);
  }

  get #state(): string {
    return JSON.stringify(this.post.export(true));
  }

  /** The post stays as it was published. */
  cancel(): void {
    this.#drafts.drop(this.#draftName, this);
    this.screen.close();
  }

  async clear(): Promise<void> {
    const { widgets, e } = this.screen;
    if (!(await widgets.ask(e("e14002"), { btn1text: e("dyes"), btn2text: e("dno") }))) return;
    this.#startAnew();
  }

  /** Where somebody has gone on writing after the order was given, their words stay. */
  #startAnew(order?: string): void {
    this.#begin();
    this.#keeping.end();
    this.problem = "";
    const draft = this.#isDraft ? this.#drafts.get(this.#draftName) : undefined;
    if (draft && (order === undefined || orderOf(draft) === order)) this.#drafts.drop(this.#draftName, this);
    this.#show();
    this.#draw();
  }

  open(): void {
    if (this.isOpen) return;
    this.isOpen = true;
    this.screen.Logger.info({ actionId: "POST_CREATING_STARTED", actionSubType: "FROM_MAIN_FORM" });
    this.#draw();
    rifticker.add(() => rifticker.add(() => this.control?.focus()));
  }

  /** Nothing changes in the post while it goes out, and nothing that was written is lost when it doesn't. */
  async send(): Promise<void> {
    if (this.isSending || !(await this.videos.mayGo()) || this.isSending) return;
    const { post, options, screen } = this;
    // The last word may be a tag or a link
    this.#lookInto(this.#form.values.message);
    // There may be room by now, and the page may end while it is sent
    if (this.kept === "no") this.keep();
    this.isSending = true;
    this.problem = "";
    this.#draw();
    try {
      post.images.set([...(await this.pictures.settled())]);
      const words = typeof post.message.v === "string" ? this.#stored(post.message.v) : post.message.v;
      const sent = new Share(post.language.v);
      sent.import({ ...post.export(true), message: words, caption: this.#stored(post.caption.v) });
      sent.aliasid = post.aliasid;
      sent.time = post.time;
      const order = orderOf(this.#written);
      // The hash knows neither the poll nor who sees the post
      const hash = this.#state === this.#published ? options.hash : undefined;
      this.problem =
        (!sent.validation() && (await this.videos.describe(sent))) ||
        (await sendPost(screen, sent, { order, author: this.#drafts.author, hash }));
      if (this.problem) {
        // Another window may have taken it for sent. Who has signed out leaves nothing here
        const isGone = this.#isDraft && !this.isEmpty && !this.#drafts.get(this.#draftName);
        if (isGone && !this.#scope.closed) this.keep();
        return this.#attend(sent);
      }
      if (options.share) this.#drafts.drop(this.#draftName, this);
      if (options.notClear) this.#order = makeid();
      else this.#startAnew(order);
      this.isOpen = options.minimized !== true;
      screen.widgets.successCheck();
      options.post?.(sent);
      this.leave();
    } finally {
      this.isSending = false;
      this.#draw();
      // What others have written meanwhile
      if (this.#isDraft && !this.problem) void this.#follow();
    }
  }

  /** The part that is wrong gets the person's attention. */
  #attend(post: Share): void {
    const wrong = post.validation();
    if (wrong === "message") this.control?.focus();
    if (wrong === "videocaption") this.#form.control("caption")?.focus();
    if (wrong === "tags") this.#tags?.handle.focus();
  }

  writeArticle(): void {
    const { nav } = this.screen;
    if (this.#stands === "window") this.screen.close();
    void nav.api.load({ id: "articlev", href: "articlev", inWnd: true, history: true }).catch(() => {});
  }

  /** To where the new post stands. */
  leave(): void {
    const { options, screen } = this;
    const { app, nav, actions, user } = screen;
    if (!options.notClear && this.#stands === "window") screen.close();
    if (options.post || options.share) return;
    if (app.mobileview && !app.map.authorn.missing)
      void nav.api.load({ href: `authorn?address=${user.address.value}`, history: true }).catch(() => {});
    else actions.scroll(0);
  }

  /** As it will look. */
  get shown(): pShare {
    return this.post.alias();
  }
}
