/**
 * One request of the film loader to a server. No size is believed: what arrives is counted, and whoever sends too much, the wrong part or
 * nothing for too long has failed.
 */
import type { Scope } from "../../base/scope";
import type { LoaderWorld, Timing } from "./contract";
import { lengthOf } from "./playlists";

/** Most bytes of a file that is asked for without a range. The length that a server names isn't believed. */
const MOST = 32 * 1024 * 1024;
const LOOK = 500;

export class LoadingError extends Error {
  override readonly name = "LoadingError";

  constructor(
    message: string,
    /** The answer's status; 0 where there was none. */
    readonly status = 0,
    readonly isTimeout = false,
  ) {
    super(message);
  }
}

export interface Progress {
  readonly start: number;
  /** When the first byte came; 0 before it. */
  readonly first: number;
  readonly loaded: number;
  readonly total: number;
}

export interface Wanted {
  readonly url: string;
  readonly range?: string | undefined;
  /** Continues from here, if the server can. */
  readonly from?: number | undefined;
  readonly cache?: RequestCache | undefined;
  readonly priority?: RequestPriority | undefined;
  /** Whether a server that has been quiet for so long, and at work for so long, has failed. */
  readonly hasFailed: (quiet: number, whole: number, hasBegun: boolean) => boolean;
  readonly heard?: (bytes: number, progress: Progress) => void;
}

export interface Answer {
  readonly url: string;
  readonly status: number;
  readonly data: ArrayBuffer;
  readonly timing: Timing;
}

export async function request(world: LoaderWorld, wanted: Wanted, owner: Scope): Promise<Answer> {
  const asking = owner.child();
  const { now } = world;
  const arrived: Arrived = { start: now(), first: 0, last: now(), loaded: 0, isWhole: false };
  const sending = new AbortController();
  asking.own(() => {
    if (!arrived.isWhole) sending.abort();
  });
  let isLate = false;
  asking.interval(() => {
    if (!wanted.hasFailed(now() - arrived.last, now() - arrived.start, arrived.first > 0)) return;
    isLate = true;
    asking.close();
  }, LOOK);
  try {
    return await asking.wait(read(world, wanted, arrived, sending));
  } catch (error) {
    if (isLate) throw new LoadingError("The server doesn't answer", 0, true);
    if (owner.closed || error instanceof LoadingError) throw error;
    // What Chromium says of a server that it didn't reach
    const isRefused = error instanceof Error && error.message === "Failed to fetch";
    throw new LoadingError(isRefused ? "FETCH_FAILED" : "NETWORK_ERROR");
  } finally {
    asking.close();
  }
}

interface Arrived {
  readonly start: number;
  first: number;
  last: number;
  loaded: number;
  isWhole: boolean;
}

async function read(
  { fetch, now }: LoaderWorld,
  { url, range, from, cache, priority, heard }: Wanted,
  arrived: Arrived,
  sending: AbortController,
): Promise<Answer> {
  const asked = range ?? (from ? `bytes=${from}-` : undefined);
  const answer = await fetch(url, {
    signal: sending.signal,
    credentials: "same-origin",
    ...(asked && { headers: { range: asked } }),
    ...(cache && { cache }),
    ...(priority && { priority }),
  });
  const { status } = answer;
  if (!answer.ok) throw new LoadingError(`Segment failure with HTTP code ${status}`, status);
  if (range && status !== 206) throw new LoadingError("The server sends more than it was asked for", status);
  const named = lengthOf(range);
  const total = named ?? (Number(answer.headers.get("content-length")) || 0);
  const parts: Uint8Array[] = [];
  const reader = (answer.body ?? new Blob([await answer.arrayBuffer()]).stream()).getReader();
  while (!arrived.isWhole) {
    const { done, value } = await reader.read();
    if (value?.length) {
      arrived.last = now();
      arrived.first ||= arrived.last;
      arrived.loaded += value.length;
      if (arrived.loaded > (named ?? MOST)) throw new LoadingError("The server sends too much", status);
      parts.push(value);
      const { start, first, loaded } = arrived;
      heard?.(value.length, { start, first, loaded, total });
    }
    arrived.isWhole = done || arrived.loaded === named;
    // All bytes are here, and the picture needn't wait for the end of the stream, which comes a moment later. A server
    // that sends more instead is cut off
    if (!done && arrived.isWhole)
      reader.read().then(
        (more) => more.done || sending.abort(),
        () => {},
      );
  }
  const { start, first, last, loaded } = arrived;
  if (named !== undefined && loaded < named) throw new LoadingError("The server has sent too little", status);
  return { url: answer.url || url, status, data: joined(parts), timing: { start, first: first || last, end: last } };
}

export function joined(parts: readonly Uint8Array[]): ArrayBuffer {
  const whole = new Uint8Array(parts.reduce((length, part) => length + part.length, 0));
  let place = 0;
  for (const part of parts) {
    whole.set(part, place);
    place += part.length;
  }
  return whole.buffer;
}
