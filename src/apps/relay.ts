/**
 * Requests that the page makes for a frame: `{ type: "FETCH_REQUEST", requestId, request: { url, method, headers, body } }`. Bytes travel as
 * lists of numbers.
 */
import type { Application } from "../frame/application";
import { record, text } from "../payloads/reading";
import type { Given } from "./action";
import { Outside, pairsIn } from "./outgoing";

/** Never fails: what goes wrong is part of the answer. `send` makes and posts it, which takes long for large ones. */
export async function relay(
  app: Pick<Application, "meta" | "options">,
  id: string,
  { requestId, request: given }: Given,
  send: (make: () => object) => void,
): Promise<void> {
  const request = record(given);
  const { body } = request;
  const answer = { type: "FETCH_RESPONSE", requestId };
  try {
    const data = await Outside.of(app, id).ask({
      url: text(request["url"]),
      method: text(request["method"]) || undefined,
      headers: pairsIn(request, "headers"),
      ...(Array.isArray(body) && { body: new Uint8Array(body as number[]) }),
    });
    // Several times as fast as to go through them
    const list = () => Array.prototype.slice.call(data.body) as number[];
    send(() => ({ ...answer, success: true, data: { ...data, body: list() } }));
  } catch (error) {
    send(() => ({ ...answer, success: false, error: error instanceof Error ? error.message : String(error) }));
  }
}
