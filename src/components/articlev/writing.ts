/** An article while somebody writes it: the editor, the draft that follows it, and the way to the chain. */
import { CodedError, codeOf } from "../../base/coded-error";
import { waitPromise } from "../../base/wait";
import type { Scope } from "../../base/scope";
import { splitHref } from "../../frame/href";
import type { Screen } from "../../frame/screen";
import { picturesIn, type ArticleBlock } from "../../payloads/article-document";
import type { Share } from "../../payloads/share";
import type { Turn } from "../../page/taking-turns";
import { DETACHED, isOnItsOwn, timeAfter, unpublished, type ArticleDraft } from "../../platform/posts/article-draft";
import { ChosenPictures } from "./chosen-pictures";
import { fieldOf } from "./half-links";
import { sizeOf } from "./size";
import { ArticleText, type TextHost } from "./text/article-text";

/** So many milliseconds after the last letter the draft goes into the list of drafts. */
const PAUSE = 1000;
/** Milliseconds until what had no room is written again. */
const RETRY = 5000;
/** If the turn hasn't come after so many milliseconds, somebody is publishing the article elsewhere. */
const PATIENCE = 1500;
/**
 * Milliseconds for the network to say what a published article is like now. Changes are sent without a connection, too.
 */
const ANSWER = 3000;
/**
 * The node's code for a limit that all posts share. The usual text for it names the number of short posts, so articles
 * have their own.
 */
const LIMIT = 2;
/** The form of the blocks, by the version of the editor that other clients have. */
const FORM = "2.31.7";
const OWN_CODES = [
  "art_validatetags",
  "art_validatecaption",
  "art_validatecontent",
  "art_nothingchange",
  "articleLeftEarly",
  "e13016",
  "e13102",
] as const;

export class ArticleWriting {
  readonly #screen: Screen<"articlev">;
  readonly #scope: Scope;
  readonly #author: string;
  readonly #changed: () => void;
  draft: ArticleDraft;
  /** Nothing as long as nothing was written here; then whether all is on the device, or there is no room for it. */
  kept: "yes" | "no" | undefined;
  /** Why nobody can write here: it is being published, or somebody has opened it elsewhere. */
  barrier: "publishing" | "elsewhere" | undefined;
  isBusy = false;
  words = 0;
  /** How much of the room that a post has the article takes, 0 to 1 or more. */
  size = 0;
  /** The right to write this article, which one editor has at a time. Without it nothing is stored. */
  #turn: Turn | undefined;
  /**
   * Another object each time somebody opens an article here: an earlier opening that is still waiting knows by it that
   * it is over.
   */
  #opening: object = {};
  #text: ArticleText | undefined;
  #pause = () => {};
  /** Whether the last letters are on the device. */
  #noting = Promise.resolve(true);
  /** The tab has slept, and another one may have taken the turn. */
  #isWaking = false;
  #pictures: ChosenPictures | undefined;

