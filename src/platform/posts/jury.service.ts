/** Moderators judge what others complain about. */
import { CodedError } from "../../base/coded-error";
import type { OnDemand } from "../../base/on-demand";
import type { Application } from "../../frame/application";
import type { JuryRecord } from "../../net/wire/records";
import { listOf } from "../../payloads/reading";
import type { Action } from "../../queue/action";
import type { JuryItem } from "../../records/requests";

declare module "../../frame/services" {
  interface PlatformSdk {
    readonly jury: OnDemand<JuryService>;
  }
}

type App = Pick<Application, "Actions" | "api" | "localization" | "platform" | "sdk" | "user" | "widgets" | "zsdk">;

/** More open cases than this are told as so many. */
const MOST = 1000;

export default class JuryService {
  readonly #app: App;

  constructor(app: App) {
    this.#app = app;
  }

  async getalljury(): Promise<readonly JuryRecord[]> {
    return listOf(await this.#app.api.rpc("getalljury"));
  }

  /** Never fails. */
  getjuryassigned(address: string): Promise<readonly JuryItem[]> {
    return this.#app.zsdk.jury.getjuryassigned(address).catch(() => []);
  }

  async getjurymoderators(id: string): Promise<readonly string[]> {
    return listOf(await this.#app.api.rpc("getjurymoderators", [id]));
  }

  /** Cases without those whose verdict is on its way. */
  async waiting(): Promise<readonly JuryItem[]> {
    const { user, sdk, zsdk } = this.#app;
    if (!(await user.isState()) || !sdk.user.isjury()) return [];
    const items = await this.getjuryassigned(user.address.value);
    return zsdk.jury.tempRemove(items, ({ s2 }, { id }) => s2.v === id);
  }

  async getcountforme(): Promise<number> {
    return Math.min((await this.waiting()).length, MOST);
  }

  /** Menus show the number of open cases. */
  async updatejurycount(): Promise<void> {
    const count = await this.getcountforme();
    this.#app.sdk.newmaterials.count("jury", count);
  }

  /** 1 when the thing breaks the rules, else 0. */
  async sendverdict(item: Pick<JuryItem, "id"> | undefined, verdict: 0 | 1 | undefined): Promise<Action> {
    const { Actions, platform, widgets, localization, zsdk } = this.#app;
    try {
      if (!item || verdict === undefined) throw new CodedError("network");
      const { ModVote: Vote } = await import("../../payloads/scores");
      const vote = new Vote();
      vote.s2.set(item.id);
      vote.i1.set(verdict);
      const action = await Actions.addActionAndSendIfCan(vote);
      widgets.successCheck();
      widgets.sitemessage(localization.e("juryvote_success"));
      zsdk.jury.clear();
      return action;
    } catch (error) {
      platform.errorHandler(error);
      throw error;
    }
  }
}
