/**
 * A secret comes out of a jumble of letters and digits, each at its place, in an order by chance. Blanks stand from the
 * beginning.
 */
import { randInt, shuffled } from "../../base/random";
import { waitPromise } from "../../base/wait";

const LETTERS = "0123456789abcdefghijklmnopqrstuvwxyz";
/** Milliseconds of a step, at least and at most. */
const STEP = { least: 1, most: 5 };

/** The texts to show, one after another; the last is the secret itself. */
export async function* revealed(secret: string): AsyncGenerator<string> {
  const isCalm = matchMedia("(prefers-reduced-motion: reduce)").matches;
  const order = shuffled(Array.from(secret, (_, place) => place));
  for (let percent = isCalm ? 100 : 0; percent <= 100; percent += 1) {
    yield covered(secret, order.slice(0, Math.round((secret.length * percent) / 100)));
    await waitPromise(randInt(STEP.least, STEP.most + 1));
  }
}

/** The secret with all letters covered, except those at the open places. */
export function covered(secret: string, open: readonly number[] = []): string {
  const places = new Set(open);
  return secret.replace(/[^ ]/g, (letter, place: number) =>
    places.has(place) ? letter : LETTERS.charAt(randInt(0, LETTERS.length)),
  );
}
