/** What accounts may still do today. `limits.ts` says what that means for the person. */
import type { Application } from "../../frame/application";
import type { UserStateRecord } from "../../net/wire/records";
import { tell } from "../../page/listeners";
import type { LimitKey } from "./limits";

declare module "../../frame/services" {
  interface PlatformSdk {
    readonly ustate: UserStates;
  }
}

type App = Pick<Application, "user" | "zsdk">;

export type State = Partial<UserStateRecord>;

export class UserStates {
  readonly #app: App;
  /** Told when the own limits have changed. */
  readonly clbks = new Map<string, () => void>();

  constructor(app: App) {
    this.#app = app;
  }

  /** Never fails; accounts that aren't known are missing in the answer. */
  get = (addresses: string | readonly string[], update = false): Promise<ReadonlyMap<string, UserStateRecord>> =>
    this.#app.zsdk.userState.load(addresses, update).catch(() => new Map());

  /** The own one; nothing before the account is registered. */
  me = async (update = false): Promise<UserStateRecord | undefined> => {
    const { user } = this.#app;
    if (!(await user.isState())) return undefined;
    const address = user.address.value;
    return (await this.get(address, update)).get(address);
  };

  meUpdate(): Promise<UserStateRecord | undefined> {
    return this.me(true);
  }

  /** Notes that something was done; the network tells the truth later. */
  change(_address: string, key: LimitKey, count = 1): void {
    const { userState } = this.#app.zsdk;
    userState.change(this.#app.user.address.value, (state) => {
      const { remains, spent } = countsOf(state, key);
      Object.assign(state, { [`${key}_spent`]: (spent || 0) + count, [`${key}_unspent`]: (remains || 1) - count });
    });
    tell(this.clbks);
  }
}

/** Missing counts are no numbers: such a limit is neither low nor used up. */
export function countsOf(state: State, key: LimitKey): { remains: number; spent: number; limit: number } {
  const [remains, spent] = [Number(state[`${key}_unspent`]), Number(state[`${key}_spent`])];
  return { remains, spent, limit: remains + spent };
}
