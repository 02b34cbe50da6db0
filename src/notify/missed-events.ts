/**
 * Sees to it that nothing is missing from the list of notices. Whenever the line was down, or something could not be loaded, there is a gap;
 * until it is closed, the list's mark stays where it is, and what came after it is asked for again.
 */
import type { Scope } from "../base/scope";
import { waitPromise } from "../base/wait";
import type { MissedBlocks, MissedEvents as Answer, Notice, SocketMessage } from "../net/wire/socket";
import { listOf } from "../payloads/reading";
import type { MessageKind, MessageOf } from "./messages";
import { MOST, type NoticeStore } from "./notice-store";
import { isUnreached, reportMissed } from "./unreached";

export interface MissedEventsHost {
  readonly store: Pick<NoticeStore, "block" | "cover" | "limit">;
  readonly chain: { height(): number; refresh(): Promise<void> };
  ask(from: number, count: number): Promise<Answer>;
  /** Answers whether it is done with; else it comes again. */
  handle(message: SocketMessage | MessageOf<MessageKind>): Promise<boolean>;
}

/**
 * Milliseconds: `AGAIN` between two attempts to close a gap; `QUIET` after the last block, until it is worth asking
 * although there is no gap.
 */
const AGAIN = 60_000;
/** Between them when nobody has answered: a computer that has just woken gets its network a moment later. */
const SOON = 5000;
const QUIET = 120_000;
/** How long the first question waits until the socket tells of everything: then nothing can fall between the two. */
const PATIENCE = 4000;
const USUAL = 30;

export class MissedEvents {
  readonly #host: MissedEventsHost;
  readonly #scope: Scope;
  #isOpen = true;
  /** Counts what has opened the gap: it closes only if nothing has since the question was asked. */
  #troubles = 0;
  #isHeard = false;
  #hear = () => {};
  readonly #working = new Set<Promise<boolean>>();
  #loading: Promise<void> | undefined;
  #asked = -Infinity;
  #lastBlock: number | undefined;
  /** Heights of blocks that were heard or asked for, with none missing between them. */
  #row = { first: 0, last: 0 };
  #waits = false;
  /** The last answer was an empty one. */
  #isDoubted = false;

  constructor(host: MissedEventsHost, scope: Scope) {
    this.#host = host;
    this.#scope = scope;
  }

  /** The proxy tells of everything from now on, or no longer. */
  readonly line = (isHeard: boolean): void => {
    if (this.#isHeard && !isHeard) {
      this.#open();
      this.#row = { first: 0, last: 0 };
    }
    this.#isHeard = isHeard;
    if (isHeard) this.#hear();
  };

  /** A message is being worked on. */
  readonly follow = (work: Promise<boolean>): void => {
    this.#working.add(work);
    void work.then((isDone) => {
      this.#working.delete(work);
      if (!isDone) this.#open();
    });
  };

  /** The socket has told of a block. What is in it comes before or just after it, so the list's mark stays one behind. */
  readonly wsBlock = (height: number): void => {
    this.#lastBlock = Date.now();
    const { first, last } = this.#row;
    // Nobody has told of the blocks between, nor of what was in them
    const isTorn = last > 0 && height > last + 1;
    if (isTorn) this.#open();
    this.#row = isTorn || last === 0 ? { first: height, last: height } : { first, last: Math.max(last, height) };
    if (this.#isOpen) return void this.getMissed().catch(reportMissed);
    const troubles = this.#troubles;
    void Promise.all(this.#working).then(() => {
      if (troubles === this.#troubles && !this.#scope.closed) this.#host.store.cover(height - 1);
    });
  };

  /** Settles when all that was missed has been worked through, or when there is no need to ask. */
  readonly getMissed = async (isFirst = false): Promise<void> => {
    if (this.#loading || this.#scope.closed) return;
    const now = Date.now();
    if (!this.#isOpen && !(this.#lastBlock !== undefined && now - this.#lastBlock >= QUIET)) return;
    const since = now - this.#asked;
    // If the clock was set back, `since` is negative and says nothing
    if (since >= 0 && since < AGAIN && this.#isOpen) return this.#askLater(AGAIN - since);
    this.#asked = now;
    this.#loading = this.#load(isFirst)
      .catch((error: unknown) => {
        // Nobody has answered: the next attempt comes sooner, but not at once, as the line may open again and again
        if (isUnreached(error)) this.#asked = now + SOON - AGAIN;
        throw error;
      })
      .finally(() => (this.#loading = undefined));
    return this.#loading;
  };

  #askLater(milliseconds: number): void {
    if (this.#waits) return;
    this.#waits = true;
    this.#scope.timeout(() => {
      this.#waits = false;
      void this.getMissed().catch(reportMissed);
    }, milliseconds);
  }

  async #load(isFirst: boolean): Promise<void> {
    const { chain, store, ask, handle } = this.#host;
    if (isFirst && !this.#isHeard)
      await Promise.race([new Promise<void>((hear) => (this.#hear = hear)), waitPromise(PATIENCE)]);
    const troubles = this.#troubles;
    const isHeard = this.#isHeard;
    const known = chain.height();
    await chain.refresh();
    const height = chain.height();
    if (this.#scope.closed || height === 0) return;
    store.limit(height);
    const from = store.block || height;
    // The account's first visit on this device begins its list here, also if nothing else succeeds now
    store.cover(from);
    const [blocks, ...notices] = await this.#ask(ask, from, height);
    if (this.#scope.closed) return;
    // A wrong answer may name a height that the chain hasn't reached: then nothing up to there would be asked for
    const block = Math.min(Number(blocks.block ?? blocks.height) || 0, height);
    await handle({ ...blocks, block, msg: "newblocks" });
    const work = await Promise.all(notices.map((notice) => handle(notice)));
    if (this.#scope.closed || !work.every(Boolean)) return;
    const covered = Math.max(block, from);
    store.cover(covered);
    const { first, last } = this.#row;
    // The node that has answered may be behind the others: then the gap stays open
    const isWhole = covered >= Math.max(known, height) && covered + 1 >= first;
    if (!isHeard || troubles !== this.#troubles || !isWhole) return;
    this.#isOpen = false;
    this.#row = { first: Math.min(first || covered, covered), last: Math.max(last, covered) };
  }

  async #ask(
    ask: MissedEventsHost["ask"],
    from: number,
    height: number,
  ): Promise<readonly [MissedBlocks, ...(readonly Notice[])]> {
    const nothing = (block: number) => [{ block, contentsLang: {} }] as const;
    if (from >= height) return nothing(height);
    const few = listOf(await ask(from, USUAL)) as Answer;
    // As many as were wanted: there may be more, and the list has room for them
    const [blocks, ...notices] = few.length > USUAL ? (listOf(await ask(from, MOST)) as Answer) : few;
    if (blocks) return [blocks, ...notices.toSorted((one, other) => (other.nblock ?? 0) - (one.nblock ?? 0))];
    // An empty answer: perhaps that node hasn't these blocks yet. If the next one says the same, nothing has happened
    this.#isDoubted = !this.#isDoubted;
    return nothing(this.#isDoubted ? from : height);
  }

  #open(): void {
    this.#isOpen = true;
    this.#troubles += 1;
  }
}
