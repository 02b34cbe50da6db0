/**
 * A conversation that somebody reads. `Levels` knows what there is, the long list where it stands, `Writing` has the fields; this puts them
 * together with what happens around: presses, what becomes of the reader's acts, and what others say meanwhile.
 */
import { keepNewest } from "../../base/newest";
import type { Scope } from "../../base/scope";
import { waitPromise } from "../../base/wait";
import type { OpeningOf, Screen } from "../../frame/screen";
import type { ActionOutcome } from "../../frame/services";
import { debounce } from "../../page/pace";
import { rifticker } from "../../page/ticker";
import type { pComment } from "../../payloads/shown-comment";
import { bringTo } from "../../ui/bring-to";
import { holdLine } from "../../ui/held-line";
import { fieldInUse, focused } from "../../ui/focus";
import { html, nothing, type Content } from "../../ui/html";
import { type KeptList, LongList } from "../../ui/long-list";
import { Cards } from "./cards";
import { keyOf, type ThreadEntry } from "./entries";
import { Levels, type KeptLevels } from "./levels";
import { News } from "./news";
import type { CommentsOptions } from "./options";
import type { CommentOrder } from "./ranking";
import { Presses } from "./presses";
import { signIn, type View } from "./templates";
import { Way } from "./way";
import type { Writing } from "./writing";

/** Milliseconds. */
const CALLED = 1300;
/**
 * The file with the fields: how long the first screen waits for it, and the pauses until it is asked for again, each
 * twice as long as the last.
 */
const PATIENCE = 300;
const AGAIN = 2000;
const SELDOM = 30_000;
const RESTED = 400;
/** Fewer need no order. */
const FEW = 2;

/** So many conversations are kept for the way back. */
const MOST = 6;

type Options = Partial<CommentsOptions>;
/** What the queue says of an act. */
type Marks = Pick<pComment, "actionId" | "rejected">;

/** What a visitor wants to write: signing in draws the page anew, and there they go on. */
let begun: { readonly txid: string; readonly reply?: NonNullable<Options["reply"]> } | undefined;

/** Conversations that somebody has left for another page, by reader, post and the order that their settings name. */
const left = new Map<string, { readonly levels: KeptLevels; readonly list: KeptList<ThreadEntry> }>();

export class Thread {
  readonly #screen: Screen<"comments">;
  readonly #options: Options;
  readonly #txid: string;
  readonly #scope: Scope;
  readonly #levels: Levels;
  readonly #cards: Cards;
  /** A visitor has none. */
  #writing: Writing | undefined;
  #preparing: Promise<void> | undefined;
  #pause = AGAIN;
  /** The fields' file didn't come, and is asked for again by itself in a while. */
  #isResting = false;
  readonly #news: News;
  readonly #goal: Options["reply"];
  #list: LongList<ThreadEntry> | undefined;
  #way: Way | undefined;
  #el: HTMLElement | undefined;
  #scroller: HTMLElement | undefined;
  #draw = (): void => {};
  #isFolded: boolean;
  #isCalling = false;
  #isLoading = false;
  /** Acts that were taken. A refusal that comes later is news to the reader. */
  readonly #accepted = new Set<string>();

