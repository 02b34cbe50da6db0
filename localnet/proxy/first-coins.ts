/** Gives newcomers the coins that their first acts cost. */
import type { ProxyPaths } from "../../src/net/wire/proxy";
import type { ChainNode } from "../contract";
import type { Captchas } from "./captchas";
import { Denial } from "./denial";

/** Enough for a few hundred acts. Clients split it, so that the second act needs not wait for the first. */
const GIFT = 100_000_000;

export class FirstCoins {
  readonly #chain: ChainNode;
  readonly #captchas: Captchas;
  readonly #gifts = new Map<string, string>();

  constructor(chain: ChainNode, captchas: Captchas) {
    this.#chain = chain;
    this.#captchas = captchas;
  }

  /** Answers the id of the payment. Only addresses without any coins get some, and each person asks for their own. */
  give({ address, captcha }: ProxyPaths["free/registration"]["data"], person: string): string {
    if (address !== person) throw new Denial("error");
    if (!this.#captchas.isSolved(captcha)) throw new Denial("captcha");
    if (this.#isOnItsWay(this.#gifts.get(address)) || this.#chain.unspent([address]).length > 0)
      throw new Denial("uniq");
    const txid = this.#chain.give(address, GIFT);
    this.#gifts.set(address, txid);
    return txid;
  }

  #isOnItsWay(txid: string | undefined): boolean {
    if (txid === undefined) return false;
    try {
      return this.#chain.transaction(txid).confirmations === 0;
    } catch {
      return false;
    }
  }
}
