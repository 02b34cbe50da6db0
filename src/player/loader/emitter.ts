/** Calls listeners by the name of an event. One that throws is reported; the other listeners and the caller go on. */
export class Emitter<News extends { [Name in keyof News]: readonly unknown[] }> {
  readonly #listeners = new Map<keyof News, Set<(...news: never) => void>>();

  /** Returns a function that stops the listening. */
  on<Name extends keyof News>(name: Name, listener: (...news: News[Name]) => void): () => void {
    const listeners = this.#listeners.get(name) ?? new Set();
    this.#listeners.set(name, listeners.add(listener));
    return () => void listeners.delete(listener);
  }

  protected raise<Name extends keyof News>(name: Name, ...news: News[Name]): void {
    for (const listener of Array.from(this.#listeners.get(name) ?? []))
      try {
        (listener as (...news: News[Name]) => void)(...news);
      } catch (error) {
        reportError(error);
      }
  }
}