  constructor(screen: Screen<"comments">, { essenseData, parameters, scope }: OpeningOf<"comments">) {
    const { txid = "", commentPs, listpreview = false } = essenseData;
    const resumed = begun?.txid === txid && screen.user.getstate() ? begun : undefined;
    if (resumed) begun = undefined;
    const options = resumed && !resumed.reply ? { ...essenseData, init: true } : essenseData;
    const reply = options.reply ?? resumed?.reply;
    const { s, commentid, parentid: thread } = parameters;
    this.#screen = screen;
    this.#options = options;
    this.#txid = txid;
    this.#scope = scope;
    this.#isFolded = listpreview && !resumed?.reply;
    const named = commentPs ?? (commentid && s === txid ? { commentid, parentid: thread } : undefined);
    this.#goal = reply ?? (named && { answerid: named.commentid, parentid: named.parentid, noaction: true });
    this.#levels = new Levels(screen, {
      txid,
      author: () => this.#author,
      only: commentPs && [commentPs.commentid ?? "", commentPs.parentid ?? ""],
      isPaged: !commentPs && !reply,
      prepare: (keys) => this.#cards.prepare(keys.map((key) => ({ kind: "comment", key, parent: "" }))),
    });
    const writing = () => this.#writing;
    this.#cards = new Cards(screen, options, this.#levels, writing, () => this.#author);
    this.#news = new News({
      levels: this.#levels,
      writing,
      options,
      isFolded: () => this.#isFolded,
      el: () => this.#el,
      elementOf: (key) => this.#list?.elementOf(key),
    });
  }

  get #author(): string {
    return this.#options.receiver || this.#screen.zsdk.share.get(this.#txid)?.address || "";
  }

  get view(): View {
    const post = this.#screen.zsdk.share.get(this.#txid);
    const entries = this.#list?.entries ?? [];
    const shown = entries.filter(({ kind, ...entry }) => kind === "comment" && entry.parent === "").length;
    const last = this.#isFolded ? this.#screen.zsdk.comment.get(post?.lastComment ?? "") : undefined;
    const others = (post?.comments ?? 0) - (last?.children ?? 0) - 1;
    return {
      isFolded: this.#isFolded,
      canFold: this.#options.close === true,
      isSingle: this.#options.commentPs !== undefined,
      count: post?.comments,
      others: Math.max(others, 0),
      isBusy: this.#isLoading,
      isLoading: entries.some(({ kind }) => kind === "loading"),
      isEmpty: this.#list !== undefined && entries.length === 0,
      order: shown > FEW ? this.#levels.order : undefined,
      news: this.#news.count,
      editor: this.#drawEditor(),
      unsent: this.#isFolded ? [] : (this.#writing?.unsent ?? []),
      isCalling: this.#isCalling,
      on: this.#on,
    };
  }

  readonly #on: View["on"] = {
    showAll: () => void this.#unfold(),
    fold: () => void this.#fold(),
    refresh: () => void this.#refresh(),
    order: (order: CommentOrder) => {
      this.#levels.sort(order);
      this.#show();
    },
    showNews: () => this.#showNews(),
  };

  /** Whoever writes here finds the field at once. Comments don't wait for one that is late. */
  async prepare(): Promise<void> {
    if (this.#screen.user.getstate()) await Promise.race([this.#prepareWriting(), waitPromise(PATIENCE)]);
  }

  /** The fields' file is asked for until it comes. */
  #prepareWriting(): Promise<void> {
    return (this.#preparing ??= this.#openWriting().catch(() => {
      this.#preparing = undefined;
      if (this.#isResting) return;
      this.#isResting = true;
      this.#scope.timeout(() => this.#wake(), this.#pause);
      this.#pause = Math.min(2 * this.#pause, SELDOM);
    }));
  }

  #wake(): void {
    this.#isResting = false;
    if (!this.#writing) this.#draw();
  }

  /** Loads the fields, with what was written in them before. */
  async #openWriting(): Promise<void> {
    const options = this.#options;
    const code = await import("./writing");
    const writing = new code.Writing(this.#screen, options, {
      scope: this.#scope,
      author: () => this.#author,
      people: () => this.#levels.authors,
      keyOf: (id) => this.#levels.keyOf(id),
      parentOf: (id) => this.#levels.get(this.#levels.keyOf(id)),
      draw: (key) => (key === undefined ? this.#draw() : this.#redraw([key])),
      changed: () => this.#show(),
      ended: (id) => this.#holdFocus(id),
      sent: ({ id, parentid }) => {
        if (id) return;
        this.#count(parentid);
        options.send?.();
      },
      goTo: (parentid, id) => this.#goTo(parentid, id),
    });
    await writing.load();
    this.#writing = writing;
    this.#draw();
    void writing
      .prepare()
      .catch(() => {})
      .then(() => this.#draw());
  }

  /** For a press that needs the fields. Nothing when they can't come, which the person hears. */
  async #write(): Promise<Writing | undefined> {
    await this.#prepareWriting();
    if (!this.#writing && !this.#scope.closed) this.#screen.platform.errorHandler("network");
    return this.#writing;
  }

  /** In the place for a new comment: the field, or the way to it. */
  #drawEditor(): Content {
    const { user, sdk, e } = this.#screen;
    const { jury, openapi, cantsend } = this.#options;
    if (jury || openapi || cantsend || sdk.user.myaccauntdeleted()) return nothing;
    if (!user.getstate()) return signIn(e, () => void this.#signIn());
    if (this.#writing) return this.#writing.draw();
    if (!this.#isResting) void this.#prepareWriting();
    return html`<div class="skeleton comments-late"></div>`;
  }

  /** Settles when the first comments stand, or what is said in their place. */
  async start(el: HTMLElement, draw: () => void): Promise<void> {
    const place = el.querySelector<HTMLElement>(".comments-list");
    if (!place || !this.#txid) return;
    const { zsdk, sdk, user } = this.#screen;
    const scope = this.#scope;
    this.#el = el;
    this.#draw = draw;
    this.#scroller = el.closest<HTMLElement>(".wndcontent") ?? undefined;
    const list = new LongList<ThreadEntry>({
      el: place,
      scope,
      key: keyOf,
      draw: this.#cards.draw,
      prepare: this.#cards.prepare,
      holds: ({ entry }) => this.#writing?.isIn(entry.key) === true,
      guess: 120,
      screenful: 6,
      scroller: this.#scroller,
    });
    this.#list = list;
    this.#way = new Way({
      list,
      levels: this.#levels,
      cards: this.#cards,
      scroller: this.#scroller,
      scope,
      show: () => this.#show(),
      redraw: (key) => this.#redraw([key]),
    });
    this.#listen(place, list);
    void sdk.ustate.me().then(draw);
    const knowsPost = zsdk.share.get(this.#txid) ? undefined : zsdk.share.load(this.#txid).catch(() => {});
    if (this.#isFolded) {
      await knowsPost;
      await this.#fold();
      return;
    }
    void knowsPost?.then(draw);
    const reading = `${user.address.value} ${this.#txid} ${sdk.usersettings.meta.commentsOrder.value}`;
    const { returns } = this.#options;
    const before = returns ? left.get(reading) : undefined;
    // What an article shows of it, such as a single comment, must not take its place
    if (returns !== undefined) scope.own(() => this.#leave(reading, list));
    if (before) {
      this.#levels.restore(before.levels);
      await list.restore(before.list);
      this.#show();
      void this.#catchUp();
      return;
    }
    await this.#levels.load("", () => this.#show());
    if (!scope.closed && this.#goal) await this.#open(this.#goal);
  }

  /** What others have said while the reader was elsewhere. Threads that hadn't come when they left are loaded now. */
  async #catchUp(): Promise<void> {
    const { comments } = this.#screen.sdk;
    const asked = this.#levels.open.map(async (thread) => {
      if (this.#levels.isThere(thread)) return comments.getclear(this.#txid, thread).catch(() => []);
      await this.#levels.load(thread, () => this.#show());
      return [];
    });
    for (const comment of (await Promise.all(asked)).flat()) this.#news.add(comment);
    this.#settleNews();
  }

  #leave(reading: string, list: LongList<ThreadEntry>): void {
    left.delete(reading);
    // What becomes of comments that are on their way would pass unheard
    const waits = ({ key }: ThreadEntry) => this.#levels.get(key)?.temp || this.#levels.get(key)?.relay;
    if (this.#isFolded || !this.#levels.isThere("") || list.length === 0 || list.entries.some(waits)) return;
    left.set(reading, { levels: this.#levels.keep(), list: list.keep() });
    keepNewest(left, MOST);
  }

  /** Offers to follow the author to people who haven't commented. */
  async offer(): Promise<void> {
    const { user, zsdk, sdk } = this.#screen;
    const { lastComment } = zsdk.share.get(this.#txid) ?? {};
    const slot = this.#el?.querySelector<HTMLElement>(".comments-banner");
    if (!slot || zsdk.comment.get(lastComment ?? "")?.my(user) || this.#writing?.hasWords) return;
    await sdk.commentbanner.offer(slot, this.#author).catch(() => {});
  }

  call(text?: string): void {
    if (!this.#el) return;
    // The field may be later than whoever calls to it
    if (text && !this.#screen.app.mobileview)
      void this.#prepareWriting().then(() => {
        this.#writing?.suggest(text);
        this.#draw();
      });
    this.#isCalling = true;
    this.#draw();
    this.#scope.timeout(() => {
      this.#isCalling = false;
      this.#draw();
    }, CALLED);
  }

  // ---------- Levels ----------

  async #fold(): Promise<void> {
    const { zsdk } = this.#screen;
    const { lastComment } = zsdk.share.get(this.#txid) ?? {};
    if (lastComment && !zsdk.comment.get(lastComment)) await zsdk.comment.load(lastComment).catch(() => {});
    if (this.#scope.closed) return;
    const last = lastComment ? zsdk.comment.get(lastComment) : undefined;
    this.#isFolded = true;
    this.#levels.replace(last ? [last] : []);
    this.#show();
  }

  async #unfold(): Promise<void> {
    const { platform, e } = this.#screen;
    if (await this.#loadAll()) {
      this.#isFolded = false;
      this.#show();
    } else if (!this.#scope.closed) platform.errorHandler("network", e("commentsNotLoaded"));
  }

  async #refresh(): Promise<void> {
    const { zsdk, widgets, e } = this.#screen;
    zsdk.comment.outdateAnswers();
    this.#news.clear();
    void zsdk.share.load(this.#txid, true).catch(() => {});
    const came = await this.#loadAll();
    if (!came && !this.#scope.closed) widgets.sitemessage(e("commentsNotLoaded"));
  }

  /** Loads all comments while some are shown already. */
  async #loadAll(): Promise<boolean> {
    this.#isLoading = true;
    const came = await this.#levels.load("", () => this.#show());
    this.#isLoading = false;
    this.#draw();
    return came;
  }

  async #toggle(id: string): Promise<void> {
    if (this.#levels.widen(id) || !this.#levels.isOpen(id)) {
      await this.#levels.load(id, () => this.#show());
      return;
    }
    this.#levels.close(id);
    this.#writing?.leave(id);
    this.#show();
  }

  /** Asks visitors to sign in, and remembers that they wanted to write. */
  async #signIn(reply?: Options["reply"]): Promise<void> {
    const { sdk, user } = this.#screen;
    if (!user.getstate()) begun = { txid: this.#txid, ...(reply && { reply }) };
    await sdk.user.stateAction(() => {}, undefined, this.#txid, "authorization");
    if (!user.getstate()) begun = undefined;
  }

  async #answer(comment: pComment): Promise<void> {
    const before = fieldInUse();
    const top = comment.parentid || comment.id;
    const hasAnswers = (this.#cards.answers(top) ?? 0) > 0;
    await this.#signIn({ answerid: comment.id, parentid: comment.parentid });
    if (!this.#screen.user.getstate() || this.#scope.closed) return;
    if (hasAnswers && !this.#levels.isOpen(top)) await this.#levels.load(top, () => this.#show());
    if (this.#scope.closed) return;
    const writing = await this.#write();
    if (!writing || this.#scope.closed) return;
    const editor = writing.answer(comment);
    this.#show();
    await this.#way?.look(`answer ${top}`);
    // Comments or fields may have come late, while the person writes elsewhere
    if ([undefined, before].includes(fieldInUse())) await editor.focus();
  }

  /** Who wrote with the keyboard goes on at the comment, not at the window's beginning. */
  #holdFocus(id: string): void {
    const hold = () => {
      if (focused() || this.#scope.closed) return;
      const comment = this.#list?.elementOf(this.#levels.keyOf(id));
      comment?.querySelector<HTMLElement>(".comment-name")?.focus({ preventScroll: true });
    };
    // The field goes in the next frame
    rifticker.add(() => rifticker.add(hold));
  }

  async #goTo(parent: string, id: string): Promise<void> {
    const { jury, openapi } = this.#options;
    await this.#way?.to(parent, id, jury === true || openapi === true);
  }

  async #open({ answerid = "", parentid = "", noaction }: NonNullable<Options["reply"]>): Promise<void> {
    const id = answerid || parentid;
    const { comment: comments } = this.#screen.zsdk;
    // Links name the comment, but not always the thread in which it stands
    await comments.load(id).catch(() => {});
    if (this.#scope.closed) return;
    const parent = comments.get(id)?.parentid ?? parentid;
    await this.#goTo(parent || (answerid ? "" : id), id);
    const comment = this.#levels.get(this.#levels.keyOf(id));
    if (comment && !noaction) await this.#answer(comment);
  }

  // ---------- What is shown ----------

  #show(): void {
    if (this.#scope.closed || !this.#list) return;
    const isNew = bringTo(this.#list, this.#levels.entries(this.#writing?.answering));
    // The same entries may have other counts and signs now
    if (!isNew) this.#list.redraw();
    this.#draw();
    this.#options.renderClbk?.();
  }

  #redraw(keys?: readonly string[]): void {
    rifticker.add(() => {
      if (!this.#scope.closed) this.#list?.redraw(keys);
    });
  }

  // ---------- What happens around ----------

  #listen(place: HTMLElement, list: LongList<ThreadEntry>): void {
    const { platform, zsdk, user, iclbks, errors } = this.#screen;
    const scope = this.#scope;
    const presses = new Presses(this.#screen, this.#options, {
      list,
      levels: this.#levels,
      cards: this.#cards,
      write: () => this.#write(),
      author: () => this.#author,
      answer: (comment) => this.#answer(comment),
      toggle: (id) => this.#toggle(id),
      goTo: (parent, id) => this.#goTo(parent, id),
      show: () => this.#show(),
      redraw: (key) => this.#redraw([key]),
      accepted: (actionId) => this.#accepted.add(actionId),
    });
    scope.listen(place, "click", (event) => presses.press(event));
    if (!this.#scroller && !this.#isFolded) holdLine(place, () => innerHeight / 8, scope);
    scope.hear(platform.actionListeners, (outcome) => this.#follow(outcome));
    scope.hear(zsdk.updatelisteners, (update) => this.#hear(update));
    scope.hear(platform.api.changed, () => this.#redraw());
    scope.hear(zsdk.changelisteners, ({ kind, ids }) => {
      if (kind === "comment") {
        const keys = [...ids].map((id) => this.#levels.keyOf(id)).filter((key) => this.#list?.has(key));
        if (keys.length > 0) this.#redraw(keys);
      } else if (kind === "share" && ids.has(this.#txid)) this.#draw();
      else if (kind === "userInfo" && ids.has(user.address.value)) {
        this.#redraw();
        this.#draw();
      }
    });
    const again = () => {
      if (errors.connection()) return;
      if (this.#list?.entries.some(({ kind }) => kind === "failed")) void this.#levels.load("", () => this.#show());
      this.#wake();
    };
    scope.hear(errors.clbks, again);
    // Nobody may have noted that the network was away
    scope.listen(window, "online", again);
    scope.hear(iclbks, again);
    const settle = debounce(() => this.#settleNews(), RESTED, scope);
    scope.listen(this.#scroller ?? window, "scroll", settle, { passive: true });
  }

  /** What becomes of the reader's own acts. */
  #follow({ type, alias, status }: ActionOutcome): void {
    const { actionId = "", rejected } = alias as Partial<Marks>;
    if (status === "rejected" && this.#accepted.delete(actionId)) this.#screen.platform.errorHandler(rejected);
    if (type === "cScore") return this.#redraw([this.#levels.keyOf(alias.comment.v)]);
    if (type !== "comment" || alias.postid !== this.#txid) return;
    if (alias.optype !== "comment") {
      if (alias.deleted && status === "completed") this.#count(alias.parentid);
      return this.#redraw([this.#levels.keyOf(alias.id)]);
    }
    const key = this.#levels.learn(alias);
    if (status === "rejected") {
      // Its words go back into the field by themselves
      this.#levels.remove(key);
      // Folded, the thread shows one comment: the one before comes back
      return this.#isFolded && !alias.parentid ? void this.#fold() : this.#show();
    }
    if (status !== "relay") this.#count(alias.parentid);
    if (this.#levels.has(alias.parentid, key)) return this.#redraw([key]);
    if (status === "completed") return;
    if (this.#isFolded && !alias.parentid) this.#levels.replace([alias]);
    else this.#levels.add(alias, !alias.parentid);
    this.#show();
    void this.#way?.look(key);
    if (this.#list?.has(this.#levels.keyOf(alias.parentid))) void this.#renew(alias.parentid);
  }

  /** With the reader's own answer comes what others have said in its thread meanwhile. */
  async #renew(thread: string): Promise<void> {
    // Without a connection an earlier answer would take away what has come since
    await this.#levels.load(thread, () => this.#show(), { update: true });
    this.#settleNews();
  }

  /** What others say. */
  #hear({ type, alias }: ActionOutcome): void {
    if (type !== "comment" || alias.postid !== this.#txid) return;
    const key = this.#levels.keyOf(alias.id);
    if (alias.deleted) this.#count(alias.parentid);
    if (this.#list?.has(key)) return this.#redraw([key]);
    if (alias.deleted) return;
    this.#draw();
    this.#count(alias.parentid);
    // A closed thread only says how many there are
    if (alias.parentid && !this.#levels.isOpen(alias.parentid)) return;
    this.#news.add(alias);
    this.#settleNews();
  }

  #count(parent: string): void {
    const { share, comment } = this.#screen.zsdk;
    void share.load(this.#txid, true).catch(() => {});
    if (parent) void comment.load(parent, true).catch(() => {});
  }

  /** Takes in what moves nothing that is being read. */
  #settleNews(): void {
    if (this.#scope.closed) return;
    if (this.#news.settle()) this.#show();
    else if (this.#news.count > 0) this.#draw();
  }

  #showNews(): void {
    const first = this.#news.takeAll();
    this.#show();
    if (first) void this.#goTo(first.parentid, first.id);
  }
}
