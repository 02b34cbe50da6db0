/** Figures of a calculator that run to what they are now, each in its own time. */
interface Run {
  readonly from: number;
  readonly begin: number;
  readonly length: number;
}

/** Milliseconds. */
const [QUICKEST, SLOWEST] = [400, 1200];

export class RunningFigures<Id extends string> {
  readonly #target: (id: Id) => number;
  readonly #draw: () => void;
  #runs = new Map<Id, Run>();
  #isRunning = false;
  shown: Readonly<Record<Id, number>>;

  /** `draw` shows `shown`, frame by frame. */
  constructor(begin: Readonly<Record<Id, number>>, target: (id: Id) => number, draw: () => void) {
    this.shown = begin;
    this.#target = target;
    this.#draw = draw;
  }

  run(): void {
    const isCalm = matchMedia("(prefers-reduced-motion: reduce)").matches;
    const begin = performance.now();
    for (const id of Object.keys(this.shown) as Id[]) {
      const length = isCalm ? 0 : QUICKEST + Math.random() * (SLOWEST - QUICKEST);
      this.#runs.set(id, { from: this.shown[id], begin, length });
    }
    // The next drawing may have been prepared before somebody wrote the last letter, and would take it back
    if (this.#isRunning) this.#draw();
    else this.#step();
  }

  /** Called when its screen has ended. */
  stop(): void {
    this.#runs = new Map();
  }

  readonly #step = (): void => {
    const now = performance.now();
    const steps = [...this.#runs].map(([id, { begin, from, length }]) => {
      const part = length === 0 ? 1 : Math.min(1, (now - begin) / length);
      const target = this.#target(id);
      return [id, part === 1 ? target : from + (target - from) * part, part < 1] as const;
    });
    this.shown = { ...this.shown, ...Object.fromEntries(steps) };
    this.#draw();
    this.#isRunning = steps.some(([, , goesOn]) => goesOn);
    if (this.#isRunning) requestAnimationFrame(this.#step);
  };
}
