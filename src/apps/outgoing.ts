/**
 * Requests that the client makes for mini-apps: the relay's, and signed ones. In browsers other sites decide who may
 * read them, but phones and the desktop know no such rule. So apps only reach what anybody on the network reaches: no
 * server of this computer or its neighbours, and never our own site.
 */
import { CodedError } from "../base/coded-error";
import { waitPromise } from "../base/wait";
import type { Application } from "../frame/application";
import { record } from "../payloads/reading";
import type { Given } from "./action";
import { bytesOf } from "./bytes";
import { Sites } from "./sites";

export interface OutsideRequest {
  readonly url: string;
  readonly method?: string | undefined;
  readonly headers?: Readonly<Record<string, string>> | undefined;
  readonly body?: string | Uint8Array<ArrayBuffer> | undefined;
}

export interface OutsideAnswer {
  readonly status: number;
  readonly statusText: string;
  readonly headers: Readonly<Record<string, string>>;
  readonly body: Uint8Array<ArrayBuffer>;
}

/** Bytes, each way; and all that an app gets and sends within `SPAN`, since the page stands still for a moment with each. */
export const MOST = 10 * 1024 * 1024;
/** Milliseconds. */
const SPAN = 10_000;
const AT_ONCE = 6;
/** Milliseconds, so that a server which never answers doesn't keep an app from all others. */
const PATIENCE = 60_000;

/** By the app's id, for as long as the client lives: a frame that is opened anew has no more at once. */
const known = new WeakMap<object, Map<string, Outside>>();

/** One for each app. */
export class Outside {
  readonly #app: Pick<Application, "meta" | "options">;
  readonly #waiting: (() => void)[] = [];
  #running = 0;
  /** When all bytes so far would have passed, with `MOST` of them in each `SPAN`. */
  #until = 0;

  constructor(app: Pick<Application, "meta" | "options">) {
    this.#app = app;
  }

  static of(app: Pick<Application, "meta" | "options">, id: string): Outside {
    const all = known.get(app) ?? new Map<string, Outside>();
    known.set(app, all);
    const outside = all.get(id) ?? new Outside(app);
    all.set(id, outside);
    return outside;
  }

  /** More than a few at once wait for their turn. */
  async ask({ url, method = "GET", headers = {}, body }: OutsideRequest): Promise<OutsideAnswer> {
    const { href } = outsideAddress(this.#app, url);
    const { size } = new Blob(body === undefined ? [] : [body]);
    if (size > MOST) throw new CodedError("request:toolarge");
    if (this.#running >= AT_ONCE) await new Promise<void>((resolve) => this.#waiting.push(resolve));
    else this.#running += 1;
    try {
      const answer = await fetch(href, {
        method,
        headers,
        ...(body !== undefined && { body }),
        credentials: "omit",
        referrerPolicy: "no-referrer",
        cache: "no-store",
        // A redirect could lead to this computer, and nobody tells where it leads
        redirect: "error",
        signal: AbortSignal.timeout(PATIENCE),
      });
      const { status, statusText } = answer;
      const got = await bytesOf(answer, MOST);
      await this.#pace(size + got.length);
      return { status, statusText, headers: Object.fromEntries(answer.headers), body: got };
    } finally {
      const next = this.#waiting.shift();
      if (next) next();
      else this.#running -= 1;
    }
  }

  async #pace(size: number): Promise<void> {
    const now = performance.now();
    this.#until = Math.max(now, this.#until) + (size / MOST) * SPAN;
    const early = this.#until - now - SPAN;
    if (early > 0) await waitPromise(early);
  }
}

/** Fails with "url:notallowed" where apps have no business. */
export function outsideAddress(app: Pick<Application, "meta" | "options">, address: string): URL {
  const url = URL.canParse(address) ? new URL(address) : undefined;
  if (!url || url.username || url.password || !isOutside(new Sites(app), url)) throw new CodedError("url:notallowed");
  return url;
}

function isOutside(sites: Sites, { host, hostname, origin }: URL): boolean {
  try {
    // A host can also be written with a dot at its end, and would then pass for another one
    return !hostname.endsWith(".") && sites.originOf(host) === origin;
  } catch {
    return false;
  }
}

/** Headers: texts by name. */
export function pairsIn(given: Given, name: string): Readonly<Record<string, string>> {
  const pairs = Object.entries(record(given[name])).filter(([, value]) => typeof value === "string");
  return Object.fromEntries(pairs) as Readonly<Record<string, string>>;
}
