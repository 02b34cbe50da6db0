/**
 * The makers' exchange desk: takes other coins for ZELT, and as donations. A test plays the person who pays: `pay` brings coins to an
 * address, `expire` lets its time run out.
 */
import { sha256 } from "@noble/hashes/sha2.js";
import { bytesToHex, utf8ToBytes } from "@noble/hashes/utils.js";
import { toBase58Check } from "../../src/chain/address";
import type { ProjectConfig } from "../../src/page/configuration";
import type { World } from "../contract";
import type { HostFile } from "../hosts";
import { Faults } from "../proxy/faults";
import { formOf, LocalServer, type Question, type Reply } from "../server";

declare module "../hosts" {
  interface Hosts {
    readonly exchange: ExchangeDesk;
  }
}

interface Deal {
  readonly currency: string;
  readonly address: string;
  /** Who gets the ZELT. */
  readonly account: string;
  status: string;
  minutes: number;
  amount: number;
}

const API = "Shifter/ZelShifter/";
const FORMS = "Shop/AJAXMain.aspx";
/** Nobody's: coins would be lost there. */
const MONERO = `4${"Made2Look1ike4nAddress".repeat(5).slice(0, 94)}`;
const MINUTES = 180;
/** Prices of a ZELT, in hundred-millionths. */
const RATES = { BTC: 125, LTC: 91_000 } as const;
/** Version bytes of plain addresses; the others live on one network and look alike. Any other coin isn't taken here. */
const VERSIONS: Readonly<Record<string, number>> = {
  BTC: 0,
  BSV: 0,
  BCH: 0,
  LTC: 0x30,
  DOGE: 0x1e,
  DASH: 0x4c,
  TRX: 0x41,
  NEO: 0x17,
};
const TOKENS = ["ETH", "USDT", "BNB", "UNI", "DAI", "BAT"];

export class ExchangeDesk extends LocalServer {
  readonly faults = new Faults<string>();
  readonly deals: Deal[] = [];
  /** Letters to the makers. */
  readonly tickets: Readonly<Record<string, string>>[] = [];
  readonly #world: () => World;

  constructor(world: () => World) {
    super();
    this.#world = world;
  }

  get configuration(): ProjectConfig {
    const origin = `http://localhost:${this.port}/`;
    const [seller = "", zelt, ...supporters] = this.#world().people.map(({ address }) => address);
    return {
      exchange: { api: `${origin}Shifter`, deals: `${origin}${FORMS}`, seller },
      makers: { ...(zelt && { zelt }), monero: MONERO, supporters: supporters.slice(0, 12) },
    };
  }

  pay(address: string, amount: number): void {
    this.#change(address, { status: "ZELDELEVERED", amount, minutes: 0 });
  }

  expire(address: string): void {
    this.#change(address, { status: "EXPIREDAWAITINGFUNDS", minutes: 0 });
  }

  protected async answer(question: Question): Promise<Reply> {
    const { method, path, query } = question;
    if (path === FORMS) return this.#answerForm(await formOf(question));
    const [name = "", currency = "", account = ""] = path.startsWith(API) ? path.slice(API.length).split("/") : [];
    if (name === "donations") return this.#open(currency, account);
    if (name === "GetZELDealStatus") {
      const deals = this.deals.filter(({ address }) => address === query.get("address"));
      return { status: 200, body: deals.map(({ status, amount }) => ({ status, Amount: amount })) };
    }
    if (name === "SupportTicket" && method === "POST") {
      this.tickets.push(Object.fromEntries(query));
      return { status: 200, body: "OK" };
    }
    return { status: 404 };
  }

  #open(currency: string, account: string): Reply {
    const digest = sha256(utf8ToBytes(`${currency} ${account} ${this.deals.length} ${this.#world().clock()}`)).slice(
      0,
      20,
    );
    const version = VERSIONS[currency];
    const isToken = TOKENS.includes(currency);
    if (version === undefined && !isToken)
      return { status: 200, body: `The address for ${currency} is not available at the moment` };
    const address = isToken ? `0x${bytesToHex(digest)}` : toBase58Check(digest, version ?? 0);
    this.deals.push({ currency, address, account, status: "AWAITINGFUNDS", minutes: MINUTES, amount: 0 });
    return { status: 200, body: address };
  }

  #answerForm(form: FormData): Reply {
    const read = (name: string) => {
      const value = form.get(name);
      return typeof value === "string" ? value : "";
    };
    if (read("Action") === "GETZELRATES")
      return done({ Rate: Object.entries(RATES).map(([Currency, Rate]) => ({ Currency, Rate })) });
    if (read("Action") === "REACTIVATEZELDEAL") {
      this.#change(read("Address"), { status: "AWAITINGFUNDS", minutes: MINUTES });
      return done({ Answer: 1 });
    }
    if (read("Action") !== "GETZELDEALSTATUS") return this.refuse("Action");
    const asked = JSON.parse(read("List")) as readonly { readonly Address: string }[];
    const found = this.deals
      .filter(({ address }) => asked.some(({ Address }) => Address === address))
      .map(({ address, status, minutes }) => ({ Address: address, Status: status, MinutesLeft: minutes }));
    // A single deal comes as it is, not in a list
    return done(found.length === 0 ? {} : { Deal: found.length === 1 ? found[0] : found });
  }

  #change(address: string, news: Partial<Deal>): void {
    const deal = this.deals.find((one) => one.address === address);
    if (!deal) throw new Error(`Nobody has opened a deal at ${address}`);
    Object.assign(deal, news);
  }

  protected refuse(error: number | string): Reply {
    return { status: 200, body: { root: { Result: "Error", Error: error } } };
  }
}

function done(fields: object): Reply {
  return { status: 200, body: { root: { Result: "Success", ...fields } } };
}

export default {
  place: 7,
  open: ({ world }) => new ExchangeDesk(world),
} satisfies HostFile<"exchange">;
