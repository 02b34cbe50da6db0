/**
 * The Tor of the desktop application, with the methods of the phone's plugin. It belongs to the proxy on the person's
 * own computer, and works only while the application doesn't use a server. The proxy knows how Tor is set, and the
 * desktop's process which addresses go through it.
 */
import { Shared } from "../base/async";
import { waitPromise } from "../base/wait";
import type { DesktopChannels } from "../page/desktop-channels";
import type { ShellPlugins } from "../page/shell";
import type { ProxyList } from "./proxy-list";
import { roadTo, TOR_QUESTION, torMode } from "./road";

/** Milliseconds for the process to answer. */
const PATIENCE = 1000;

export class DesktopTor implements NonNullable<ShellPlugins["tor"]> {
  readonly #api: Pick<ProxyList, "get" | "initIf">;
  readonly #channels: Pick<DesktopChannels, "ask">;
  readonly #asking = new Shared<string>();
  /** The mode that the own proxy has named last. */
  #own: string | undefined;
  #mode: string | undefined;

  constructor(api: Pick<ProxyList, "get" | "initIf">, channels: Pick<DesktopChannels, "ask">) {
    this.#api = api;
    this.#channels = channels;
  }

  /** As the last question has found it. */
  settings(): { torMode?: string } {
    return this.#mode ? { torMode: this.#mode } : {};
  }

  /**
   * Whether the desktop's process may ask servers. It does so directly, so where everything goes through Tor it may
   * not: they would see who wants something.
   */
  async letsProcessAsk(): Promise<boolean> {
    await roadTo(location.href, this);
    return !["always", "unknown"].includes(torMode(this));
  }

  async isUseWithTor(address: string): Promise<{ readonly redirect: boolean }> {
    await this.#api.initIf();
    if (!this.#api.get.current()?.direct) {
      this.#mode = "never";
      return { redirect: false };
    }
    // If the own proxy doesn't answer, what it said last holds
    this.#mode = this.#own;
    this.#mode = this.#own = await this.#asking.run("", () => this.#askOwnProxy());
    if (this.#mode === "always") return { redirect: true };
    const answer = this.#channels.ask?.(TOR_QUESTION, address);
    return { redirect: (await Promise.race([answer, waitPromise(PATIENCE)])) === true };
  }

  /** How Tor is set in the own proxy, which is asked even while the gateway is the current one. */
  async #askOwnProxy(): Promise<string> {
    const { tor } = (await this.#api.get.direct()?.get.info())?.info ?? {};
    if ([tor?.enabled, tor?.enabled3].includes("always")) return "always";
    return tor?.enabled3 === "neveruse" ? "never" : "auto";
  }
}
