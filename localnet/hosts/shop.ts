/** A shop that takes coins: works out what the shipping costs, checks each payment on the chain, and lets people sign in. */
import { sha256 } from "@noble/hashes/sha2.js";
import { secp256k1 } from "@noble/curves/secp256k1.js";
import { hexToBytes, utf8ToBytes } from "@noble/hashes/utils.js";
import { hexEncode } from "../../src/base/hex-text";
import { addressOf } from "../../src/identity/keys";
import type { World } from "../contract";
import type { HostFile } from "../hosts";
import { Faults } from "../proxy/faults";
import { shopPage } from "../shop-page";
import { LocalServer, type Question, type Reply } from "../server";

declare module "../hosts" {
  interface Hosts {
    readonly shop: Shop;
  }
}

/** How far its port lies behind the application's. */
const PLACE = 8;
/** Milliseconds in which a signature counts. */
const FRESH = 360_000;

type Path = "shipping" | "paid" | "in";

export interface Sale {
  readonly tx: string;
  readonly order?: string;
  readonly email?: string;
  readonly shipment?: Readonly<Record<string, string>>;
  readonly account?: string;
}

export class Shop extends LocalServer {
  readonly faults = new Faults<Path>();
  /** What the application has told it. */
  readonly sales: Sale[] = [];
  readonly asked: unknown[] = [];
  readonly guests: string[] = [];
  readonly #world: () => World;

  constructor(world: () => World) {
    super();
    this.#world = world;
  }

  address(path: Path): string {
    return `http://localhost:${this.port}/${path}`;
  }

  protected answer({ path, body, query }: Question): Reply {
    if (path === "") {
      const named = query.get("app") ?? "";
      const app = /^[\w.:/-]+$/.test(named) ? named : `localhost:${this.port - PLACE}/tessarine`;
      const baker = this.#world().people.find(({ name }) => name === "Marta Lindqvist");
      return { status: 200, body: shopPage(app, (name) => this.address(name), baker?.address ?? "") };
    }
    const said = JSON.parse(body.toString() || "{}") as Record<string, unknown>;
    if (path === "shipping") {
      this.asked.push(said);
      return { status: 200, body: { value: 2.5 } };
    }
    if (path === "paid") {
      const sale = said as unknown as Sale;
      // Fails when the chain doesn't know the payment
      this.#world().chain.transaction(sale.tx);
      this.sales.push(sale);
      return { status: 200, body: { thanks: true } };
    }
    if (path === "in") return this.#letIn(said["signature"] as Signature);
    return { status: 404 };
  }

  /**
   * Checks who signs in. Anybody can sign with a key of their own, or hand on a signature that was meant for another
   * site or made long ago.
   */
  #letIn({ nonce, signature, pubkey, address }: Signature): Reply {
    const digest = sha256(utf8ToBytes(nonce));
    const [, date = "", asked] = /^date=([^,]+),.*s=(\w+)$/.exec(nonce) ?? [];
    const isFresh = Math.abs(Date.now() - Date.parse(date)) < FRESH;
    const isMeant = isFresh && asked === hexEncode("auth:localhost") && addressOf(hexToBytes(pubkey)) === address;
    const isTheirs = secp256k1.verify(hexToBytes(signature), digest, hexToBytes(pubkey), {
      prehash: false,
      lowS: false,
    });
    if (!isMeant || !isTheirs) return this.refuse("signature");
    this.guests.push(address);
    return { status: 200, body: { redirect: true } };
  }

  protected refuse(error: number | string): Reply {
    return { status: 400, body: { error } };
  }
}

interface Signature {
  readonly nonce: string;
  readonly signature: string;
  readonly pubkey: string;
  readonly address: string;
}

export default {
  place: PLACE,
  open: ({ world }) => new Shop(world),
} satisfies HostFile<"shop">;
