/** Work that only one window may do at a time, together with what it stores. The queue takes coins and orders that way. */
import { waitPromise } from "../base/wait";

/**
 * A lock arrives in other windows sooner than what was stored before: one in eight of its next holders would read what was there, and pay again.
 * On a busy computer, or one that has just woken, it is every third. So each turn ends with a mark behind what it has stored. A lock names the
 * mark while others may not have seen it, and whoever is next waits for it.
 */
const MARK = "turn ";
const MARKS = /^(turn \S+) (\d+) (.*)$/s;
/** Each window's mark is a number that only this window writes: nobody overwrites it because they see it late. */
const KEY = MARK + Math.random().toString(36).slice(2);
const LONGEST = 10_000;
const LOOK = 50;
/** Milliseconds until others usually see what has no mark: its window was closed too soon, or there was no room for one. */
const SEEN = 100;
/** Milliseconds that the mark of a closed window may take. */
const GONE = 1000;
let latest = 0;
/** How to give up the locks that name this window's marks. */
const marks = new Map<string, () => void>();

/**
 * Pages without a certificate have none, and can't encrypt either: no key is ever stored there. Where the person forbids the page to store
 * anything locks are denied, too. In both cases everybody works at once.
 */
function findLocks(): LockManager | undefined {
  try {
    Reflect.get(globalThis, "localStorage");
  } catch {
    return undefined;
  }
  return (navigator as Partial<Navigator>).locks;
}

/** Answers as soon as the work is done. */
export function exclusively<Result>(name: string, work: () => Result | Promise<Result>): Promise<Result> {
  const locks = findLocks();
  if (!locks) return Promise.resolve().then(work);
  const ahead = whoIsAhead(locks, name);
  return new Promise((resolve, reject) => {
    const takeTurn = async () => {
      await seeAll(locks, name, await ahead);
      const result = Promise.resolve().then(work);
      result.then(resolve, reject);
      await result.catch(() => {});
      await mark(locks, name);
    };
    locks.request(name, takeTurn).catch(reject);
  });
}

/** Pages that are about to close get no answer. */
const look = (locks: LockManager) => locks.query().catch((): LockManagerSnapshot => ({}));

async function whoIsAhead(locks: LockManager, name: string): Promise<readonly LockInfo[]> {
  const { held = [], pending = [] } = await look(locks);
  return [...held, ...pending].filter((lock) => lock.name === name);
}

async function marksOf(locks: LockManager, name: string): Promise<readonly LockInfo[]> {
  const { held = [] } = await look(locks);
  return held.filter((lock) => MARKS.exec(lock.name ?? "")?.[3] === name);
}

/** `ahead` were there when this window asked for its turn. Whoever has left no mark was closed too soon. */
async function seeAll(locks: LockManager, name: string, ahead: readonly LockInfo[]): Promise<void> {
  const left = await marksOf(locks, name);
  if (!ahead.every(({ clientId }) => left.some((one) => one.clientId === clientId))) await waitPromise(SEEN);
  let end = performance.now() + LONGEST;
  while (!left.every(isSeen) && performance.now() < end) {
    await newsOrPause();
    const held = new Set((await marksOf(locks, name)).map((one) => one.name));
    // Some windows go meanwhile. What they have stored still arrives, but others may sweep their marks away before
    if (left.every((one) => !held.has(one.name) || isSeen(one))) end = Math.min(end, performance.now() + GONE);
  }
}

function isSeen({ name = "" }: LockInfo): boolean {
  const [, key = "", number] = MARKS.exec(name) ?? [];
  return key === KEY || Number(localStorage.getItem(key)) >= Number(number);
}

/** Until another window has stored something. In the background a page's own clock may wake it only once a minute. */
function newsOrPause(): Promise<unknown> {
  return new Promise((resolve) => {
    addEventListener("storage", resolve, { once: true, signal: AbortSignal.timeout(LOOK) });
    setTimeout(resolve, LOOK);
  });
}

/** Settles when others can find it. */
function mark(locks: LockManager, name: string): Promise<void> {
  const number = (latest += 1);
  if (number === 1) {
    addEventListener("storage", restore);
    // Where nothing may be stored nothing is left
    sweep(locks).catch(() => {});
  }
  return new Promise((marked) => {
    const hold = () =>
      new Promise<void>((forget) => {
        try {
          writeMark();
        } catch {
          setTimeout(marked, SEEN);
          return forget();
        }
        marks.get(name)?.();
        marks.set(name, forget);
        setTimeout(() => {
          if (marks.get(name) === forget) marks.delete(name);
          forget();
          if (marks.size === 0) localStorage.removeItem(KEY);
        }, LONGEST);
        marked();
      });
    locks.request(`${KEY} ${number} ${name}`, hold).catch(() => marked());
  });
}

/** All turns that have a number have stored what they had to, whichever of them comes here first. */
const writeMark = () => localStorage.setItem(KEY, String(latest));

/** Another window may have cleared all that is stored, while others wait for this mark. */
function restore(): void {
  if (marks.size > 0 && localStorage.getItem(KEY) === null) writeMark();
}

/** Windows that were closed too soon have left their marks. */
async function sweep(locks: LockManager): Promise<void> {
  const { held = [] } = await look(locks);
  const isNeeded = (key: string) => key === KEY || held.some(({ name }) => name?.startsWith(`${key} `));
  for (const key of Object.keys(localStorage)) if (key.startsWith(MARK) && !isNeeded(key)) localStorage.removeItem(key);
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
    const locks = findLocks();
    if (!locks) return;
    await new Promise<void>((begin) => {
      const hold = () => {
        begin();
        return this.#released;
      };
      locks.request(this.#name, { steal: true }, hold).catch(() => {
        this.#lose();
        begin();
      });
    });
    // Nobody steals this one: it is free once all is stored
    const store = `${this.#name} stored`;
    const ahead = whoIsAhead(locks, store);
    const stored = new Promise<void>((begin) => {
      const hold = async () => {
        begin();
        await this.#released;
        await mark(locks, store);
      };
      locks.request(store, hold).catch(begin);
    });
    await Promise.race([stored, waitPromise(PATIENCE)]);
    await seeAll(locks, store, await ahead);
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
    const { held } = (await findLocks()?.query()) ?? {};
    return held?.find(({ name }) => name === this.#name)?.clientId;
  }
}

/** Whoever takes a turn goes through it, and so does who must not lose it. */
const doorOf = (name: string) => `${name} door`;
