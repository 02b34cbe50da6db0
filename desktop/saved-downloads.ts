/** Fetches what is saved with a post. Servers send error pages, half a file or one without an end: none of it counts as what was wanted. */
import { text } from "node:stream/consumers";
import { CodedError } from "../src/base/coded-error";
import { PICTURE_START, pictureType } from "../src/base/picture-type";

const LARGEST_TEXT = 16 * 2 ** 20;
const LARGEST_PICTURE = 50 * 2 ** 20;
/** A file's ending, by the type of its picture. */
const ENDINGS: ReadonlyMap<string, string> = new Map([
  ["image/jpeg", "jpg"],
  ["image/png", "png"],
  ["image/gif", "gif"],
  ["image/webp", "webp"],
  ["image/avif", "avif"],
  ["image/svg+xml", "svg"],
]);
/** Client errors that pass: too slow, too early, too often. */
const PASSING: readonly number[] = [408, 425, 429];

/** Milliseconds between two looks at a silent server. */
const LOOK = 1000;
/** A server that is silent for so many looks is given up. */
const LOOKS = 20;

/** The type of a picture, by its file's ending. */
export const PICTURE_TYPES: ReadonlyMap<string, string> = new Map([...ENDINGS].map(([type, ending]) => [ending, type]));

/** How whoever wants a download ends or pauses it. */
export interface Waiting {
  readonly signal: AbortSignal;
  /** When paused, what is coming may still come, but a silent server is given up at once. */
  isPaused?(): boolean;
}

interface Answer {
  readonly response: Response;
  readonly patience: Patience;
}

/** Fails with "gone" for what its server doesn't have any more, and with "network" for what may come at another try. */
export async function fetchText(address: string, waiting: Waiting): Promise<string> {
  return text(bodyOf(await ask(address, waiting), LARGEST_TEXT));
}

/** Exactly these bytes of a file, both ends included. */
export async function* fetchRange(
  address: string,
  [first, last]: readonly [number, number],
  waiting: Waiting,
): AsyncGenerator<Uint8Array> {
  const answer = await ask(address, waiting, { range: `bytes=${first}-${last}` });
  const { headers, status } = answer.response;
  const range = headers.get("content-range");
  // A server that doesn't know ranges sends the film's beginning each time
  if (status !== 206 || (range && !range.startsWith(`bytes ${first}-${last}/`))) await refuse(answer);
  let size = 0;
  for await (const bytes of bodyOf(answer, last - first + 1)) {
    size += bytes.length;
    yield bytes;
  }
  if (size !== last - first + 1) throw new CodedError("network");
}

/** Fails also with "gone" for what the page couldn't show, and for what is larger than any picture; with "host" when nobody answers there. */
export async function fetchPicture(
  address: string,
  waiting: Waiting,
): Promise<{ readonly ending: string; readonly content: AsyncIterable<Uint8Array> }> {
  const answer = await ask(address, waiting, {}, "host");
  const rest = bodyOf(answer, LARGEST_PICTURE);
  let start = Buffer.of();
  while (start.length < PICTURE_START) {
    const { value: bytes } = await rest.next();
    if (!bytes) break;
    start = Buffer.concat([start, bytes]);
  }
  const ending = ENDINGS.get(pictureType(start) ?? "");
  if (!ending) {
    await rest.return(undefined);
    throw new CodedError("gone");
  }
  return { ending, content: joined(start, rest) };
}

async function* joined(start: Uint8Array, rest: AsyncIterable<Uint8Array>): AsyncGenerator<Uint8Array> {
  yield start;
  yield* rest;
}

async function ask(
  address: string,
  waiting: Waiting,
  headers: Record<string, string> = {},
  silent = "network",
): Promise<Answer> {
  // `fetch` would read other schemes, too. It follows no redirect to them
  if (!/^https?:\/\//i.test(address) || !URL.canParse(address)) throw new CodedError("gone");
  const patience = new Patience(waiting);
  const response = await patience.wait(fetch(address, { signal: patience.signal, headers })).catch((cause: unknown) => {
    throw new CodedError(silent, { cause });
  });
  const { ok, status } = response;
  const answer = { response, patience };
  if (!ok) await refuse(answer, status < 500 && !PASSING.includes(status) ? "gone" : "network");
  return answer;
}

async function refuse({ response }: Answer, code = "network"): Promise<never> {
  await response.body?.cancel().catch(() => {});
  throw new CodedError(code);
}

async function* bodyOf({ response, patience }: Answer, most: number): AsyncGenerator<Uint8Array> {
  const reader = response.body?.getReader();
  if (!reader) return;
  let size = 0;
  try {
    for (;;) {
      const { value: bytes } = await patience.wait(reader.read());
      if (!bytes) return;
      size += bytes.length;
      if (size > most) throw new CodedError("gone");
      yield bytes;
    }
  } catch (error) {
    throw error instanceof CodedError ? error : new CodedError("network", { cause: error });
  } finally {
    await reader.cancel().catch(() => {});
  }
}

/** Ends a request whose server says nothing more: its connection may stay open for ever. */
class Patience {
  readonly #waiting: Waiting;
  readonly #over = new AbortController();
  /** Ends the whole request. */
  readonly signal: AbortSignal;

  constructor(waiting: Waiting) {
    this.#waiting = waiting;
    this.signal = AbortSignal.any([waiting.signal, this.#over.signal]);
  }

  /** Waits for the server's next words, though not for ever. */
  async wait<Words>(words: Promise<Words>): Promise<Words> {
    let looks = 0;
    const look = setInterval(() => {
      looks += 1;
      if (looks === LOOKS || this.#waiting.isPaused?.()) this.#over.abort();
    }, LOOK);
    try {
      return await words;
    } finally {
      clearInterval(look);
    }
  }
}
