/** Tells whoever listens, by name. One listener that fails is reported and keeps neither the others nor the teller. */
export class Emitter<News extends { [Name in keyof News]: readonly unknown[] }> {
  readonly #listeners = new Map<keyof News, Set<(...news: never) => void>>();

  /** The answer stops the listening. */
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