  constructor(screen: Screen<"articlev">, draft: ArticleDraft, changed: () => void, scope: Scope) {
    this.#screen = screen;
    this.draft = draft;
    this.#changed = changed;
    this.#scope = scope;
    this.#author = screen.user.address.value;
    scope.own(() => this.#leave());
    const wake = () => void this.#wake().catch(reportError);
    scope.listen(window, "pageshow", wake);
    scope.listen(document, "resume", wake);
    scope.listen(document, "visibilitychange", wake);
  }

  // ---------- Whose turn it is ----------

  /** Opens a draft; without an id, or if the draft is published by now, a new article. */
  async open(id: string): Promise<void> {
    const { articles } = this.#screen.sdk;
    const fresh = await articles.empty();
    await this.#open(id || fresh.id, async () => (await this.#read(id)) ?? fresh);
  }

  /** Opens a published article to change it. */
  async edit(post: Share): Promise<void> {
    await this.#open(post.aliasid, () => this.#screen.sdk.articles.toedit(post));
  }

  /**
   * Takes the turn back from whoever has it. If the article was deleted there, it goes on with the words that stand
   * here.
   */
  async writeHere(): Promise<void> {
    const { draft, kept } = this;
    const { articles } = this.#screen.sdk;
    const find = async () => ((await articles.getbyid(draft.id)) ? this.#read(draft.id) : draft);
    await this.#open(draft.id, async () => (await find()) ?? articles.empty());
    if (kept && this.draft === draft) this.#write({});
  }

  /**
   * Reads a draft; nothing if it is published. If the network has refused it, it is a draft again, even if that isn't
   * noted in it.
   */
  async #read(id: string): Promise<ArticleDraft | undefined> {
    const { articles } = this.#screen.sdk;
    const draft = id ? await articles.getbyid(id) : undefined;
    const isOver = !draft || (isOnItsOwn(draft) && (await articles.ispublished(draft)));
    return isOver ? undefined : unpublished(draft);
  }

  /**
   * Takes the turn for an article, and reads it only then, when nobody else writes it any more. Until then the editor
   * stays with the one before.
   */
  async #open(id: string, read: () => Promise<ArticleDraft>): Promise<void> {
    const opening = (this.#opening = {});
    const isOver = () => this.#opening !== opening || this.#scope.closed;
    const { articles } = this.#screen.sdk;
    const lost = () => this.#turn?.isOver && this.#lose();
    const taking = articles.take(id, lost, () => !isOver());
    const begin = async (turn: Turn): Promise<void> => {
      const draft = isOver() ? undefined : await read();
      const isKept = await articles.iskept(id);
      if (!draft || isOver()) return turn.end();
      if (draft.id !== id) {
        turn.end();
        return this.#open(draft.id, () => Promise.resolve(draft));
      }
      this.#leave();
      this.barrier = turn.isOver ? "elsewhere" : undefined;
      this.#noting = Promise.resolve(isKept);
      if (!turn.isOver) {
        this.#turn = turn;
        this.#pictures = new ChosenPictures(articles, id, () => this.#noting);
      }
      this.kept = isKept ? (draft.time && isOnItsOwn(draft) ? "yes" : undefined) : "no";
      await this.#show(draft);
    };
    const turn = await Promise.race([taking, waitPromise(PATIENCE)]);
    if (turn) return begin(turn);
    const there = await articles.getbyid(id);
    void taking.then(begin).catch(reportError);
    if (isOver()) return;
    this.#leave();
    this.barrier = "publishing";
    this.kept = undefined;
    await this.#show(there ?? this.draft);
  }

  /** Another editor takes the turn. Settles when all that was written here is on the device, or can't get there. */
  #lose(): Promise<unknown> {
    this.#leave();
    this.barrier = "elsewhere";
    this.#changed();
    return this.#noting;
  }

