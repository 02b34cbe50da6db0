import { CodedError } from "./coded-error";

/**
 * Everything that has to be given back belongs to a scope: listeners, timers, observers, requests, child scopes.
 * A screen, a window, a service session and a player each own one; closing it releases all of them.
 */
export class Scope {
  readonly #controller = new AbortController();
  readonly #releases = new Set<() => void>();

  /** For `fetch`, `addEventListener` and whatever else takes an abort signal. */
  get signal(): AbortSignal {
    return this.#controller.signal;
  }

  get closed(): boolean {
    return this.signal.aborted;
  }

  /** How many things are held; tests use it to find leaks. */
  get size(): number {
    return this.#releases.size;
  }

  /**
   * Runs `release` when the scope closes, at once if it has closed already. The answer gives the thing back early:
   * it runs `release` now, and never a second time.
   */
  own(release: () => void): () => void {
    if (this.closed) {
      release();
      return () => {};
    }
    // A wrapper of its own, so that the same function can be registered twice
    const entry = () => {
      if (this.#releases.delete(entry)) release();
    };
    this.#releases.add(entry);
    return entry;
  }

  listen<Target extends EventTarget, Type extends EventTypes<Target>>(
    target: Target,
    type: Type,
    listener: (event: EventOf<Target, Type>) => void,
    options?: Omit<AddEventListenerOptions, "signal">,
  ): () => void;
  listen(
    target: EventTarget,
    type: string,
    listener: (event: Event) => void,
    options?: Omit<AddEventListenerOptions, "signal">,
  ): () => void;
  listen(
    target: EventTarget,
    type: string,
    listener: (event: never) => void,
    options?: Omit<AddEventListenerOptions, "signal">,
  ): () => void {
    if (this.closed) return () => {};
    target.addEventListener(type, listener as EventListener, options);
    return this.own(() => target.removeEventListener(type, listener as EventListener, options));
  }

  /** Adds a listener to one of the plain maps that hold them, under a key of its own. */
  hear<Listener>(listeners: Map<string, Listener>, listener: Listener): () => void {
    return this.register(listeners, `scope ${++heard}`, listener);
  }

  /** Puts a listener into a plain map under a given key and takes it out again, unless another has taken the place. */
  register<Key, Value>(map: Map<Key, Value>, key: Key, value: Value): () => void {
    if (this.closed) return () => {};
    map.set(key, value);
    return this.own(() => {
      if (map.get(key) === value) map.delete(key);
    });
  }

  timeout(action: () => void, milliseconds: number): () => void {
    if (this.closed) return () => {};
    const timer = setTimeout(() => {
      this.#releases.delete(release);
      action();
    }, milliseconds);
    const release = this.own(() => clearTimeout(timer));
    return release;
  }

  interval(action: () => void, milliseconds: number): () => void {
    if (this.closed) return () => {};
    const timer = setInterval(action, milliseconds);
    return this.own(() => clearInterval(timer));
  }

  /** Waits for an answer that nobody wants any more once the scope has closed; then it fails with "closed". */
  wait<Value>(work: Promise<Value> | Value): Promise<Value> {
    return new Promise((resolve, reject) => {
      const leave = this.own(() => reject(new CodedError("closed")));
      const settle = (end: () => void) => {
        end();
        leave();
      };
      Promise.resolve(work).then(
        (value) => settle(() => resolve(value)),
        (error: unknown) => settle(() => reject(error)),
      );
    });
  }

  /** A scope that closes with this one, or earlier by itself. */
  child(): Scope {
    const child = new Scope();
    const forget = this.own(() => child.close());
    child.signal.addEventListener("abort", forget, { once: true });
    return child;
  }

  /** Releases everything, the latest first. One release that fails does not keep the others. */
  close(): void {
    if (this.closed) return;
    this.#controller.abort();
    const failures: unknown[] = [];
    for (const release of [...this.#releases].toReversed()) {
      try {
        release();
      } catch (error) {
        failures.push(error);
      }
    }
    if (failures.length > 0) throw new AggregateError(failures, "Some things could not be given back");
  }
}

type Events<Target> = Target extends Window
  ? WindowEventMap
  : Target extends Document
    ? DocumentEventMap
    : Target extends HTMLElement
      ? HTMLElementEventMap
      : Target extends WebSocket
        ? WebSocketEventMap
        : Record<never, never>;
type EventTypes<Target> = keyof Events<Target> & string;
type EventOf<Target, Type extends EventTypes<Target>> = Events<Target>[Type];

let heard = 0;
