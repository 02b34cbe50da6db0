/** Boosts page by page, as they stood when the first one was asked for: those that are made meanwhile move nothing. */
import type { Application } from "../../frame/application";
import type { BoostRecord } from "../../net/wire/records";
import type { BoostsOptions, Direction } from "./options";

export interface Totals {
  readonly sent?: number;
  readonly received?: number;
  /** Coins. */
  readonly sentAmount?: number;
  readonly receivedAmount?: number;
}

export class Pages {
  readonly direction: Direction;
  readonly #app: Pick<Application, "sdk">;
  readonly #address: string;
  readonly #count: number;
  #height: number;
  #offset = 0;
  isWhole = false;
  totals: Totals = {};

  constructor(
    app: Pick<Application, "sdk">,
    { address = "", count = 20, direction = "both", topHeight = 0 }: BoostsOptions,
  ) {
    this.#app = app;
    this.#address = address;
    this.#count = count;
    this.#height = topHeight;
    this.direction = direction;
  }

  /** The next page. A failure changes nothing: the same page can be asked for again. */
  async next(): Promise<readonly BoostRecord[]> {
    const { totals = {}, height, boosts } = await this.#ask(this.direction, this.#count, this.#offset);
    this.#height ||= height;
    this.totals = totals;
    this.#offset += boosts.length;
    const { sent = 0, received = 0 } = totals;
    const all = { sent, received, both: sent + received }[this.direction];
    this.isWhole = boosts.length < this.#count || this.#offset >= all;
    return boosts;
  }

  /** How many boosts there are in all, whatever the list shows. */
  async summary(): Promise<Totals> {
    const { totals = {}, height } = await this.#ask("both", 1, 0);
    this.#height ||= height;
    return totals;
  }

  async #ask(direction: Direction, count: number, offset: number) {
    const asked = { address: this.#address, topHeight: this.#height, direction, count, offset };
    const answer = await this.#app.sdk.transactions.getboostsbyaddress(asked);
    const { boosts } = answer as Partial<typeof answer>;
    return { ...answer, totals: answer.totals as Totals | undefined, boosts: Array.isArray(boosts) ? boosts : [] };
  }
}
