/**
 * The makers' exchange desk: other coins become ZELT there, or are given to the makers. Deals of the signed-in account are kept on the
 * device. Fails with "notavailable" when the desk doesn't take a coin, "empty" when it knows nothing, and else with "server".
 */
import { CodedError } from "../../base/coded-error";
import type { OnDemand } from "../../base/on-demand";
import type { Application } from "../../frame/application";
import { toUrlEncoded } from "../../page/requests";
import { record, text } from "../../payloads/reading";
import { isDepositAddress } from "./deposit-addresses";

declare module "../../frame/services" {
  interface PlatformSdk {
    readonly exchanges: OnDemand<ExchangesService>;
  }
}

type App = Pick<Application, "deviceStorage" | "meta" | "user">;

export interface DealInfo {
  /** Where the other coins go. */
  readonly address: string;
  /** Milliseconds since 1970. */
  readonly time: number;
}

export interface Deal {
  /** In small letters. */
  readonly currency: string;
  /** The account that gets the ZELT. */
  readonly zeladdress: string;
  readonly info: DealInfo;
}

/** What the desk says of a single deposit. */
export interface DepositStatus {
  readonly status: string;
  /** Coins that have arrived. */
  readonly Amount?: number;
}

/** The same in a list. */
export interface DealStatus {
  readonly Address: string;
  readonly Status: string;
  readonly MinutesLeft: number;
}

/** By currency, receiver and deposit address. */
type Stored = Readonly<Record<string, Readonly<Record<string, Readonly<Record<string, DealInfo>>>>>>;

export default class ExchangesService {
  readonly #app: App;
  /** What was last heard of each deal. */
  readonly #info = new Map<string, DealStatus>();

  constructor(app: App) {
    this.#app = app;
  }

  // ---------- Deals on this device ----------

  /** The oldest first. */
  async get(): Promise<readonly Deal[]> {
    const deals = Object.entries(this.#stored).flatMap(([currency, receivers]) =>
      Object.entries(receivers).flatMap(([zeladdress, infos]) =>
        Object.values(infos).flatMap((info) => (info?.address ? { currency, zeladdress, info } : [])),
      ),
    );
    return deals.toSorted((one, other) => one.info.time - other.info.time);
  }

  async find(address: string): Promise<Deal | undefined> {
    return (await this.get()).find(({ info }) => info.address === address);
  }

  async info(address: string): Promise<DealStatus | undefined> {
    return this.#info.get(address);
  }

  async remove(currency: string, address: string): Promise<void> {
    const deals = await this.get();
    this.#keep(deals.filter((deal) => deal.currency !== currency || deal.info.address !== address));
  }

  /** Begins to buy ZELT for somebody. */
  async open(currency: string, zeladdress: string): Promise<Deal> {
    const address = await this.address(currency.toUpperCase());
    const deal = { currency: currency.toLowerCase(), zeladdress, info: { address, time: Date.now() } };
    this.#keep([...(await this.get()), deal]);
    return deal;
  }

  // ---------- The desk ----------

