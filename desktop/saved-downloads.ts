/** Fetches what is saved with a post. Servers send error pages, half a file or one without an end: none of it counts as what was wanted. */
import { text } from "node:stream/consumers";
import { CodedError } from "../src/base/coded-error";

const LARGEST_TEXT = 16 * 2 ** 20;
const LARGEST_PICTURE = 50 * 2 ** 20;
/** Those that the page can show, by the types that servers give them. */
const ENDINGS: ReadonlyMap<string, string> = new Map([
  // What some servers call the next one
  ["image/jpg", "jpg"],
  ["image/jpeg", "jpg"],
  ["image/png", "png"],
  ["image/gif", "gif"],
  ["image/webp", "webp"],
  ["image/avif", "avif"],
  ["image/svg+xml", "svg"],
]);
/** Client errors that pass: too slow, too early, too often. */
const PASSING: readonly number[] = [408, 425, 429];

/** By a file's ending. */
export const PICTURE_TYPES: ReadonlyMap<string, string> = new Map([...ENDINGS].map(([type, ending]) => [ending, type]));

/** Fails with "gone" for what its server doesn't have any more, and with "network" for what may come at another try. */
export async function fetchText(address: string, signal: AbortSignal): Promise<string> {
  return text(bodyOf(await ask(address, signal), LARGEST_TEXT));
}

/** Exactly these bytes of a file, both ends included. */
export async function* fetchRange(
  address: string,
  [first, last]: readonly [number, number],
  signal: AbortSignal,
): AsyncGenerator<Uint8Array> {
  const answer = await ask(address, signal, { range: `bytes=${first}-${last}` });
  const range = answer.headers.get("content-range");
  // Who doesn't know ranges sends the film's beginning each time
  if (answer.status !== 206 || (range && !range.startsWith(`bytes ${first}-${last}/`))) await refuse(answer);
  let size = 0;
  for await (const bytes of bodyOf(answer, last - first + 1)) {
    size += bytes.length;
    yield bytes;
  }
  if (size !== last - first + 1) throw new CodedError("network");
}

/** Fails also with "gone" for what the page couldn't show, and for what is larger than any picture. */
export async function fetchPicture(
  address: string,
  signal: AbortSignal,
): Promise<{ readonly ending: string; readonly content: AsyncIterable<Uint8Array> }> {
  const answer = await ask(address, signal);
  const [type = ""] = (answer.headers.get("content-type") ?? "").toLowerCase().split(";", 1);
  const ending = ENDINGS.get(type.trim());
  if (!ending) await refuse(answer, type.startsWith("image/") ? "gone" : "network");
  return { ending: ending ?? "", content: bodyOf(answer, LARGEST_PICTURE) };
}

async function ask(address: string, signal: AbortSignal, headers: Record<string, string> = {}): Promise<Response> {
  // `fetch` would read other schemes, too. It follows no redirect to them
  if (!/^https?:\/\//i.test(address) || !URL.canParse(address)) throw new CodedError("gone");
  const answer = await fetch(address, { signal, headers }).catch((cause: unknown) => {
    throw new CodedError("network", { cause });
  });
  const { ok, status } = answer;
  if (!ok) await refuse(answer, status < 500 && !PASSING.includes(status) ? "gone" : "network");
  return answer;
}

async function refuse(answer: Response, code = "network"): Promise<never> {
  await answer.body?.cancel().catch(() => {});
  throw new CodedError(code);
}

async function* bodyOf({ body }: Response, most: number): AsyncGenerator<Uint8Array> {
  let size = 0;
  try {
    for await (const bytes of body ?? []) {
      size += bytes.length;
      if (size > most) throw new CodedError("gone");
      yield bytes;
    }
  } catch (error) {
    throw error instanceof CodedError ? error : new CodedError("network", { cause: error });
  }
}
