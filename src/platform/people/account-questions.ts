/**
 * What is rarely asked about one's own account: whether a visitor wants one, and what it has earned and done so far.
 */
import { COIN } from "../../base/amounts";
import { retry } from "../../base/polling";
import type { Application } from "../../frame/application";
import { siteOf } from "../../frame/links";
import { listOf } from "../../payloads/reading";
import type { Entrance, SignUpQuestion } from "./account";

type App = Pick<
  Application,
  "api" | "localization" | "meta" | "nav" | "options" | "platform" | "ref" | "test" | "widgets" | "zsdk"
>;

/** The chain's height at which counting began. */
const COUNTED_SINCE = { main: 1_420_300, test: 302_900 };

export interface StatisticOptions {
  /** The last block that counts; without it the newest. */
  readonly height?: number;
  /** Only people who have commented so often. */
  readonly depth?: number;
}

export class AccountQuestions {
  readonly #app: App;

  constructor(app: App) {
    this.#app = app;
  }

  /** Leads visitors to an account, after a question if one is given. Answers whether they have one. */
  async signUp(question?: SignUpQuestion, postId?: string, entrance: Entrance = "registration"): Promise<boolean> {
    const app = this.#app;
    const { e } = app.localization;
    if (app.meta.embedded) {
      const page = postId ? "post" : "index";
      const parameters = new URLSearchParams({
        openapi: "true",
        ...(postId && { s: postId }),
        ...(app.ref && { ref: app.ref }),
      });
      window.open(`${siteOf(app.options)}/${page}?${parameters.toString()}`, "_blank", "noopener");
      return false;
    }
    if (question) {
      await app.localization.more("interface").catch(() => {});
      const { text = "stateactionDefault", success = "rcontinue", cancel = "dcancel" } = question;
      if (!(await app.widgets.ask(e(text), { btn1text: e(success), btn2text: e(cancel) }))) return false;
    }
    // The next screen says what an account is for, unless the question has just said it
    const options = { successHref: "_this", isForAct: question === undefined };
    const { api } = app.nav;
    const entering =
      entrance === "registration" ? api.ask(entrance, options) : api.ask(entrance, { ...options, fast: true });
    return Boolean(await entering.catch(() => undefined));
  }

  /** What posts and comments have brought, in coins. */
  async getaccountearning(address: string): Promise<Readonly<Record<string, number>>> {
    const ask = () => this.#app.api.rpc("getaccountearning", [address, 0, 1_627_534]);
    const [record] = listOf(await this.#app.zsdk.monetization.request(ask, address));
    const figures = Object.entries(record ?? {}).filter(([name]) => name !== "address");
    return Object.fromEntries(figures.map(([name, units]) => [name, Number(units) / COIN]));
  }

  async statistic(
    address: string,
    blocks: number,
    { height = 0, depth }: StatisticOptions = {},
  ): Promise<Readonly<Record<string, unknown>> | undefined> {
    const asked = [[address], height, blocks] as const;
    const records = await this.#app.api.rpc("getuserstatistic", depth === undefined ? asked : [...asked, depth]);
    return listOf(records).find((record) => record["address"] === address);
  }

  async mystatisticnov(me: string): Promise<Readonly<Record<string, unknown>> | undefined> {
    await retry(() => this.#app.platform.currentBlock > 0);
    const since = COUNTED_SINCE[this.#app.test ? "test" : "main"];
    return this.statistic(me, this.#app.platform.currentBlock - since);
  }
}
