/** Sends files and tells how far they have come, which `fetch` can't. Uploads of pictures and videos use it. */
import { CodedError } from "../base/coded-error";

export interface Sending {
  readonly headers?: Readonly<Record<string, string>>;
  /**
   * Gets the part that has arrived, 0 to 1. The browser then asks the server first whether it may, so leave it out for servers that only
   * know plain forms.
   */
  readonly progress?: ((done: number) => void) | undefined;
  readonly signal?: AbortSignal | undefined;
}

/** Milliseconds without any sign of life. A slow upload may take as long as it needs. */
const PATIENCE = 40_000;
/** The same where nobody tells how far it is. */
const BLIND_PATIENCE = 60_000;

/** Answers what the server says as JSON. Fails with its status, with "network", "garbage", or "cancel" once the signal has ended it. */
export function send(url: string, body: FormData | URLSearchParams, options: Sending = {}): Promise<unknown> {
  const { headers = {}, progress, signal } = options;
  return new Promise((resolve, reject) => {
    const request = new XMLHttpRequest();
    const fail = (code: string | number) => reject(new CodedError(code));
    if (signal?.aborted) return fail("cancel");
    const stop = () => request.abort();
    let timer = setTimeout(stop, progress ? PATIENCE : BLIND_PATIENCE);
    const alive = () => {
      clearTimeout(timer);
      timer = setTimeout(stop, PATIENCE);
    };
    signal?.addEventListener("abort", stop, { once: true });
    request.addEventListener("loadend", () => {
      clearTimeout(timer);
      signal?.removeEventListener("abort", stop);
      if (signal?.aborted) fail("cancel");
      else if (request.status === 0) fail("network");
      else if (request.status < 200 || request.status > 299) fail(request.status);
      else
        try {
          resolve(JSON.parse(request.responseText));
        } catch {
          fail("garbage");
        }
    });
    if (progress)
      request.upload.addEventListener("progress", ({ loaded, total }) => {
        alive();
        if (total > 0) progress(loaded / total);
      });
    request.addEventListener("progress", alive);
    request.open("POST", url);
    for (const [name, value] of Object.entries(headers)) request.setRequestHeader(name, value);
    request.send(body);
  });
}
