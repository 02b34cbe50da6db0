/** Posts, with what their author or the reader is changing right now. */
import { keepNewest } from "../base/newest";
import type { KnownVideos, VideoRecord } from "../net/wire/records";
import type { RecordOf } from "../payloads/payload";
import { text } from "../payloads/reading";
import type { pComment } from "../payloads/shown-comment";
import { pShare } from "../payloads/shown-post";
import type { ShownAct } from "../queue/action";
import { Answers, type AskOptions, type Key } from "./answers";
import { cleanPost } from "./cleaning";
import type { Comments } from "./comments";
import type { RecordStoreHost } from "./host";
import type { Profiles } from "./profiles";
import { authorsChanges, PendingActs, pick, RecordsOf, withChanges } from "./records-of";

/** What an edit replaces. */
const CONTENT = ["caption", "message", "url", "tags", "images", "settings", "language", "poll"] as const;
const MINUTE = 60;
/** Long feeds would fill the memory. So many posts, and as many linked videos. */
const AT_HAND = 100;

/** What feeds bring besides posts. */
interface Page {
  readonly contents?: readonly unknown[];
  readonly users?: readonly unknown[];
  /** What is known of linked videos, by their links. */
  readonly videos?: KnownVideos;
  /** When a node said so, in seconds. */
  readonly date?: number;
}

export class Posts extends RecordsOf<"share", pShare> {
  /** Linked videos, by their links. */
  readonly videos = new Map<string, VideoRecord>();
  readonly #answers: Answers;
  readonly #scores: PendingActs<"upvoteShare">;
  readonly #removals: PendingActs<"contentDelete">;
  readonly #comments: Comments;
  /** The last comments of posts, as they came with them. */
  readonly #last = new WeakMap<pShare, RecordOf>();
  readonly #profiles: Profiles;

  constructor(host: RecordStoreHost, comments: Comments, profiles: Profiles) {
    super(host, "share", {
      kind: "share",
      fresh: 10 * MINUTE,
      most: AT_HAND,
      fetch: async (ids) => {
        const records = await host.api.rpc("getrawtransactionwithmessagebyid", [ids, host.address()]);
        const posts = this.cleanData(Array.isArray(records) ? records : []);
        this.#takeComments(posts);
        return new Map(posts.map((post) => [this.idOf(post), post]));
      },
      read: (record, known) => {
        const post = pShare.from(record);
        // Feeds don't tell one's own stars
        post.myVal ??= known?.myVal;
        // Nor whether their figures count stars that are on their way: these are added to the figures from before
        if (known && !post.myVal && this.#scores.expected(({ share }) => share.v === post.txid).length > 0)
          Object.assign(post, pick(known, ["score", "scnt"]));
        const { lastComment } = record;
        if (typeof lastComment === "object" && lastComment) this.#last.set(post, lastComment as RecordOf);
        return post;
      },
    });
    this.#answers = new Answers(host.cache, "shareRequest", 5 * MINUTE);
    this.#scores = new PendingActs(host, "upvoteShare");
    this.#removals = new PendingActs(host, "contentDelete");
    this.#comments = comments;
    this.#profiles = profiles;
  }

  /** Runs a feed's request unless it was answered a moment ago; its posts and people are here when it settles. */
  async request<Answer extends Page>(fetch: () => Promise<Answer>, key: Key, options?: AskOptions): Promise<Answer> {
    let isNew = false;
    const ask = async () => {
      const page = await fetch();
      isNew = true;
      return page;
    };
    return this.#take(await this.#answers.request(ask, key, options), isNew);
  }

  /** What an earlier visit got for the same request, to have something to read until the answer comes. */
  async last<Answer extends Page>(key: Key): Promise<Answer | undefined> {
    const page = await this.#answers.last<Answer>(key);
    return page && this.#take(page);
  }

  override insertFromResponseSmall(records: readonly unknown[], saved = false): { readonly key: string }[] {
    this.#takeComments(this.cleanData(records));
    return super.insertFromResponseSmall(records, saved);
  }

  /** The post's last comment, as it came with the post: no node is asked, and it stays as long as the post does. */
  lastComment(txid: string): pComment | undefined {
    const post = this.shelf.get(txid);
    if (!post?.lastComment) return undefined;
    const record = this.#last.get(post);
    if (record && !this.#comments.getclear(post.lastComment))
      this.#comments.insertFromResponseSmall([record], false, 0);
    return this.#comments.get(post.lastComment);
  }

  /** The signed-in person's own stars have come. */
  setMyScore(txid: string, value: number): void {
    this.shelf.change(txid, (post) => (post.myVal = value));
  }

  /** The chain has the act now, so the record changes for good. */
  settle(act: ShownAct): void {
    if (act.type === "share") {
      if (act.editing) this.shelf.change(act.txid, (known) => Object.assign(known, pick(act, CONTENT), { edit: true }));
      else this.shelf.putNew(act.txid, { ...act.export(), txid: act.txid, temp: null });
    }
    if (act.type === "contentDelete")
      this.shelf.change(act.txid, (post) => {
        post.deleted = true;
      });
    if (act.type === "share" || act.type === "contentDelete") {
      this.shelf.outdate(act.txid);
      // Feeds that were read a moment ago don't know of it
      this.#answers.outdate();
    }
    if (act.type === "upvoteShare") {
      this.shelf.change(act.share.v, (post) => Object.assign(post, scored(post, Number(act.value.v))));
      this.shelf.outdate(act.share.v);
    }
  }

  outdateAnswers(): void {
    this.#answers.outdate();
  }

  protected clean(record: unknown): RecordOf | undefined {
    return cleanPost(record);
  }

  protected idOf({ txid }: RecordOf): string {
    return text(txid);
  }

  protected overlaid(txid: string, known: pShare | undefined): pShare | undefined {
    const acts = this.tempGet((act) => act.txid === txid || act.actionId === txid);
    if (!known) return acts.find(({ editing }) => !editing);
    const changes = authorsChanges(txid, CONTENT, acts, this.#removals);
    const [score] = this.#scores.expected(({ share }) => share.v === txid);
    if (!changes && !score) return known;
    return withChanges(known, {
      ...changes,
      ...(score && scored(known, Number(score.value.v))),
    });
  }

  /**
   * `isNew`: a node has just answered. Posts of a remembered answer are stored already, and no newer for being read
   * again.
   */
  #take<Answer extends Page>(page: Answer, isNew = false): Answer {
    const { users, contents = [], videos = {}, date } = page;
    if (users) this.#profiles.insertFromResponseSmall(users, false, date);
    const posts = this.cleanData(Array.isArray(contents) ? contents : []);
    this.#takeComments(posts);
    const records = new Map(posts.map((post) => [this.idOf(post), post]));
    this.shelf.putAll(records, date);
    if (isNew) void this.shelf.keep(records);
    for (const [link, video] of Object.entries(videos)) {
      if (!("uuid" in video)) continue;
      this.videos.delete(link);
      this.videos.set(link, video);
    }
    keepNewest(this.videos, AT_HAND);
    return page;
  }

  #takeComments(posts: readonly RecordOf[]): void {
    const comments = posts.map(({ lastComment }) => lastComment).filter((comment) => typeof comment === "object");
    this.#comments.insertFromResponseSmall(comments);
  }
}

function scored(post: pShare, value: number): Partial<pShare> {
  if (post.myVal) return {};
  return { myVal: value, score: post.score + value, scnt: post.scnt + 1 };
}
