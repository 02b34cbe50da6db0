/**
 * A post that somebody writes or changes. What they have written is kept on the device with every letter, and goes only once the post is
 * on its way to the chain.
 */
import { quickMark } from "../../base/fingerprints";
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
import { text, texts } from "../../payloads/reading";
import type { pShare } from "../../payloads/shown-post";
import { EarlierSending } from "../../platform/posts/earlier-sending";
import { Keeping } from "../../platform/posts/keeping";
import { pictureEditing } from "../../platform/posts/picture-editing";
import { changeOf } from "../../platform/posts/kept-drafts";
import { orderOf, PostDrafts } from "../../platform/posts/post-drafts";
import { mayReplace } from "../../platform/posts/replacing";
import { Form } from "../../ui/forms/form";
import { writing } from "../../ui/forms/writing";
import { pollBlock } from "../../cards/post-body";
import { nothing } from "../../ui/html";
import { focused } from "../../ui/layers";
import { findAndReplaceLinkClearReverse } from "../../ui/linked-text";
import { PictureField } from "../../ui/picture-field";
import { valueOf } from "../../ui/picture-steps";
import { Arranging } from "./arranging";
import { filmAt } from "./film-at";
import { finishedPart, hashtagsIn, linksIn, withoutHashtag, withoutLinks } from "./found-in-text";
import type { ComposerOptions } from "./options";
import { askForPoll, fieldsOf } from "./poll-question";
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
  /** Addresses in the words, as they were written, that the writer doesn't want for the post's link. */
  #unwanted: readonly string[] = [];
  /** What somebody has written of a poll that isn't created yet. */
  #pollFields: readonly string[] = [];
  /** What is being changed, as it was published. */
  #published: string | undefined;
  /** The same as it was when the change began, which may have been long ago. */
  #began: string | undefined;
  /** Marks what another site or screen has brought for the post. */
  readonly #given: string | undefined;
  readonly #repost: string;
  #el: HTMLElement | undefined;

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
    this.#repost = repost;
    this.#given = markOf(options);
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
      draw,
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

  /**
   * The draft of a repost is that of the post with which the composer was opened. A change has one of its own, and so has what comes from
   * elsewhere: it would take the place of what somebody was writing.
   */
  get #draftName(): string {
    const { repost, share } = this.options;
    return share ? changeOf(share.aliasid) : (this.#given ?? repost ?? this.post.repost.v);
  }

  /** Takes what was written before, and what the opener brings. */
  async start(): Promise<void> {
    const { localization } = this.screen;
    this.#keeping.begin();
    if (this.#given) this.#scope.own(() => this.#offerWayBack());
    const draft = await this.#drafts.load(this.#draftName);
    if (this.options.share) {
      this.#published = this.#began = this.#state;
      if (draft) this.#goOn(draft);
    } else {
      // Before anybody writes on in it
      if (draft) await this.#take(draft);
      else if (!this.#given && !this.#repost) await this.#takePreferredTags();
      // Somebody may have taken it out of the draft
      if (this.#repost) this.post.repost.set(this.#repost);
      this.post.language.set(localization.key);
    }
    if (!draft || !this.#given) this.#takeGiven();
    const time = Number(this.post.settings.t);
    if (time > 1 && time * 1000 < Date.now()) this.post.settings.t = "0";
    this.#show();
    const files = await this.#drafts.files(this.#draftName);
    if (files.length > 0) this.pictures.add(files);
    void this.#loadStanding();
    void this.#loadRepost();
    void this.#loadPreview();
    if (!this.#given && !this.options.share && !this.repost) this.videos.begin();
  }

  /** To words that only the link or the screen which has brought them would lead to. */
  #offerWayBack(): void {
    const { e, nav, user, widgets } = this.screen;
    if (!user.isItMe(this.#drafts.author) || !this.#drafts.hasWordsAt(this.#draftName)) return;
    const open = () =>
      nav.api.load({ id: "share", inWnd: true, history: true, essenseData: this.options }).catch(() => {});
    widgets.sitemessage(e("draftSaved"), { action: { text: e("draftGoOn"), do: open } });
  }

  async #takePreferredTags(): Promise<void> {
    const { app, localization, sdk } = this.screen;
    const { preferredtags = [] } = app.meta;
    if (preferredtags.length === 0) return;
    await sdk.categories.load().catch(() => {});
    this.post.tags.set(sdk.categories.tagsOf(preferredtags, localization.key));
  }

  /** Nobody has to wait for it before they can write. */
  async #loadStanding(): Promise<void> {
    const { sdk, user } = this.screen;
    const state = user.getstate() === 1 ? await sdk.ustate.me().catch(() => undefined) : undefined;
    this.hasSettings = state !== undefined && (state.reputation > 50 || !state.trial);
    if (!this.#scope.closed) this.#draw();
  }

  /** With a change that was begun earlier. What it changes may be another one by now: its writer is told, and asked before it replaces that. */
  #goOn(change: RecordOf): void {
    const { e, widgets } = this.screen;
    this.#import(change);
    this.#keeping.kept ??= "yes";
    if (this.#began !== this.#published) widgets.sitemessage(e("changeGoesOn"));
  }

  #take(draft: RecordOf): Promise<void> {
    this.#import(draft);
    return this.#earlier.look();
  }

  #import(draft: RecordOf): void {
    this.post.import(draft);
    this.#order = text(draft["order"]) || this.#order;
    this.#began = text(draft["published"]) || this.#published;
    this.#unwanted = texts(draft["unwanted"]);
    this.#pollFields = texts(draft["pollFields"]);
  }

  get #written(): RecordOf {
    const published = this.#began;
    const [unwanted, pollFields] = [this.#unwanted, this.#pollFields];
    return {
      ...this.post.export(true),
      order: this.#order,
      ...(published !== undefined && { published }),
      ...(unwanted.length > 0 && { unwanted }),
      ...(pollFields.length > 0 && { pollFields }),
    };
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
          this.#keeping.keepFiles();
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
    if (this.options.share && !draft) return;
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
    this.#unwanted = this.#pollFields = [];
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
    const link = post.url.v ? undefined : linksIn(words).find((found) => !this.#unwanted.includes(found.text));
    if (link) this.setLink(link.href);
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
    void filmAt(link, this.screen.app.meta.fileGateway).then((film) => {
      if (film && this.post.url.v === link && !this.#scope.closed) this.setLink(film);
    });
  }

  async #loadPreview(): Promise<void> {
    const { v: link } = this.post.url;
    const { remote, videos } = this.screen.sdk;
    if (!link || remote.storage.has(link)) return;
    await (parseUrl(link).type ? videos.info([link], true) : remote.getnew(link)).catch(() => undefined);
    if (!this.#scope.closed) this.#draw();
  }

  /** The link goes from the words, too. Where it has to stay there, it isn't taken again. */
  removeLink(): void {
    const { settings, url } = this.post;
    const link = url.v;
    const isIt = ({ href }: { readonly href: string }) => href === link || this.#stored(href) === this.#stored(link);
    const { message } = this.#form.values;
    const left = withoutLinks(message, isIt);
    const words = left === message ? message : left.trim();
    this.#unwanted = [...this.#unwanted, ...linksIn(words).flatMap((found) => (isIt(found) ? found.text : []))];
    // The order in which videos come was nobody's choice
    if (this.post.itisvideo() || this.post.itisaudio()) settings.a = this.post.default.a;
    url.set("");
    this.#form.set({ message: words });
    this.keep();
    void this.videos.removed(link);
  }

  /** Of the page that the post links to. */
  get hasLinkPicture(): boolean {
    const preview = this.screen.sdk.remote.storage.get(this.post.url.v);
    return Boolean(preview?.image) && this.post.settings.image !== "r";
  }

  removeLinkPicture(): void {
    this.post.settings.image = "r";
    this.keep();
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

  /** A pressed one, as large as it is, with the others beside it. */
  readonly showPicture = ({ target }: Event): void => {
    if (!(target instanceof HTMLImageElement)) return;
    const place = [...(this.#el?.querySelectorAll(".thumb") ?? [])].findIndex((thumb) => thumb.contains(target));
    const [picture] = this.pictures.pictures.slice(place, place + 1).flatMap(({ step }) => valueOf(step));
    if (!picture) return;
    const essenseData = {
      images: this.pictures.values.map((src) => ({ src })),
      idName: "src",
      initialValue: picture,
    } as const;
    void this.screen.nav.api.load({ id: "imagegallery", inWnd: true, history: true, essenseData }).catch(() => {});
  };

  /** Where the post has had the repost's draft, it goes on in the plain one. */
  async removeRepost(): Promise<void> {
    const { e, nav, widgets } = this.screen;
    const before = this.#draftName;
    const isMoving = !this.options.repost && !this.options.share && !this.#given;
    if (isMoving) {
      const isFree = !this.#drafts.hasWordsAt("");
      if (!(await this.#drafts.setAside())) return void widgets.sitemessage(e("draftNotSaved"));
      if (!isFree) widgets.sitemessage(e("draftWaits"));
    }
    this.post.repost.set("");
    nav.api.history.removeParameters("repost", { replaceState: true });
    this.keep();
    if (isMoving) this.#drafts.drop(before, this);
  }

  /** With the poll that is there, or with what somebody has begun to write. */
  askForPoll(): void {
    const there = fieldsOf(this.post.poll.v);
    askForPoll(this.screen, {
      fields: this.#pollFields.length > 0 ? this.#pollFields : there,
      typed: (fields) => {
        const isNews = fields.some((words, place) => words !== (there[place] ?? ""));
        if (!isNews && this.#pollFields.length === 0) return;
        this.#pollFields = isNews ? fields : [];
        this.keep();
      },
      created: (poll) => {
        this.#pollFields = [];
        this.post.poll.set(poll);
        this.keep();
      },
    });
  }

  removePoll(): void {
    this.post.poll.set({});
    this.keep();
  }

  /** Tags stand in an input of their own; reposts have none. */
  drawn(el: HTMLElement | undefined): void {
    this.#el = el;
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
      addTags: (more: readonly string[]) => more.every((tag) => change([...this.post.tags.v, tag])),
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
    // Only what is published has something to be compared with, and pictures are long
    if (this.#published === undefined || this.#state !== this.#published) return this.#keeping.write();
    this.#began = this.#published;
    this.#keeping.end();
    this.#drafts.drop(this.#draftName, this);
  }

  get #state(): string {
    return stateOf(this.post);
  }

  /** The post stays as it was published. */
  async cancel(): Promise<void> {
    const { e, widgets } = this.screen;
    const question = { btn1text: e("dyes"), btn2text: e("dno"), btn1kind: "danger" } as const;
    if (this.#state !== this.#published && !(await widgets.ask(e("changesDiscard"), question))) return;
    this.#drafts.drop(this.#draftName, this);
    this.screen.close();
  }

  async clear(): Promise<void> {
    const { widgets, e } = this.screen;
    if (!(await widgets.ask(e("e14002"), { btn1text: e("dyes"), btn2text: e("dno") }))) return;
    this.#startAnew();
    // After a repost the plain draft may stand there
    void this.#follow();
  }

  /** Where somebody has gone on writing after the order was given, their words stay. */
  #startAnew(order?: string): void {
    const name = this.#draftName;
    this.#begin();
    this.#keeping.end();
    this.problem = "";
    const draft = this.#drafts.get(name);
    if (draft && (order === undefined || orderOf(draft) === order)) this.#drafts.drop(name, this);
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
    // The last word may be a tag or a link, and so may what stands in the field for tags
    this.#lookInto(this.#form.values.message);
    if (this.#tags?.handle.finish() === false) return;
    // There may be room by now, and the page may end while it is sent
    if (this.kept === "no") this.keep();
    const hadFocus = this.#el?.contains(document.activeElement);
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
      if (!sent.validation() && hash === undefined && !(await this.#mayReplace())) return;
      this.problem =
        (!sent.validation() && (await this.videos.describe(sent))) ||
        (await sendPost(screen, sent, { order, author: this.#drafts.author, hash }));
      // The room of a live stream
      post.settings.c = sent.settings.c;
      if (this.problem) {
        // Another window may have taken it for sent. Who has signed out leaves nothing here
        if (!this.isEmpty && !this.#drafts.get(this.#draftName) && !this.#scope.closed) this.keep();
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
      if (hadFocus) rifticker.add(() => rifticker.add(() => this.#takeFocusBack()));
      // What others have written meanwhile
      if (!this.problem) void this.#follow();
    }
  }

  /** What rests while the post goes out has lost it, and keys would go on behind the window. */
  #takeFocusBack(): void {
    if (this.#scope.closed || focused()) return;
    const field = this.control ?? this.#el?.querySelector<HTMLElement>(".write-closed");
    field?.focus({ preventScroll: true });
  }

  async #mayReplace(): Promise<boolean> {
    const { aliasid } = this.post;
    if (!this.options.share) return true;
    const find = async () => {
      const [present] = await this.screen.sdk.node.shares.getbyid(aliasid, true);
      return present && stateOf(await present.alias());
    };
    return mayReplace(this.screen.app, { began: this.#began, known: this.#published, find });
  }

  /** The part that is wrong gets the person's attention. */
  #attend(post: Share): void {
    const wrong = post.validation();
    if (wrong === "message") this.control?.focus();
    if (wrong === "videocaption") this.#form.control("caption")?.focus();
    if (wrong === "tags") this.#tags?.handle.focus();
    if (wrong === "ntime1") this.#openTime();
  }

  #openTime(): void {
    const field = this.#el?.querySelector<HTMLInputElement>("[type='datetime-local']");
    field?.focus();
    try {
      field?.showPicker();
    } catch {
      // Browsers open it only right after a press
    }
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

function stateOf(post: Share): string {
  return JSON.stringify(post.export(true));
}

/** The same link, opened again, finds what was written to it. */
function markOf({
  description,
  dontsave,
  images,
  share,
  url,
  videoLink,
}: Partial<ComposerOptions>): string | undefined {
  const given = [videoLink, url, description, ...(images ?? [])];
  return !share && (dontsave || given.some(Boolean)) ? `given ${quickMark(JSON.stringify(given))}` : undefined;
}
