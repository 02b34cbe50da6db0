/** What is rarely asked about other people's accounts: covers, earnings, first coins, free names, and whom to follow. */
import { safeUrl } from "../../base/safe-url";
import type { Application } from "../../frame/application";
import { record } from "../../payloads/reading";
import type { ShownAct } from "../../queue/action";
import type { Users } from "./users";

type App = Pick<Application, "Actions" | "api" | "localization" | "map" | "platform" | "sdk" | "zsdk">;

const RECOMMENDED = 15;

export class UserQuestions {
  readonly #app: App;
  readonly #users: Users;

  constructor(app: App, users: Users) {
    this.#app = app;
    this.#users = users;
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

  /** Whether an account earns with its posts. If it has settings, but hasn't chosen this one, it does. */
  async checkMonetization(address: string): Promise<boolean> {
    if (!this.#users.checkMonetizationOpportunity(address)) return false;
    const { accSet } = this.#app.zsdk;
    await accSet.load(address);
    const choice = accSet.get(address)?.monetization;
    return choice === true || choice === "";
  }

  /** Whether the address may still get first coins. */
  async checkFreeMoney(address: string): Promise<boolean> {
    if ((await this.#users.getone(address))?.name) return false;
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

  /** Who has the name: an address, "tsrnsystem" for the names of the application's own pages, or nobody. */
  async nameExist(name: string, reload = false): Promise<string | undefined> {
    const isOwn = Object.values(this.#app.map).some(({ id, href }) => id === name || href === name);
    if (isOwn) return "tsrnsystem";
    return this.#app.zsdk.nameAddress.load(name, reload).catch(() => undefined);
  }

  /** People whom those follow who follow the reader's favourite. */
  async getRecommendedAccounts(): Promise<readonly { readonly address: string }[]> {
    const { api, localization, sdk } = this.#app;
    const favourite = await sdk.activity.getbestaddress();
    if (!favourite) return [];
    const parameters = [favourite, "", [], localization.key, RECOMMENDED] as const;
    const rpc = { ex: true, cache: true, locally: true, fastvideo: true };
    const answer: unknown = await api.rpc("getrecommendedaccountbyaddress", parameters, { rpc }).catch(() => []);
    // With `ex` the list may come inside a page, as those of feeds do
    const accounts = Array.isArray(answer) ? answer : record(answer)["contents"];
    if (!Array.isArray(accounts) || accounts.length === 0) return [];
    sdk.activity.allowRequestAfterFive = false;
    return accounts as readonly { readonly address: string }[];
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
