/** A pause between attempts. */
export function waitPromise(time: number): Promise<void> {
  return new Promise((resolve) => setTimeout(resolve, time));
}
