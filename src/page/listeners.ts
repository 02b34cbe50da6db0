/** Tells everybody in a plain map of listeners. One that fails is reported and keeps neither the others nor the teller. */
export function tell<Words extends readonly unknown[]>(
  listeners: ReadonlyMap<string, (...words: Words) => void>,
  ...words: Words
): void {
  // From a copy: listeners that restart their screen leave and come back during the round
  for (const [key, listener] of Array.from(listeners)) {
    if (listeners.get(key) !== listener) continue;
    try {
      listener(...words);
    } catch (error) {
      reportError(error);
    }
  }
}
