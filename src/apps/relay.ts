/**
 * Requests that the page makes for a frame: `{ type: "FETCH_REQUEST", requestId, request: { url, method, headers, body } }`. Bytes travel as
 * lists of numbers.
 */
import { CodedError } from "../base/coded-error";
import { waitPromise } from "../base/wait";
import type { Application } from "../frame/application";
import { record, text } from "../payloads/reading";
import type { Given } from "./action";
import { checkSize } from "./measuring";
import { MOST, Outside, pairsIn } from "./outgoing";

/** Bytes that are packed at once, so that the page can do other things between. */
const PIECE = 64 * 1024;

/** What goes wrong is part of the answer. */
export async function relay(
  app: Pick<Application, "meta" | "options">,
  id: string,
  { requestId, request: given }: Given,
  post: (answer: object) => void,
): Promise<void> {
  const request = record(given);
  const answer = { type: "FETCH_RESPONSE", requestId };
  try {
    checkSize(request["headers"]);
    const data = await Outside.of(app, id).ask({
      url: text(request["url"]),
      method: text(request["method"]) || undefined,
      headers: pairsIn(request, "headers"),
      body: bytesIn(request["body"]),
    });
    post({ ...answer, success: true, data: { ...data, body: await listOf(data.body) } });
  } catch (error) {
    post({ ...answer, success: false, error: error instanceof Error ? error.message : String(error) });
  }
}

/** Apps may also send the bytes as they are, which browsers carry much faster than lists. */
function bytesIn(body: unknown): Uint8Array<ArrayBuffer> | undefined {
  if (!Array.isArray(body) && !(body instanceof Uint8Array)) return undefined;
  // An empty list can say that it is endless
  if (body.length > MOST) throw new CodedError("request:toolarge");
  // Anything but a number would be written out first, however much it holds. Gaps count too: millions of them cost the app nothing
  if (Array.isArray(body)) for (const byte of body) if (typeof byte !== "number") throw new CodedError("request:body");
  return new Uint8Array(body as ArrayLike<number>);
}

/** A list that has grown travels ten times as fast as one that was made in its full length. */
async function listOf(bytes: Uint8Array): Promise<readonly number[]> {
  const list: number[] = [];
  for (let from = 0; from < bytes.length; from += PIECE) {
    if (from > 0) await waitPromise(0);
    for (const byte of bytes.subarray(from, from + PIECE)) list.push(byte);
  }
  return list;
}
