/** Sends files and tells how far they have come, which `fetch` can't. Uploads of pictures and videos use it. */
import { CodedError } from "../base/coded-error";
import { announcedShell } from "./system";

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
/** The same for an upload without `progress`, which gives no sign of life before it is done. */
const BLIND_PATIENCE = 60_000;
/**
 * The same in the shells: there uploads go through a worker, and nobody hears how far they are. Browsers end it after
 * five minutes.
 */
const SHELL_PATIENCE = 240_000;

export interface Exchange extends Sending {
  readonly method?: "GET" | "POST" | "PUT" | "DELETE" | undefined;
}

export interface WholeAnswer {
  readonly status: number;
  readonly text: string;
  /** A header of the answer. Servers of other sites have to allow that it is read. */
  header(name: string): string | null;
}

/** Answers what the server says as JSON. Fails with its status, with "network", "garbage", or "cancel" once the signal has ended it. */
export async function send(url: string, body: FormData | URLSearchParams, options: Sending = {}): Promise<unknown> {
  const { status, text } = await exchange(url, body, options);
  if (status < 200 || status > 299) throw new CodedError(status);
  try {
    return JSON.parse(text);
  } catch {
    throw new CodedError("garbage");
  }
}

/** Answers whatever the server says, also a refusal. Fails only with "network" or "cancel". */
export function exchange(
  url: string,
  body: FormData | URLSearchParams | Blob | null,
  options: Exchange = {},
): Promise<WholeAnswer> {
  const { method = "POST", headers = {}, progress, signal } = options;
  return new Promise((resolve, reject) => {
    const request = new XMLHttpRequest();
    const fail = (code: string) => reject(new CodedError(code));
    if (signal?.aborted) return fail("cancel");
    const stop = () => request.abort();
    const watched = announcedShell() ? SHELL_PATIENCE : PATIENCE;
    let timer = setTimeout(stop, progress ? watched : BLIND_PATIENCE);
    const alive = () => {
      clearTimeout(timer);
      timer = setTimeout(stop, PATIENCE);
    };
    signal?.addEventListener("abort", stop, { once: true });
    request.addEventListener("loadend", () => {
      clearTimeout(timer);
      signal?.removeEventListener("abort", stop);
      const { status, responseText: text } = request;
      if (signal?.aborted) fail("cancel");
      else if (status === 0) fail("network");
      else resolve({ status, text, header: (name) => request.getResponseHeader(name) });
    });
    if (progress)
      request.upload.addEventListener("progress", ({ loaded, total }) => {
        alive();
        if (total > 0) progress(loaded / total);
      });
    request.addEventListener("progress", alive);
    request.open(method, url);
    for (const [name, value] of Object.entries(headers)) request.setRequestHeader(name, value);
    request.send(body);
  });
}
