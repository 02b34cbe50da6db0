/** Other people's accounts: profiles and names. What is rarely asked about them stands in `user-questions.ts`. */
import type { OnDemand } from "../../base/on-demand";
import type { Application } from "../../frame/application";
import type { pUserInfo } from "../../payloads/shown-profile";
import type { UserQuestions } from "./user-questions";

declare module "../../frame/services" {
  interface PlatformSdk {
    readonly users: Users & OnDemand<UserQuestions>;
  }
}

type App = Pick<Application, "boost" | "meta" | "sdk" | "zeltdisable" | "zsdk">;

const MENTION = /(^|\s)@\w+/g;
const SHORTEST_ADDRESS = 26;

export class Users {
  readonly #app: App;
  /** Addresses by their names in lower case; search and memory add what they find. */
  readonly nameaddressstorage = new Map<string, string>();

  constructor(app: App) {
    this.#app = app;
  }

  get(addresses: string | readonly string[], light = false, reload = false): Promise<ReadonlyMap<string, pUserInfo>> {
    return this.#app.zsdk.userInfo.load(addresses, light, reload);
  }

  /** Nothing for who has no profile, and when it can't be loaded. */
  async getone(address: string, light = false, reload = false): Promise<pUserInfo | undefined> {
    const found = await this.get(address, light, reload).catch(() => undefined);
    return found?.get(address);
  }

  /** Whether an account may earn here at all. */
  checkMonetizationOpportunity(address: string): boolean {
    const { zsdk, meta, boost, zeltdisable } = this.#app;
    const profile = address ? zsdk.userInfo.get(address) : undefined;
    const isTrusted = profile?.dev === true || zsdk.userInfo.getShortForm(address).real;
    return profile !== undefined && meta.network.monetization !== undefined && boost && !zeltdisable && isTrusted;
  }

  /** Finds the account behind a name; an address is passed through. Nothing when the name is free. */
  addressByName = async (name: string): Promise<string | undefined> => {
    if (!name) return undefined;
    if (await isAddress(name)) return name;
    const wanted = name.toLowerCase();
    const { userInfo, nameAddress } = this.#app.zsdk;
    const isNamed = (profile: pUserInfo | undefined) => profile?.name.toLowerCase() === wanted;
    const own = userInfo.getmy();
    const known = isNamed(own) ? own : userInfo.findlocal(isNamed);
    return known?.address ?? this.nameaddressstorage.get(wanted) ?? nameAddress.load(wanted);
  };

  /** Replaces all mentions in a text. What `write` makes of them stands where the first one was. */
  replacePattern(text: string, write: (mentions: readonly string[]) => string): string {
    const mentions = text.match(MENTION);
    if (!mentions) return text;
    const written = write(mentions);
    let isFirst = true;
    return text.replace(MENTION, () => {
      const words = isFirst ? written : " ";
      isFirst = false;
      return words;
    });
  }
}

/** No name is as long as an address. */
async function isAddress(text: string): Promise<boolean> {
  if (text.length < SHORTEST_ADDRESS) return false;
  const { fromBase58Check } = await import("../../chain/address");
  try {
    fromBase58Check(text);
    return true;
  } catch {
    return false;
  }
}
