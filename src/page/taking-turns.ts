/** Work that only one window may do at a time, together with what it stores. The queue takes coins and orders that way. */
import { checksum } from "../base/checksum";
import { waitPromise } from "../base/wait";

/**
 * Milliseconds until other windows usually see what was stored. A lock arrives there sooner: given up at once, one in eight of its next
 * holders still reads what was there before, and pays again.
 */
const SEEN = 100;
/**
 * On a busy computer, or one that has just woken, it takes longer. So each turn ends with a mark behind what it has stored, and as long as others
 * may not have seen that, a lock names it. Whoever is next waits for the mark.
 */
const MARK = "turn ";
const LONGEST = 10_000;
const LOOK = 10;
const HOUR = 3_600_000;
let isSwept = false;
/** Names may tell of accounts and payments: nothing of that stays behind. */
const keyOf = (name: string) => MARK + checksum(name);

/**
 * Answers as soon as the work is done; whoever is next waits a little longer. Only pages without a certificate have no locks, and can't
 * encrypt either: there everybody works at once, and no key is ever stored.
 */
export function exclusively<Result>(name: string, work: () => Result | Promise<Result>): Promise<Result> {
  const { locks } = navigator as Partial<Navigator>;
  if (!locks) return Promise.resolve().then(work);
  if (!isSwept) sweep();
  return new Promise((resolve, reject) => {
    const takeTurn = async () => {
      await seeAll(locks, name);
      const result = Promise.resolve().then(work);
      result.then(resolve, reject);
      await result.catch(() => {});
      await mark(locks, name);
      await waitPromise(SEEN);
    };
    locks.request(name, takeTurn).catch(reject);
  });
}

async function seeAll(locks: LockManager, name: string): Promise<void> {
  const latest = await latestMark(locks, name);
  for (const end = performance.now() + LONGEST; markHere(name) < latest && performance.now() < end;)
    await waitPromise(LOOK);
}

/** Settles when others can find it. It goes once everybody has seen it. */
async function mark(locks: LockManager, name: string): Promise<void> {
  const number = Math.max(await latestMark(locks, name), markHere(name), Date.now()) + 1;
  const key = keyOf(name);
  await new Promise<void>((marked) => {
    const hold = async () => {
      try {
        localStorage.setItem(key, String(number));
      } catch {
        // Where there is no room for the mark nobody shall wait for it
        return marked();
      }
      marked();
      await waitPromise(LONGEST);
    };
    // Not before its lock: somebody might just have read there that they have to wait for it
    const forget = () => {
      if (markHere(name) === number) localStorage.removeItem(key);
    };
    locks.request(`${MARK}${name} ${number}`, hold).then(forget).catch(marked);
  });
}

async function latestMark(locks: LockManager, name: string): Promise<number> {
  const start = `${MARK}${name} `;
  // Pages that are about to close get no answer
  const { held = [] } = await locks.query().catch((): LockManagerSnapshot => ({}));
  const marks = held.flatMap(({ name: other = "" }) =>
    other.startsWith(start) ? Number(other.slice(start.length)) : [],
  );
  return Math.max(0, ...marks.filter(Number.isFinite));
}

/** Pages that were closed too soon have left their marks. */
function sweep(): void {
  isSwept = true;
  try {
    for (const key of Object.keys(localStorage))
      if (key.startsWith(MARK) && Math.abs(Date.now() - Number(localStorage.getItem(key))) > HOUR)
        localStorage.removeItem(key);
  } catch {
    // Where nothing may be stored nothing is left
  }
}

function markHere(name: string): number {
  try {
    return Number(localStorage.getItem(keyOf(name)));
  } catch {
    return Infinity;
  }
}

/** Milliseconds that somebody has for storing what they wrote last. Who doesn't answer by then sleeps. */
const PATIENCE = 1000;

/**
 * What one editor at a time may write, in whatever window it stands. Whoever opens it takes the turn from who had it, and finds all that was
 * stored until then.
 */
export class Turn {
  readonly #name: string;
  readonly #lost: () => unknown;
  /** The browser's name for the window that has the turn. */
  #window: string | undefined;
  #isOver = false;
  #release = () => {};
  readonly #released = new Promise<void>((release) => (this.#release = release));

  private constructor(name: string, lost: () => unknown) {
    this.#name = name;
    this.#lost = lost;
  }

  /**
   * Waits while somebody goes on `undisturbed`; who doesn't wait any more by then takes nothing from anybody. `lost` is called when somebody
   * else takes the turn; they wait until what it answers has settled.
   */
  static async take(name: string, lost: () => unknown, isWaiting = () => true): Promise<Turn> {
    const turn = new Turn(name, lost);
    await exclusively(doorOf(name), () => (isWaiting() ? turn.#take() : turn.end()));
    return turn;
  }

  get isOver(): boolean {
    return this.#isOver;
  }

  async #take(): Promise<void> {
    const { locks } = navigator as Partial<Navigator>;
    if (!locks) return;
    const hold = (begin: () => void, leave?: () => Promise<void>) => async () => {
      begin();
      await this.#released;
      await leave?.();
      await waitPromise(SEEN);
    };
    await new Promise<void>((begin) => {
      locks.request(this.#name, { steal: true }, hold(begin)).catch(() => {
        this.#lose();
        begin();
      });
    });
    // Nobody steals this one: it is free once all is stored
    const store = `${this.#name} stored`;
    const leave = () => mark(locks, store);
    const stored = new Promise<void>((begin) => void locks.request(store, hold(begin, leave)).catch(begin));
    await Promise.race([stored, waitPromise(PATIENCE)]);
    await seeAll(locks, store);
    this.#window = await this.#findWindow();
  }

  /** A window that has slept hears late that its turn is over. After this it knows. */
  async hear(): Promise<void> {
    if ((await this.#findWindow()) !== this.#window) this.#lose();
  }

  /** Nobody can take the turn before the work is done. Nothing is done when it is over already. */
  undisturbed(work: () => Promise<void>): Promise<void> {
    return exclusively(doorOf(this.#name), async () => {
      await this.hear();
      if (!this.#isOver) await work();
    });
  }

  end(): void {
    this.#isOver = true;
    this.#release();
  }

  #lose(): void {
    if (this.#isOver) return;
    this.#isOver = true;
    void Promise.resolve(this.#lost()).finally(this.#release);
  }

  async #findWindow(): Promise<string | undefined> {
    const { locks } = navigator as Partial<Navigator>;
    const { held } = (await locks?.query()) ?? {};
    return held?.find(({ name }) => name === this.#name)?.clientId;
  }
}

/** Whoever takes a turn goes through it, and so does who must not lose it. */
const doorOf = (name: string) => `${name} door`;
