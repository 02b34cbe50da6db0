/** Which of the person's own limits are low, and what would raise them. */
import { COIN } from "../../base/amounts";
import type { Application } from "../../frame/application";
import type { TextKey } from "../../localization/texts";
import { countsOf, type State, type UserStates } from "./user-state";

type App = Pick<Application, "localization" | "shell"> & { readonly sdk: { readonly ustate: Pick<UserStates, "me"> } };

export interface Limit {
  readonly key: LimitKey;
  readonly vis: "scale";
  readonly name: string;
  bad(remains: number, limit: number): boolean;
}

const few = (most: number) => (remains: number) => remains <= most;
/** Low is the last one. Accounts that may do three a day or fewer would be warned all the time, so they never are. */
const last = (remains: number, limit: number) => limit > 3 && remains <= 1;

const LIMITS = {
  post: { text: "spc", bad: few(3) },
  video: { text: "spv", bad: last },
  audio: { text: "spa", bad: last },
  score: { text: "ssc", bad: few(7) },
  comment: { text: "ccc", bad: few(7) },
  comment_score: { text: "crc", bad: few(10) },
  complain: { text: "ccpl", bad: few(3) },
  article: { text: "artc", bad: last },
} as const satisfies Readonly<Record<string, { text: TextKey; bad: Limit["bad"] }>>;

export type LimitKey = keyof typeof LIMITS;
const KEYS = Object.keys(LIMITS) as readonly LimitKey[];

/** What somebody needs; amounts are in base units. */
export interface Requirements {
  readonly template?: "trial" | "video";
  readonly balance?: number;
  readonly reputation?: number;
  readonly trial?: boolean;
}
const TEMPLATES = {
  trial: { balance: 10 * COIN, reputation: 100, trial: true },
  video: { balance: 5 * COIN, reputation: 100, trial: true },
};

/** The first thing that is missing. */
export interface Advice {
  readonly balance?: true;
  readonly reputation?: true;
  readonly trial?: true;
  /** The applications for phones and computers need less. */
  readonly canuseapplacation?: boolean;
}

export class Limits {
  readonly #app: App;

  constructor(app: App) {
    this.#app = app;
  }

  metrics(): Readonly<Record<LimitKey, Limit>> {
    const { e } = this.#app.localization;
    const limits = KEYS.map((key): [LimitKey, Limit] => {
      const { text, bad } = LIMITS[key];
      return [key, { key, vis: "scale", name: e(text), bad }];
    });
    return Object.fromEntries(limits) as Record<LimitKey, Limit>;
  }

  haslowlimits(state: State = {}): readonly Limit[] {
    return Object.values(this.metrics()).filter(({ key, bad }) => {
      const { remains, limit } = countsOf(state, key);
      return bad(remains, limit);
    });
  }

  haszerolimits(state: State = {}): readonly Limit[] {
    return Object.values(this.metrics()).filter(({ key }) => countsOf(state, key).remains === 0);
  }

  async canincrease(needs: Requirements = {}): Promise<Advice> {
    const { balance = 0, reputation = 0, trial } = needs.template ? TEMPLATES[needs.template] : needs;
    const state: State = (await this.#app.sdk.ustate.me()) ?? {};
    const canuseapplacation = this.#app.shell.kind === "web";
    if ((state.balance ?? 0) < balance) return { balance: true, canuseapplacation };
    if ((state.reputation ?? 0) < reputation) return { reputation: true, canuseapplacation };
    return trial && !state.trial ? { trial } : {};
  }
}
