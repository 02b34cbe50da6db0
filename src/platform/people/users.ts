/** Other people's accounts: profiles, names, covers, and whom to follow. */
import { safeUrl } from "../../base/safe-url";
import type { Application } from "../../frame/application";
import { addressOf, type pUserInfo } from "../../payloads/shown-profile";
import type { ShownAct } from "../../queue/action";

declare module "../../frame/services" {
  interface PlatformSdk {
    readonly users: Users;
  }
}

type App = Pick<
  Application,
  "Actions" | "api" | "boost" | "localization" | "map" | "meta" | "platform" | "sdk" | "zeltdisable" | "zsdk"
>;

const MENTION = /(^|\s)@\w+/g;
const RECOMMENDED = 15;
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

  /** The picture on top of somebody's page, or the empty text. */
  async getCover(address: string): Promise<string> {
    const { accSet } = this.#app.zsdk;
    await accSet.load(address);
    return safeUrl(accSet.get(address)?.cover, "media");
  }

  setCover(cover = ""): Promise<ShownAct> {
    return this.#set({ cover });
  }

  setMonetization(monetization: boolean): Promise<ShownAct> {
    return this.#set({ monetization });
  }

  /** Whether an account may earn here at all. */
  checkMonetizationOpportunity(address: string): boolean {
    const { zsdk, meta, boost, zeltdisable } = this.#app;
    const profile = address ? zsdk.userInfo.get(address) : undefined;
    const isTrusted = profile?.dev === true || zsdk.userInfo.getShortForm(address).real;
    return profile !== undefined && meta.network.monetization !== undefined && boost && !zeltdisable && isTrusted;
  }

  /** Whether it does: who never chose, does. */
  async checkMonetization(address: string): Promise<boolean> {
    if (!this.checkMonetizationOpportunity(address)) return false;
    const { accSet } = this.#app.zsdk;
    await accSet.load(address);
    return accSet.get(address)?.monetization !== false;
  }

  /** Whether the address may still get first coins. */
  async checkFreeMoney(address: string): Promise<boolean> {
    if ((await this.getone(address))?.name) return false;
    return !(await this.#app.sdk.address.registration(address).catch(() => false));
  }

  /** The older way to first coins; signing up asks through the queue. */
  async requestFreeMoney(proxy?: string): Promise<boolean> {
    const { Actions, api, sdk } = this.#app;
    const account = Actions.getCurrentAccount();
    if (!account || !(await this.checkFreeMoney(account.address))) return false;
    const request = { address: account.address, captcha: sdk.captcha.done ?? "" };
    const { id } = await api.fetchauth("free/registration", request, proxy === undefined ? {} : { proxy });
    if (id) account.willChangeUnspentsCallback(id, proxy ?? "");
    return Boolean(id);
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

  /** Who has the name: an address, "tsrnsystem" for the names of the application's own pages, or nobody. */
  async nameExist(name: string, reload = false): Promise<string | undefined> {
    const isOwn = Object.values(this.#app.map).some(({ id, href }) => id === name || href === name);
    if (isOwn) return "tsrnsystem";
    return this.#app.zsdk.nameAddress.load(name, reload).catch(() => undefined);
  }

  /** What `write` makes of all mentions stands where the first one was. */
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

  /** People whom those follow who follow the reader's favourite. */
  async getRecommendedAccounts(): Promise<readonly { readonly address: string }[]> {
    const { api, localization, sdk } = this.#app;
    const favourite = await sdk.activity.getbestaddress();
    if (!favourite) return [];
    const parameters = [favourite, "", [], localization.key, RECOMMENDED] as const;
    const accounts: unknown = await api.rpc("getrecommendedaccountbyaddress", parameters).catch(() => []);
    if (!Array.isArray(accounts) || accounts.length === 0) return [];
    sdk.activity.allowRequestAfterFive = false;
    return accounts as readonly { readonly address: string }[];
  }

  /** The closer somebody is to the reader, the higher. */
  commonuserpoint(address: string, me: pUserInfo | undefined): number {
    return this.commonuserpoints(me)(address);
  }

  /** The same for many people at once: the reader's own lists, which may be long, are read through only here. */
  commonuserpoints(me: pUserInfo | undefined): (address: string) => number {
    const { zsdk, sdk } = this.#app;
    const [follows, followers] = [me?.subscribes, me?.subscribers].map((list) => new Set(list?.map(addressOf)));
    return (address) => {
      // Who looks for themselves shouldn't have to search
      if (address === me?.address) return Infinity;
      let points = 1;
      if (follows?.has(address)) points += 100;
      if (followers?.has(address)) points += 20;
      if (zsdk.userInfo.get(address)) points += 40;
      return (points * sdk.activity.points(address)) / 10;
    };
  }

  async #set(changes: Parameters<Application["sdk"]["user"]["accSetMy"]>[0]): Promise<ShownAct> {
    try {
      return await this.#app.sdk.user.accSetMy(changes);
    } catch (error) {
      this.#app.platform.errorHandler(error);
      throw error;
    }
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