  /** A deposit address, which belongs to the signed-in account. */
  async address(currency: string): Promise<string> {
    const account = this.#app.user.address.value;
    const path = `donations/${encodeURIComponent(currency)}/${encodeURIComponent(account)}`;
    const words = (await this.#ask(path, (answer) => answer.text())).trim();
    if (words.includes("is not available at the moment")) throw new CodedError("notavailable");
    if (!isDepositAddress(currency, words)) throw new CodedError("empty");
    return words;
  }

  async status(currency: string, address: string): Promise<DepositStatus> {
    const path = `GetZELDealStatus?${toUrlEncoded({ currency, address })}`;
    const list = await this.#ask(path, (answer) => answer.json() as Promise<readonly DepositStatus[]>);
    if (!Array.isArray(list)) throw new CodedError("server");
    const [first] = list as readonly DepositStatus[];
    if (!first) throw new CodedError("empty");
    return first;
  }

  /** A letter to the makers. */
  async support(payload: Readonly<Record<string, string>>): Promise<string> {
    const headers = { "content-type": "application/json;charset=utf-8" };
    return this.#ask(`SupportTicket?${toUrlEncoded(payload)}`, (answer) => answer.text(), { method: "POST", headers });
  }

  /** Its time had run out; it begins anew. */
  async reactivate({ currency, address }: { currency: string; address: string }): Promise<DepositStatus> {
    await this.#post({ Action: "REACTIVATEZELDEAL", Currency: currency.toUpperCase(), Address: address });
    return this.status(currency, address);
  }

  /** Of these deals, or of all. */
  async statuses(deals?: readonly Deal[]): Promise<readonly DealStatus[]> {
    const list = (deals ?? (await this.get())).map(({ currency, info }) => ({
      Currency: currency.toUpperCase(),
      Address: info.address,
    }));
    const { Deal: found } = await this.#post({ Action: "GETZELDEALSTATUS", List: JSON.stringify(list) });
    if (!found) throw new CodedError("empty");
    const statuses = (Array.isArray(found) ? found : [found]) as readonly DealStatus[];
    for (const status of statuses) this.#info.set(status.Address, status);
    return statuses;
  }

  /** What a ZELT costs, by currencies in small letters. */
  async rates(): Promise<Readonly<Record<string, number>>> {
    const { Rate: rates = [] } = await this.#post({ Action: "GETZELRATES" });
    const entries = rates as readonly { readonly Currency: string; readonly Rate: number }[];
    return Object.fromEntries(entries.map(({ Currency, Rate }) => [Currency.toLowerCase(), Rate / 1e8]));
  }

  async #ask<Answer>(
    path: string,
    read: (answer: Response) => Promise<Answer>,
    request: RequestInit = {},
  ): Promise<Answer> {
    const { exchange } = this.#app.meta;
    if (!exchange) throw new CodedError("server");
    return send(`${exchange.api}/ZelShifter/${path}`, request, read);
  }

  async #post(form: Readonly<Record<string, string>>): Promise<Readonly<Record<string, unknown>>> {
    const { exchange } = this.#app.meta;
    if (!exchange) throw new CodedError("server");
    const headers = { "content-type": "application/x-www-form-urlencoded" };
    const request = { method: "POST", headers, body: toUrlEncoded(form) };
    return send(exchange.deals, request, async (answer) => {
      const whole = record(await answer.json());
      const fields = "root" in whole ? record(whole["root"]) : whole;
      const { Result, status, result, error } = fields;
      const outcome = text(Result) || text(status) || (result && !error ? "success" : "noresult");
      if (!/^(success|ok)$/i.test(outcome)) throw new CodedError(outcome);
      return fields;
    });
  }

  get #key(): string {
    return `${this.#app.user.address.value}exchanges2`;
  }

  /** Read each time: another tab may have opened a deal. */
  get #stored(): Stored {
    try {
      return (JSON.parse(this.#app.deviceStorage.getItem(this.#key) ?? "{}") as Stored | null) ?? {};
    } catch {
      return {};
    }
  }

  #keep(deals: readonly Deal[]): void {
    const stored: Record<string, Record<string, Record<string, DealInfo>>> = {};
    for (const { currency, zeladdress, info } of deals)
      ((stored[currency] ??= {})[zeladdress] ??= {})[info.address] = info;
    this.#app.deviceStorage.setItem(this.#key, JSON.stringify(stored));
  }
}

async function send<Answer>(
  address: string,
  request: RequestInit,
  read: (answer: Response) => Promise<Answer>,
): Promise<Answer> {
  try {
    const answer = await fetch(address, request);
    if (!answer.ok) throw new CodedError(answer.status);
    return await read(answer);
  } catch (cause) {
    throw new CodedError("server", { cause });
  }
}
