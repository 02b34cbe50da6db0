/** Moderators judge what others complain about. */
import { CodedError, type ErrorCode } from "../../base/coded-error";
import type { OnDemand } from "../../base/on-demand";
import type { Application } from "../../frame/application";
import type { JuryRecord } from "../../net/wire/records";
import type { ActOf } from "../../payloads/acts";
import { listOf } from "../../payloads/reading";
import type { Action } from "../../queue/action";
import type { JuryItem } from "../../records/requests";
import { bringErrorTable } from "../session/errors";

declare module "../../frame/services" {
  interface PlatformSdk {
    readonly jury: OnDemand<JuryService>;
  }
}

type App = Pick<Application, "Actions" | "api" | "localization" | "platform" | "sdk" | "user" | "widgets" | "zsdk">;
type Vote = ActOf<"modVote">;

/** More open cases than this are told as so many. */
const MOST = 1000;

export default class JuryService {
  readonly #app: App;
  /** Cases whose verdict is being sent. */
  readonly #sending = new Set<string>();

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

  /** 1 when the thing breaks the rules, else 0. It can't be taken back, so each case gets one. */
  async sendverdict(item: Pick<JuryItem, "id"> | undefined, verdict: 0 | 1 | undefined): Promise<Action> {
    const { Actions, platform, user, widgets, localization, zsdk } = this.#app;
    const me = user.address.value;
    const id = item?.id ?? "";
    const isFirst = !this.#sending.has(id);
    try {
      if (!item || verdict === undefined) throw new CodedError("network");
      if (!isFirst) throw new CodedError("actions_alreadySending");
      this.#sending.add(id);
      const { ModVote: Vote } = await import("../../payloads/scores");
      if (zsdk.jury.expected(({ s2 }) => s2.v === id).length > 0) throw new CodedError("actions_alreadySending");
      const vote = new Vote();
      vote.s2.set(id);
      vote.i1.set(verdict);
      const action = await Actions.addActionAndSendIfCan(vote, undefined, me);
      widgets.successCheck();
      widgets.sitemessage(localization.e("juryvote_success"));
      zsdk.jury.clear();
      return action;
    } catch (error) {
      platform.errorHandler(error);
      throw error;
    } finally {
      if (isFirst) this.#sending.delete(id);
    }
  }

  /** The chain has refused a verdict. Whoever has just given it hears that from `sendverdict`; one that had to wait may be of an earlier visit. */
  async refused({ s2 }: Pick<Vote, "s2">, reason: ErrorCode): Promise<void> {
    if (this.#sending.has(s2.v)) return;
    const { localization, platform, widgets } = this.#app;
    bringErrorTable();
    await localization.more("interface").catch(() => {});
    const { e } = localization;
    widgets.sitemessage(e("labelled", { label: e("object_modVote"), value: platform.errorHandlerSimple(reason) }));
  }
}
