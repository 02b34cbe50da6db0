/**
 * Where apps run. A scope comes from strangers: it has to be a host with an optional port and nothing else, and never the client's own
 * site, where a frame could read the keys.
 */
import { CodedError } from "../base/coded-error";
import { isPrivateHost } from "../base/private-hosts";
import type { Application } from "../frame/application";

const SECURE = "https://";
/** What would lead a browser beyond the host, or write its name in a second way. */
const BEYOND = /[\s/\\?#@]|\.(?::|$)|^$/;

export class Sites {
  readonly #own: ReadonlySet<string>;
  /** The ending of hosts on this computer that have no certificate. Only the local test network has such apps. */
  readonly #local: string;
  /** On this computer or beside it, where the person works on an app of their own. */
  readonly #trusted = new Set<string>();

  constructor({ meta, options }: Pick<Application, "meta" | "options">) {
    const sites = [meta.url, meta.turl].flatMap((host) => (host ? [host, `www.${host}`] : []));
    this.#own = new Set([...sites.map((host) => hostOf(SECURE + host)), hostOf(options.address)]);
    this.#local = meta.localApps ? `.${meta.localApps}` : "";
  }

  /** Lets an author open what they work on, wherever that is. */
  trust(scope: string): void {
    this.#trusted.add(bare(scope));
  }

  /** Without a slash at its end. Fails where no app may be. */
  originOf(scope: string): string {
    const host = bare(scope);
    if (BEYOND.test(host)) throw new CodedError("missing:scope");
    const isLocal = this.#local !== "" && host.endsWith(this.#local);
    const address = `${isLocal ? "http://" : SECURE}${host}`;
    if (!URL.canParse(address)) throw new CodedError("missing:scope");
    const { hostname, host: read, origin } = new URL(address);
    const mayBePrivate = isLocal || this.#trusted.has(host);
    if (this.#own.has(read) || (isPrivateHost(hostname) && !mayBePrivate)) throw new CodedError("missing:scope");
    return origin;
  }

  isPlace(scope: string): boolean {
    try {
      return this.originOf(scope) !== "";
    } catch {
      return false;
    }
  }

  /** The path, as people read it, can't lead to another host. */
  addressOf(scope: string, path = ""): string {
    const origin = this.originOf(scope);
    const address = new URL(`${origin}/${path.replace(/^\/+/, "")}`);
    if (address.origin !== origin) throw new CodedError("missing:scope");
    return address.href;
  }

  /** Whether an address of another site lies on the app's own host. */
  has(scope: string, address: string): boolean {
    return /^https?:/i.test(address) && this.isPlace(scope) && hostOf(address) === hostOf(this.originOf(scope));
  }
}

/** Stored scopes may carry the scheme. */
function bare(scope: string): string {
  return scope
    .toLowerCase()
    .replace(/^https:\/\//, "")
    .replace(/\/$/, "");
}

function hostOf(address: string): string {
  return URL.canParse(address) ? new URL(address).host : "";
}