  /**
   * Gives the turn up. Each letter is stored already; if there was no room, the service keeps the draft until there is.
   */
  #leave(): void {
    this.#pause();
    const { draft } = this;
    const turn = this.#turn;
    this.#turn = undefined;
    this.#pictures?.end();
    this.#pictures = undefined;
    void this.#noting.then((isKept) =>
      isKept ? turn?.end() : turn && this.#screen.sdk.articles.hold(draft, this.#author, turn),
    );
  }

  /** After a sleep it isn't clear whose turn it is. Words that are typed until then are stored later. */
  async #wake(): Promise<void> {
    this.#isWaking = true;
    await this.#turn?.hear();
    this.#isWaking = false;
    if (this.kept === "no") await this.keep();
  }

  // ---------- The editor ----------

  /** The article stands in the editor. */
  get isReady(): boolean {
    return this.#text !== undefined;
  }

  async start(el: HTMLElement): Promise<void> {
    const { e, sdk, widgets } = this.#screen;
    const host: TextHost = {
      e,
      widgets,
      takePicture: async (file) => (await this.#pictures?.take(file)) ?? "",
      refusePicture: this.refusePicture,
      preview: (link) => sdk.remote.getnew(link),
    };
    this.#text = new ArticleText(el, host, () => this.#take(), this.#scope);
    await this.#stand(this.#text);
  }

  async #show(draft: ArticleDraft): Promise<void> {
    this.draft = draft;
    this.isBusy = false;
    this.#changed();
    // The first one is shown by `start`
    if (!this.#text) return;
    const { api, get } = this.#screen.nav;
    // Only if the address names a draft already. The window in which a published article is changed has none there, and
    // nothing would take it away again
    const isNamed = splitHref(get.href()).parameters["art"] !== undefined;
    if (isNamed && isOnItsOwn(draft)) api.history.addParameters({ art: draft.id }, { replaceState: true });
    await this.#stand(this.#text);
  }

  async #stand(text: ArticleText): Promise<void> {
    text.show(this.#written);
    // They had arrived before the page went, while others were still on their way
    const arrived = picturesIn({ blocks: this.#written });
    this.#pictures?.goOn(
      (address) => {
        if (!arrived.includes(address)) text.putPicture(address);
      },
      (cover) => this.change({ cover }),
    );
    await (this.kept === "no" ? this.keep() : this.#measure());
  }

  focus(): void {
    this.#text?.focus();
  }

  get #written(): readonly ArticleBlock[] {
    return this.draft.content?.blocks ?? [];
  }

  /** Makes a picture small and puts it up as the cover. Answers it; nothing if another article stands here by then. */
  async takeCover(file: File): Promise<string | undefined> {
    return this.#pictures?.takeCover(file, (cover) => this.change({ cover }));
  }

  readonly refusePicture = (name?: string): void => {
    const { e, widgets } = this.#screen;
    widgets.sitemessage(name ? e("pictureUnreadable", name) : e("e14111"));
  };

  // ---------- Words ----------

  /** Changes the title, tags, cover or visibility. */
  change(change: Partial<ArticleDraft>): void {
    this.#write(change);
    this.#changed();
  }

  /** Takes over what was typed in the editor. */
  #take(): void {
    const blocks = this.#turn && !this.#scope.closed ? this.#text?.blocks : undefined;
    const before = this.#written;
    const isSame = blocks?.length === before.length && blocks.every((block, place) => block === before[place]);
    if (blocks && !isSame) this.#write({ content: { ...(this.draft.content ?? { version: FORM }), blocks } });
  }

  /**
   * The page may go at any moment: each letter is noted at once. The list of drafts and the figures follow in the next
   * pause.
   */
  #write(change: Partial<ArticleDraft>): void {
    if (!this.#turn) return;
    this.draft = { ...this.draft, ...change, time: timeAfter(this.draft) };
    if (this.#isWaking) {
      this.kept = "no";
      this.#noting = Promise.resolve(false);
    } else this.#noting = this.#told(this.#screen.sdk.articles.note(this.draft));
    this.#pause();
    this.#pause = this.#scope.timeout(() => void this.keep(), PAUSE);
  }

  async #told(keeping: Promise<unknown>): Promise<boolean> {
    const turn = this.#turn;
    const isKept = await keeping.then(
      () => true,
      () => false,
    );
    const kept = isKept ? "yes" : "no";
    if (this.kept !== kept && turn === this.#turn) {
      this.kept = kept;
      this.#changed();
    }
    return isKept;
  }

  /** Puts the draft into the list of drafts. */
  async keep(): Promise<void> {
    this.#pause();
    const turn = this.#turn;
    const { articles } = this.#screen.sdk;
    // There may be room now
    if (turn && this.kept === "no") await (this.#noting = this.#told(articles.note(this.draft)));
    if (turn && this.kept === "yes") await this.#told(articles.save(this.draft, turn));
    if (turn && this.kept === "no") this.#pause = this.#scope.timeout(() => void this.keep(), RETRY);
    await this.#measure();
  }

  async #measure(): Promise<void> {
    const { draft } = this;
    const { words, letters } = sizeOf(this.#written);
    const post = await this.#screen.sdk.articles.share({ ...draft, content: { ...draft.content, blocks: [] } });
    this.words = words;
    this.size = (post.size() + letters) / post.sizelimit();
    this.#changed();
  }

  /** Keeps this draft and opens another one; without an id, a new article. */
  async turnTo(id: string): Promise<void> {
    if (id && id === this.draft.id) return this.barrier === "elsewhere" ? this.writeHere() : undefined;
    if (this.isBusy) return;
    await this.keep();
    await this.open(id);
  }

  /** Whether the published article that is changed here differs from what it was. */
  async isChanged(): Promise<boolean> {
    const { draft } = this;
    const post = await this.#screen.sdk.articles.share(draft);
    return this.kept !== undefined || post.shash() !== (draft.sent ?? draft.shash);
  }

  /** Forgets what was changed in a published article. */
  async discard(): Promise<void> {
    this.#noting = Promise.resolve(true);
    this.#leave();
    await this.#screen.sdk.articles.deletebyid(this.draft.id);
  }

  // ---------- Publishing ----------

  /** Answers whether the article is on its way. Otherwise the person is told why. */
  async publish(): Promise<boolean> {
    const { e, platform, widgets } = this.#screen;
    this.isBusy = true;
    this.#changed();
    // Once it is out, nobody writes on until the editor closes: that would be in no draft any more
    this.isBusy = await this.#publish().catch((error: unknown) => {
      const code = codeOf(error);
      const isOwn = OWN_CODES.find((one) => one === code) ?? (code === LIMIT ? "reachedlimits" : undefined);
      widgets.sitemessage(isOwn ? e(isOwn) : platform.errorHandlerSimple(code) || e("e13230"));
      return false;
    });
    this.#changed();
    return this.isBusy;
  }

  async #publish(): Promise<boolean> {
    const { e, sdk, widgets } = this.#screen;
    const turn = this.#turn;
    const looking = this.draft.editing ? sdk.articles.standing(this.draft).catch(() => undefined) : undefined;
    const standing = await Promise.race([looking, waitPromise(ANSWER)]);
    const question = { btn1text: e("dyes"), btn2text: e("dno") };
    if (!turn || (standing === "changed" && !(await widgets.ask(e("articleOutdated"), question)))) return false;
    if (standing === "deleted") {
      // Another tab may have opened the article meanwhile
      if (this.#turn === turn) this.#detach();
      return false;
    }
    let isSent = false;
    const sending = turn.undisturbed(async () => {
      // Pictures may still be on their way into the article
      await this.#text?.settle();
      await this.#pictures?.settle();
      await this.keep();
      const { draft } = this;
      if (this.#turn !== turn) throw new CodedError("articleLeftEarly");
      if (draft.tags.length === 0) throw new CodedError("art_validatetags");
      if (!draft.caption.value.trim()) throw new CodedError("art_validatecaption");
      if (this.#written.length === 0) throw new CodedError("art_validatecontent");
      const half = this.#written.map(fieldOf).find((field) => field !== undefined);
      if (half) throw new CodedError(half.tool === "embed" ? "e13016" : "e13102");
      // What would be written here now would be in no draft any more
      this.#turn = undefined;
      try {
        await sdk.articles.publish(draft, this.#author);
        isSent = true;
        turn.end();
      } finally {
        if (!isSent) this.#turn = turn;
        // What a linked page says of itself may have come meanwhile
        this.#take();
        if (this.#scope.closed) this.#leave();
      }
    });
    try {
      await sending;
    } catch (error) {
      // The node has said too late that the article was deleted. That explains the refusal
      if ((await Promise.race([looking, waitPromise(0)])) !== "deleted" || this.#turn !== turn) throw error;
      this.#detach();
    }
    return isSent;
  }

  /** The article that was being changed has been deleted elsewhere: what is written here is a new one from now on. */
  #detach(): void {
    const { e, widgets } = this.#screen;
    this.change(DETACHED);
    widgets.sitemessage(e("changeOfDeleted"));
  }

  /** Begins a new article: this one is published, and no other screen could be opened. */
  async beginAnew(): Promise<void> {
    this.isBusy = false;
    await this.open("");
  }
}
