/** Tells everybody in a plain map of listeners. One that fails is reported and keeps neither the others nor the teller. */
export function tell<Words extends readonly unknown[]>(
  listeners: ReadonlyMap<string, (...words: Words) => void>,
  ...words: Words
): void {
  // Goes through a copy: listeners that restart their screen leave the map and come back during the round, and would be
  // called again and again
  for (const [key, listener] of Array.from(listeners)) {
    if (listeners.get(key) !== listener) continue;
    try {
      listener(...words);
    } catch (error) {
      reportError(error);
    }
  }
}
