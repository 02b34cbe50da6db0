/** The proxy server and the node that the desktop can run on this computer: questions to them, what they report, and their settings for forms. */
import { deep } from "../../base/members";
import { CodedError } from "../../base/coded-error";
import type { OnDemand } from "../../base/on-demand";
import type { Application } from "../../frame/application";
import type { System16 } from "../../net/bridges";
import { createSystem16 } from "../../net/system16";
import type { Administration, Command } from "../../net/wire/administration";
import { tell } from "../../page/listeners";
import { GROUPS, PARAMETERS, type Described, type Served } from "./served-settings";

declare module "../../frame/services" {
  interface PlatformSdk {
    readonly system16: OnDemand<ThisComputer>;
  }
}

/** Something that can be set, with its words and its value. */
export interface Parameter extends Omit<Described, "label" | "text"> {
  readonly name: string;
  readonly text?: string;
}

interface Composed {
  /** The groups, in their order. */
  readonly c: readonly { readonly name: string; readonly options: Readonly<Record<string, Parameter>> }[];
  readonly o: Readonly<Record<string, Parameter>>;
}

type App = Pick<Application, "localization" | "shell" | "user">;

export default class ThisComputer {
  readonly #localization: App["localization"];
  readonly #bridge: System16 | undefined;
  readonly #listeners = new Map<string, (state: unknown, changed: boolean) => void>();
  #state: unknown = {};
  #known: string | undefined;

  constructor({ localization, shell: { channels }, user }: App) {
    this.#localization = localization;
    if (!channels) return;
    const signer = { signedIn: () => user.getstate() === 1, signature: () => user.signature() };
    this.#bridge = createSystem16(undefined, channels, signer);
    channels.listen("proxy-message-tick", (message) => this.#tick(message));
  }

  /** Fails outside the desktop. */
  async request<Name extends Command>(
    action: Name,
    data: Administration[Name]["data"],
  ): Promise<Administration[Name]["answer"]> {
    if (!this.#bridge) throw new CodedError("desktop");
    return this.#bridge.request(action, data);
  }

  /**
   * Tells the listener of this key what is reported from now on, and whether that differs from the report before.
   * Answers the last report.
   */
  async follow(key: string, listener: (state: unknown, changed: boolean) => void): Promise<unknown> {
    this.#listeners.set(key, listener);
    return this.#state;
  }

  async leave(key: string): Promise<void> {
    this.#listeners.delete(key);
  }

  /** All that can be set, in its groups, as `settings` have it or as it is at first. */
  async compose(of: Served, settings?: unknown): Promise<Composed> {
    await this.#localization.more("interface");
    const { e } = this.#localization;
    const parameters = Object.entries<Described>(PARAMETERS[of]).map(([key, { label, text, ...described }]) => {
      const value = deep(settings, described.dbId) ?? described.value;
      return [key, { ...described, name: e(label), value, ...(text && { text: e(text) }) }] as const;
    });
    const o = Object.fromEntries<Parameter>(parameters);
    const c = GROUPS[of].map(({ label, keys }) => ({
      name: e(label),
      options: Object.fromEntries(parameters.filter(([key]) => keys.includes(key))),
    }));
    return { c, o };
  }

  #tick(message: unknown): void {
    const text = JSON.stringify(message);
    const isChanged = text !== this.#known;
    this.#known = text;
    this.#state = deep(message, "data") ?? {};
    tell(this.#listeners, this.#state, isChanged);
  }
}
