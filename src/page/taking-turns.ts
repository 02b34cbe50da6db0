/** Work that only one window may do at a time, together with what it stores. The queue takes coins and orders that way. */
import { waitPromise } from "../base/wait";

/**
 * Milliseconds until other windows surely see what was stored. A lock arrives there sooner: given up at once, one in eight of its next
 * holders still reads what was there before, and pays again. After 20 all have seen it.
 */
const SEEN = 100;

/**
 * Answers as soon as the work is done; whoever is next waits a little longer. Only pages without a certificate have no locks, and can't
 * encrypt either: there everybody works at once, and no key is ever stored.
 */
export function exclusively<Result>(name: string, work: () => Result | Promise<Result>): Promise<Result> {
  const { locks } = navigator as Partial<Navigator>;
  if (!locks) return Promise.resolve().then(work);
  return new Promise((resolve, reject) => {
    const takeTurn = async () => {
      const result = Promise.resolve().then(work);
      result.then(resolve, reject);
      await result.catch(() => {});
      await waitPromise(SEEN);
    };
    locks.request(name, takeTurn).catch(reject);
  });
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
    const hold = (begin: () => void) => async () => {
      begin();
      await this.#released;
      await waitPromise(SEEN);
    };
    await new Promise<void>((begin) => {
      locks.request(this.#name, { steal: true }, hold(begin)).catch(() => {
        this.#lose();
        begin();
      });
    });
    // Nobody steals this one: it is free once all is stored
    const stored = new Promise<void>((begin) => void locks.request(`${this.#name} stored`, hold(begin)).catch(begin));
    await Promise.race([stored, waitPromise(PATIENCE)]);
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
