/** The wallet that gives newcomers the coins which their first acts cost. */
import type { ProxyPaths } from "../../src/net/wire/proxy";
import { addressOfPrivateKey } from "../chain/wallets";
import { Refusal, type ChainNode } from "../contract";
import type { Captchas } from "./captchas";
import { Denial } from "./denial";
import type { Memory } from "./memory";

/** Enough for a few hundred acts. Clients split it, so that the second act needs not wait for the first. */
const GIFT = 100_000_000;

export class FirstCoins {
  readonly #chain: ChainNode;
  readonly #captchas: Captchas;
  readonly #memory: Memory;
  /** Payments that may still be on their way. */
  #paying = new Set<string>();

  constructor(chain: ChainNode, captchas: Captchas, memory: Memory) {
    this.#chain = chain;
    this.#captchas = captchas;
    this.#memory = memory;
  }

  /**
   * Answers the id of the payment. Only addresses without any coins get some, and each person asks for their own.
   * Whether they were paid before is looked up in the chain: this proxy may have forgotten it, or another one may have
   * paid them.
   */
  give({ address, captcha }: ProxyPaths["free/registration"]["data"], person: string): string {
    if (address !== person) throw new Denial("error");
    if (!this.#captchas.isSolved(captcha)) throw new Denial("captcha");
    const { addresses, hasKey } = this.#memory.now.wallet;
    const isPaid = addresses.some((wallet) => this.#chain.transfers(wallet, address, -1).length > 0);
    if (isPaid || this.#chain.unspent([address]).length > 0) throw new Denial("uniq");
    if (!hasKey) throw new Denial("error");
    try {
      const txid = this.#chain.give(address, GIFT, addresses.slice(-1));
      this.#paying.add(txid);
      return txid;
    } catch (error) {
      // The proxy's wallet has too few coins left
      throw error instanceof Refusal ? new Denial("error") : error;
    }
  }

  /** As the proxy reports it, with some figures as texts. */
  state(): Readonly<Record<string, unknown>> & { readonly ready: boolean; readonly unspents: number } {
    const { addresses, hasKey } = this.#memory.now.wallet;
    const address = addresses.at(-1) ?? "";
    const coins = this.#chain.unspent([address]);
    const balance = coins.reduce((sum, { amount }) => sum + amount, 0);
    this.#paying = new Set([...this.#paying].filter((txid) => this.#isWaiting(txid)));
    return {
      ready: hasKey && coins.length > 0,
      address,
      balance: balance.toFixed(8),
      unspents: coins.length,
      queue: this.#paying.size,
    };
  }

  /** Only the list of what is on its way is cleared: nobody is paid again for it. */
  forgetPayments(): void {
    this.#paying.clear();
  }

  setKey(name: string, key: string): void {
    this.#check(name);
    const next = addressOfPrivateKey(key);
    // The error repeats the key, as those of some real servers do: whoever shows errors has to be ready for it
    if (next === undefined) throw new Refusal(-5, `Invalid private key encoding: ${key}`);
    this.#memory.change({ wallet: { ...this.#memory.now.wallet, next } });
  }

  applyKey(name: string): void {
    this.#check(name);
    const { addresses, next } = this.#memory.now.wallet;
    if (next === undefined) throw new Denial("nokey");
    this.#memory.change({
      wallet: { addresses: [...addresses.filter((address) => address !== next), next], hasKey: true },
    });
  }

  removeKey(name: string): void {
    this.#check(name);
    this.#memory.change({ wallet: { addresses: this.#memory.now.wallet.addresses, hasKey: false } });
  }

  #check(name: string): void {
    if (name !== "registration") throw new Denial("nowallet");
  }

  #isWaiting(txid: string): boolean {
    try {
      return !this.#chain.transaction(txid).confirmations;
    } catch {
      return false;
    }
  }
}
