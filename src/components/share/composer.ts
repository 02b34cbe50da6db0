/**
 * The life of a post in the composer: it goes on with what was written before or begins with what is brought, is a
 * manuscript while somebody writes, and is sent or given up. What stands in it is in `content.ts`.
 */
import type { Scope } from "../../base/scope";
import type { OpeningOf, Screen } from "../../frame/screen";
import { rifticker } from "../../page/ticker";
import type { RecordOf } from "../../payloads/payload";
import { text } from "../../payloads/reading";
import { Share } from "../../payloads/share";
import { offerDraft } from "../../platform/posts/brought-drafts";
import { Manuscript } from "../../platform/posts/manuscript";
import { POSTS } from "../../platform/posts/post-drafts";
import { mayReplace } from "../../platform/posts/replacing";
import { focused } from "../../ui/focus";
import { Audience } from "./audience";
import { markOf, takeBrought } from "./brought";
import { PostContent, stateOf } from "./content";
import type { ComposerOptions } from "./options";
import { sendPost } from "./sending";
import { VideoWindows } from "./video-windows";

/** Milliseconds. Screen readers that are told at once of the field and of the end of the button that has led there say nothing. */
const HEARD = 500;

export class Composer {
  readonly screen: Screen<"share">;
  readonly options: Partial<ComposerOptions>;
  readonly content: PostContent;
  readonly audience: Audience;
  readonly videos: VideoWindows;
  readonly #scope: Scope;
  readonly #draw: () => void;
  readonly #stands: OpeningOf<"share">["stands"];
  #manuscript: Manuscript;
  /** Whether the whole form is shown. On the home page it is one line until somebody touches it. */
  isOpen: boolean;
  /** The button that has opened it is still there, unseen. */
  isOpening = false;
  /** The post that is being changed as it was published, as text (`stateOf`). */
  #published: string | undefined;
  /**
   * The same post as it was when the change began. That may have been long ago, and it may have been changed elsewhere
   * since.
   */
  #began: string | undefined;
  /** Somebody has deleted the post that is being changed. */
  #isGone = false;
  /** Names the draft of what another site or screen has brought; nothing for an ordinary post. */
  readonly #brought: string | undefined;
  /** The id of the post that is reposted here; empty for an ordinary post. */
  #repost: string;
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
    const { share, minimized } = options;
    this.screen = screen;
    this.options = options;
    this.#repost = repost;
    this.#brought = options.draft ?? markOf(options);
    this.#scope = scope;
    this.#draw = draw;
    this.#stands = stands;
    this.isOpen = minimized !== true;
    // What is brought and what is changed have drafts of their own. Otherwise they would overwrite the post that
    // somebody was writing
    const place = share ? { changes: share.aliasid } : { name: this.#brought ?? repost };
    this.#manuscript = new Manuscript(
      screen.app,
      { kind: POSTS, ...place },
      {
        read: () => ({
          ...this.content.read(),
          ...(this.#began !== undefined && { published: this.#began }),
        }),
        show: (draft) => this.#follow(draft),
        draw,
        pictures: () => this.content.pictures,
      },
      scope,
    );
    const post = share ?? new Share(screen.localization.key);
    if (!share) post.repost.set(repost);
    this.content = new PostContent(
      screen,
      post,
      {
        isSending: () => this.isSending,
        draw,
        changed: () => this.#keep(),
        keepPictures: () => this.#manuscript.keepPictures(),
        arranged: () => options.changeArrange?.(),
      },
      scope,
    );
    this.audience = new Audience(this.content);
    this.videos = new VideoWindows(screen, scope, {
      link: () => this.content.post.url.v,
      pictures: () => this.content.pictures.pictures.map(({ id }) => id),
      take: (link) => {
        this.content.takeVideo(link);
        this.isOpen = true;
        this.content.show();
        this.content.changed();
        void this.content.link.loadPreview();
      },
      draw,
    });
  }

  get kept(): Manuscript["kept"] {
    return this.#manuscript.kept;
  }

  get isSending(): boolean {
    return this.#manuscript.isSending;
  }

  /** The post is being sent, or an earlier page may have sent it: until that is known nobody changes it. */
  get isBusy(): boolean {
    return this.#manuscript.isBusy;
  }

  get name(): "editpost" | "newRepost" | "newShare" {
    return this.options.share ? "editpost" : this.content.repost ? "newRepost" : "newShare";
  }

  get isPage(): boolean {
    return this.#stands === "page";
  }

  // ---------- Writing ----------

