/** Work that only one tab may do at a time, together with what it stores. The queue takes coins and orders that way. */
import { waitPromise } from "../base/wait";

/**
 * Browsers pass a lock on sooner than they show other tabs what its holder has stored. One in eight of the next holders
 * would read the old data and pay again, on a busy computer every third. So a turn ends with a mark: a number that is
 * stored after everything else. The name of a second lock says which number to expect, and the next tab waits until it
 * can read that.
 */
const MARK = "turn ";
const MARKS = /^(turn \S+) (\d+) (.*)$/s;
/**
 * Where this tab stores its marks. Each tab has a place of its own: in a shared one a tab that reads late would
 * overwrite a newer number.
 */
const KEY = MARK + Math.random().toString(36).slice(2);
const LONGEST = 10_000;
const LOOK = 50;
/**
 * Milliseconds after which other tabs usually see what was stored without a mark, because its tab closed too soon or
 * had no room for one.
 */
const SEEN = 100;
/** Milliseconds to wait for the mark of a tab that has closed. */
const GONE = 1000;
let latest = 0;
/** For each kind of work the function that gives up the lock with this tab's latest mark. */
const marks = new Map<string, () => void>();

/**
 * The browser's locks. Pages without a certificate have none, and can't encrypt either: no key is ever stored there.
 * Where the person forbids the page to store anything locks are denied, too. In both cases tabs don't wait for each
 * other.
 */
function findLocks(): LockManager | undefined {
  try {
    Reflect.get(globalThis, "localStorage");
  } catch {
    return undefined;
  }
  return (navigator as Partial<Navigator>).locks;
}

/** Does the work when no other tab is at work under this name. Settles as soon as it is done. */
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

/** The browser's list of locks. A page that is about to close doesn't get it: for that one it is empty. */
const look = (locks: LockManager) => locks.query().catch((): LockManagerSnapshot => ({}));

async function whoIsAhead(locks: LockManager, name: string): Promise<readonly LockInfo[]> {
  const { held = [], pending = [] } = await look(locks);
  return [...held, ...pending].filter((lock) => lock.name === name);
}

async function marksOf(locks: LockManager, name: string): Promise<readonly LockInfo[]> {
  const { held = [] } = await look(locks);
  return held.filter((lock) => MARKS.exec(lock.name ?? "")?.[3] === name);
}

/**
 * Waits until this tab can read what earlier holders of the lock have stored. `ahead` are those who had it, or waited
 * for it, when this tab asked. One of them without a mark was closed too soon.
 */
async function seeAll(locks: LockManager, name: string, ahead: readonly LockInfo[]): Promise<void> {
  const left = await marksOf(locks, name);
  if (!ahead.every(({ clientId }) => left.some((one) => one.clientId === clientId))) await waitPromise(SEEN);
  let end = performance.now() + LONGEST;
  while (!left.every(isSeen) && performance.now() < end) {
    await newsOrPause();
    const held = new Set((await marksOf(locks, name)).map((one) => one.name));
    // Tabs may close meanwhile. What they have stored still arrives, but other tabs may remove their marks before this
    // one has read them. So they are waited for only a moment
    if (left.every((one) => !held.has(one.name) || isSeen(one))) end = Math.min(end, performance.now() + GONE);
  }
}

function isSeen({ name = "" }: LockInfo): boolean {
  const [, key = "", number] = MARKS.exec(name) ?? [];
  return key === KEY || Number(localStorage.getItem(key)) >= Number(number);
}

/** Waits for another tab to store something, or for a moment. In a hidden tab that moment may take a minute. */
function newsOrPause(): Promise<unknown> {
  return new Promise((resolve) => {
    addEventListener("storage", resolve, { once: true, signal: AbortSignal.timeout(LOOK) });
    setTimeout(resolve, LOOK);
  });
}

/** Marks the end of a turn. Settles when other tabs can find out which number to wait for. */
function mark(locks: LockManager, name: string): Promise<void> {
  const number = (latest += 1);
  if (number === 1) {
    addEventListener("storage", restore);
    // This fails only where nothing may be stored, and there no marks are left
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

/**
 * Stores the latest number. Each turn gets its number after it has stored its data, so it doesn't matter which turn
 * comes here first.
 */
const writeMark = () => localStorage.setItem(KEY, String(latest));

/** Another tab may have cleared the whole storage while others still wait for this tab's mark: it is stored again. */
function restore(): void {
  if (marks.size > 0 && localStorage.getItem(KEY) === null) writeMark();
}

/** Removes the marks of tabs that were closed before they could do so. */
async function sweep(locks: LockManager): Promise<void> {
  const { held = [] } = await look(locks);
  const isNeeded = (key: string) => key === KEY || held.some(({ name }) => name?.startsWith(`${key} `));
  for (const key of Object.keys(localStorage)) if (key.startsWith(MARK) && !isNeeded(key)) localStorage.removeItem(key);
}

/**
 * Milliseconds for the editor that loses its turn to store what was written last. One that doesn't answer by then
 * sleeps.
 */
const PATIENCE = 1000;

/**
 * The right to write a text that only one editor may write at a time, in whatever tab it stands. An editor that opens
 * takes the turn from the one that had it, and finds all that was stored until then.
 */
export class Turn {
  readonly #name: string;
  readonly #lost: () => unknown;
  /** The browser's name for this tab, to see whether the turn is still here. */
  #tab: string | undefined;
  #isOver = false;
  #release = () => {};
  readonly #released = new Promise<void>((release) => (this.#release = release));

  private constructor(name: string, lost: () => unknown) {
    this.#name = name;
    this.#lost = lost;
  }

  /**
   * Takes the turn, but not while the editor that has it works `undisturbed`. If `isWaiting` says no by then, nothing
   * is taken. `lost` is called when another editor takes the turn from this one, which waits until the promise that
   * `lost` answers has settled.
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
    // The second lock is never stolen: the editor before gives it up once it has stored everything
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
    this.#tab = await this.#findTab();
  }

  /** Looks whether another tab has taken the turn. A tab that has slept hears of that late. */
  async hear(): Promise<void> {
    if ((await this.#findTab()) !== this.#tab) this.#lose();
  }

  /** While this work is done no other editor can take the turn. If it is over already, nothing is done. */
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

  async #findTab(): Promise<string | undefined> {
    const { held } = (await findLocks()?.query()) ?? {};
    return held?.find(({ name }) => name === this.#name)?.clientId;
  }
}

/** Name of a lock that editors hold while they take the turn, or while they must not lose it. */
const doorOf = (name: string) => `${name} door`;
