/** What else belongs to an address: its standing and limits, its settings, and whom it follows or blocks. */
import type { RecordOf } from "../payloads/payload";
import { listOf, record } from "../payloads/reading";
import { pSettings } from "../payloads/shown-account";
import type { Relation, RelationKey } from "../payloads/shown-profile";
import { isEmptyRecord } from "../net/failures";
import type { UserStateRecord } from "../net/wire/records";
import type { ShownAct } from "../queue/action";
import { Answers } from "./answers";
import type { RecordStoreHost } from "./host";
import { PendingActs } from "./records-of";
import { Shelf } from "./shelf";

const MINUTE = 60;

export class UserStates {
  readonly #host: RecordStoreHost;
  readonly #shelf: Shelf<UserStateRecord, UserStateRecord>;

  constructor(host: RecordStoreHost) {
    this.#host = host;
    this.#shelf = new Shelf(host, {
      kind: "userState",
      fresh: 5 * MINUTE,
      fetch: async (addresses) => {
        const records = await host.api.rpc("getuserstate", [addresses]);
        return new Map(listOf(records).map((state) => [state.address, state]));
      },
      read: (state) => state,
    });
  }

  get(address: string): UserStateRecord | undefined {
    return this.#shelf.get(address);
  }

  /** Nothing before the account is registered. */
  getmy(): UserStateRecord | undefined {
    return this.get(this.#host.address());
  }

  async load(addresses: string | readonly string[], update = false): Promise<ReadonlyMap<string, UserStateRecord>> {
    const ids = typeof addresses === "string" ? [addresses] : addresses;
    await this.#shelf.load(ids, { refresh: update });
    return new Map(
      ids.flatMap((address) => {
        const state = this.get(address);
        return state ? [[address, state] as const] : [];
      }),
    );
  }

  change(address: string, change: (state: UserStateRecord) => void): void {
    this.#shelf.change(address, change);
  }

  outdate(address: string): void {
    this.#shelf.outdate(address);
  }

  drop(address: string): void {
    this.#shelf.drop(address);
  }

  forget(): void {
    this.#shelf.forget();
  }
}

/** What accounts have set for everybody to see. */
export class AccountSettings {
  readonly #shelf: Shelf<pSettings>;
  readonly #acts: PendingActs<"accSet">;
  readonly #host: RecordStoreHost;

  constructor(host: RecordStoreHost) {
    this.#host = host;
    this.#acts = new PendingActs(host, "accSet");
    this.#shelf = new Shelf(host, {
      kind: "accSet",
      fresh: 10 * MINUTE,
      fetch: async (addresses) => {
        const ask = (address: string) => host.api.rpc("getaccountsetting", [address]);
        const records = addresses.map(async (address): Promise<[string, RecordOf]> => {
          let settings = await ask(address);
          // Whoever changes one of their settings sends all of them. If a server in trouble answered that there are
          // none, the others would be lost
          if (address === host.address() && isEmptyRecord(settings)) {
            await host.api.rpc("getnodeinfo");
            settings = await ask(address);
          }
          const d = typeof settings === "string" ? settings : record(settings)["d"];
          return [address, { d: d ?? "{}" }];
        });
        return new Map(await Promise.all(records));
      },
      read: (settings) => pSettings.from(settings),
    });
  }

  get(address: string): pSettings | undefined {
    const known = this.#shelf.get(address);
    if (address !== this.#host.address()) return known;
    return this.#acts.expected().at(-1) ?? known;
  }

  load(address: string, refresh = false): Promise<void> {
    return this.#shelf.load([address], { refresh });
  }

  settle(act: ShownAct): void {
    if (act.type !== "accSet") return;
    const settings = act.export();
    this.#shelf.put(act.actor, settings);
    void this.#shelf.keep(new Map([[act.actor, settings]]));
  }

  forget(): void {
    this.#shelf.forget();
  }
}

/** One kind of relation, by whose it is. */
export class Relations {
  readonly #answers: Answers;
  readonly #ask: (address: string) => Promise<readonly Relation[]>;

  constructor({ cache, api }: RecordStoreHost, key: RelationKey) {
    const methods = {
      subscribes: "getusersubscribes",
      subscribers: "getusersubscribers",
      blocking: "getuserblockings",
    } as const;
    this.#answers = new Answers(cache, key, 5 * MINUTE);
    this.#ask = async (address) => {
      const list: readonly Relation[] = await api.rpc(methods[key], [address]);
      return listOf(list);
    };
  }

  load(address: string, reload = false): Promise<readonly Relation[]> {
    return this.#answers.request(() => this.#ask(address), address, { update: reload });
  }

  outdate(): void {
    this.#answers.outdate();
  }
}