  /** Takes what was written before, and what the opener brings. */
  async start(): Promise<void> {
    const { content, options, screen } = this;
    const { e, localization, widgets } = screen;
    const { share } = options;
    if (this.#brought) this.#scope.own(() => this.#offerWayBack());
    if (share) this.#published = this.#began = content.state;
    const hasDraft = await this.#manuscript.open();
    // The post was changed elsewhere since this change began. Its writer is told now, and asked before that is replaced
    if (this.#began !== this.#published) widgets.sitemessage(e("changeGoesOn"));
    if (!share) {
      if (!hasDraft && !this.#brought && !this.#repost) await this.#takePreferredTags();
      // The draft may be without the repost: its writer may have taken that out
      if (this.#repost) content.post.repost.set(this.#repost);
      content.post.language.set(localization.key);
    }
    if (!hasDraft || !this.#brought) takeBrought(content, options);
    this.audience.forgetPast();
    content.follow();
    const files = await this.#manuscript.files();
    if (files.length > 0) content.pictures.add(files);
    void this.audience.load(this.#scope);
    void content.loadRepost();
    void content.link.loadPreview();
    if (!this.#brought && !share && !content.repost) this.videos.begin();
  }

  /**
   * When the composer closes, offers to go on with its words. Without that only the link or the screen which has
   * brought them would lead back to them.
   */
  #offerWayBack(): void {
    const { app, user } = this.screen;
    if (user.isItMe(this.#manuscript.author) && this.#manuscript.hasWords) offerDraft(app, this.options);
  }

  async #takePreferredTags(): Promise<void> {
    const { app, localization, sdk } = this.screen;
    const { preferredtags = [] } = app.meta;
    if (preferredtags.length === 0) return;
    await sdk.categories.load().catch(() => {});
    this.content.post.tags.set(sdk.categories.tagsOf(preferredtags, localization.key));
  }

  /** Shows the draft as it was written before, in another tab, or in another composer on this page. */
  #follow(draft: RecordOf | undefined): void {
    const { content, options } = this;
    // Another tab has finished its change of this post. What somebody is changing here stays
    if (options.share && !draft) return;
    const before = content.state;
    const { v: link } = content.post.url;
    if (draft) content.take(draft);
    else content.begin(this.#repost);
    this.#began = text(draft?.["published"]) || this.#published;
    if (before !== content.state) content.follow();
    if (link !== content.post.url.v) void content.link.loadPreview();
  }

  get #isChanged(): boolean {
    return this.content.hasBegunPoll || this.content.state !== this.#published;
  }

  #keep(): void {
    this.#draw();
    // A change that leaves the post as it was published needs no draft. New posts aren't compared: with pictures that
    // is slow
    if (this.#published === undefined || this.#isChanged) return this.#manuscript.changed();
    this.#began = this.#published;
    this.#manuscript.forget();
  }

  open(): void {
    if (this.isOpen) return;
    this.isOpen = true;
    this.isOpening = true;
    this.screen.Logger.info({ actionId: "POST_CREATING_STARTED", actionSubType: "FROM_MAIN_FORM" });
    this.#draw();
    rifticker.add(() =>
      rifticker.add(() => {
        this.content.control()?.focus();
        this.#scope.timeout(() => {
          this.isOpening = false;
          this.#draw();
        }, HEARD);
      }),
    );
  }

  drawn(el: HTMLElement | undefined): void {
    this.#el = el;
    this.content.drawn(el);
  }

  removeLink(): void {
    const { v: link } = this.content.post.url;
    this.content.link.remove();
    void this.videos.removed(link);
  }

  /** Whether only the page's address names the repost. Once that is removed, this is the page for any new post. */
  get #isRepostPage(): boolean {
    const { repost, share } = this.options;
    return this.#repost !== "" && !repost && !share && !this.#brought;
  }

  async removeRepost(): Promise<void> {
    const { history } = this.screen.nav.api;
    // The address changes first: if the page is loaded again from now on, it has to show the words that come, not the
    // repost
    history.removeParameters("repost", { replaceState: true });
    if (this.#isRepostPage) {
      const moved = await this.#manuscript.moveTo("");
      if (!moved) return history.addParameters({ repost: this.#repost }, { replaceState: true });
      this.#manuscript = moved;
      this.#repost = "";
    }
    this.content.post.repost.set("");
    this.content.changed();
  }

  /** Gives up the change: the post stays as it was published. */
  async cancel(): Promise<void> {
    const { e, widgets } = this.screen;
    const question = { btn1text: e("dyes"), btn2text: e("dno"), btn1kind: "danger" } as const;
    if (this.#isChanged && !(await widgets.ask(e("changesDiscard"), question))) return;
    this.#manuscript.forget();
    this.screen.close();
  }

  async clear(): Promise<void> {
    const { widgets, e } = this.screen;
    if (!(await widgets.ask(e("e14002"), { btn1text: e("dyes"), btn2text: e("dno") }))) return;
    const { v: link } = this.content.post.url;
    this.#manuscript.forget();
    this.#startAnew();
    void this.#manuscript.open();
    void this.videos.removed(link);
  }

  #startAnew(): void {
    if (this.#isRepostPage) this.#manuscript = this.#manuscript.switchTo("");
    this.#repost = this.options.repost ?? "";
    this.content.begin(this.#repost);
    this.content.problem = "";
    this.content.show();
  }

  // ---------- Sending ----------

  /** Sends the post. Nobody can change it meanwhile, and nothing that was written is lost if that fails. */
  async send(): Promise<void> {
    if (this.isSending || !(await this.videos.mayGo()) || this.isSending) return;
    const { content, options, screen } = this;
    if (!content.finish()) return;
    // What was brought and not touched has no draft yet, and the page may end while it is being sent
    if (this.#brought && !this.kept) content.changed();
    const hadFocus = this.#el?.contains(document.activeElement);
    content.problem = "";
    try {
      const sent = await this.#publish();
      if (!sent) return;
      if (!options.notClear) this.#startAnew();
      this.isOpen = options.minimized !== true;
      // The field folds up, and whoever wrote a long post would find themselves far below it. Who has gone on reading
      // meanwhile stays there
      const isSeen = (this.#el?.getBoundingClientRect().bottom ?? 0) > 0;
      if (!this.isOpen && isSeen)
        rifticker.add(() => rifticker.add(() => this.#el?.scrollIntoView({ block: "nearest" })));
      screen.widgets.successCheck();
      options.post?.(sent);
      this.leave();
    } finally {
      this.#draw();
      if (hadFocus) rifticker.add(() => rifticker.add(() => this.#takeFocusBack()));
      // Shows what other tabs have written meanwhile
      if (!content.problem) void this.#manuscript.open();
    }
  }

  /** Answers the post once it is on its way. */
  async #publish(): Promise<Share | undefined> {
    const { content, options, screen, videos } = this;
    const { author } = this.#manuscript;
    let sent: Share | undefined;
    this.#isGone = false;
    const isOut = await this.#manuscript.send(async (order) => {
      const { post } = content;
      sent = content.sent;
      // The hash leaves out the poll and who sees the post. So it only tells that nothing has changed if `state` is the
      // same, too
      const hash = content.state === this.#published ? options.hash : undefined;
      if (!sent.validation() && hash === undefined && !(await this.#mayReplace())) return false;
      content.problem =
        (!sent.validation() && (await videos.describe(sent))) ||
        (await sendPost(screen, sent, { order, author, hash }));
      // A live stream has got its chat room by now: the next try has to use the same
      post.settings.c = sent.settings.c;
      if (content.problem) this.#attend(sent);
      return !content.problem;
    });
    if (this.#isGone) await this.#beginAnother();
    if (isOut && sent && options.share) videos.describeAnew(sent);
    return isOut ? sent : undefined;
  }

  async #mayReplace(): Promise<boolean> {
    const { app, sdk } = this.screen;
    const { share } = this.options;
    if (!share) return true;
    const find = async () => {
      const [present] = await sdk.node.shares.getbyid(share.aliasid, true);
      this.#isGone = present?.deleted === true;
      // A deleted post leaves nothing to replace, so there is no need to ask
      return this.#isGone ? this.#began : present && stateOf(await present.alias());
    };
    return (await mayReplace(app, { began: this.#began, known: this.#published, find })) && !this.#isGone;
  }

  /** The post that was being changed has been deleted elsewhere: its words go on as a new post. */
  async #beginAnother(): Promise<void> {
    const { content, screen } = this;
    const { e, nav, widgets } = screen;
    content.post.aliasid = "";
    const moved = await this.#manuscript.moveTo("");
    if (!moved) return;
    this.#manuscript = moved;
    this.#began = undefined;
    widgets.sitemessage(e("changeOfDeleted"));
    screen.close();
    void nav.api.load({ id: "share", inWnd: true, history: true }).catch(() => {});
  }

  /** Moves the focus to the part that is wrong. */
  #attend(post: Share): void {
    const { content } = this;
    const wrong = post.validation();
    if (wrong === "message") content.control()?.focus();
    if (wrong === "videocaption") content.control("caption")?.focus();
    if (wrong === "tags") content.tags.focus();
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

  /**
   * The form is inert while the post is being sent, and has lost the focus. Without it keys would work behind the
   * window.
   */
  #takeFocusBack(): void {
    if (this.#scope.closed || focused()) return;
    const field = this.content.control() ?? this.#el?.querySelector<HTMLElement>(".write-closed");
    field?.focus({ preventScroll: true });
  }

  writeArticle(): void {
    const { nav } = this.screen;
    if (this.#stands === "window") this.screen.close();
    void nav.api.load({ id: "articlev", href: "articlev", inWnd: true, history: true }).catch(() => {});
  }

  /** Leads to where the new post stands. */
  leave(): void {
    const { options, screen } = this;
    const { app, nav, actions, user } = screen;
    if (!options.notClear && this.#stands === "window") screen.close();
    if (options.post || options.share) return;
    if (app.mobileview)
      void nav.api.load({ href: `authorn?address=${user.address.value}`, history: true }).catch(() => {});
    else actions.scroll(0);
  }
}
