/** Requests through the phone's own HTTP client, which knows no rules about other origins. */
import { CodedError } from "../base/coded-error";
import type { NativeHttp, ShellPlugins } from "../page/shell";
import { TIMED_OUT } from "./failures";
import type { Answer, Outgoing } from "./proxy-request";
import { roadTo, throughTor, torMode } from "./road";

/** The client's own words for a request that was aborted and for one that took too long. */
const ENDED = new Set([-8, -4]);

/** Goes directly or through Tor. With "proxy" it fails when it may not go at all: then nothing has been sent. */
export async function sendByRoad(
  http: NativeHttp,
  tor: ShellPlugins["tor"],
  request: Outgoing,
  milliseconds: number,
): Promise<Answer> {
  const road = await roadTo(request.url, tor);
  if (road === "none") throw new CodedError("proxy");
  // Whoever asks may have given up while the device slept
  request.signal.throwIfAborted();
  if (road === "direct") return sendNative(http, request, milliseconds);
  try {
    return await sendNative(http, { ...request, url: throughTor(request.url) }, milliseconds);
  } catch (error) {
    // Tor may have ended without a word. Who doesn't need it for everything isn't kept out by that
    const mayGoDirectly = request.onlyAsks && !(error instanceof CodedError) && torMode(tor) === "auto";
    if (!mayGoDirectly) throw error;
    return sendNative(http, request, milliseconds);
  }
}

export async function sendNative(http: NativeHttp, request: Outgoing, milliseconds: number): Promise<Answer> {
  const { url, method, headers, data, signal } = request;
  const timeout = Math.max(1, Math.ceil(milliseconds / 1000));
  const aborted = new Promise<never>((_, reject) => {
    signal.addEventListener("abort", () => reject(new CodedError(TIMED_OUT)), { once: true });
  });
  const sent = http.send(url, { method: method.toLowerCase(), headers, data, timeout, signal }).catch(readFailure);
  const { status = 0, data: body } = await Promise.race([sent, aborted]);
  return { status, read: () => parse(body) };
}

/** Some clients fail with the answer when a server refuses. */
function readFailure(failure: unknown): { readonly status: number; readonly data: unknown } {
  const { status = 0, error } = failure as { readonly status?: number; readonly error?: unknown };
  if (status > 0) return { status, data: error };
  throw ENDED.has(status) ? new CodedError(TIMED_OUT, { cause: failure }) : failure;
}

function parse(body: unknown): unknown {
  return typeof body === "object" && body !== null ? body : (JSON.parse(String(body)) as unknown);
}
