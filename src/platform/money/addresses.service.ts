/**
 * The addresses of a person's wallet, beside the one of their account. They follow from the account's key by their number; how many there
 * are, and what they are called, is kept on the device so that nobody waits for them at the start.
 */
import { codeOf } from "../../base/coded-error";
import type { OnDemand } from "../../base/on-demand";
import { randInt } from "../../base/random";
import { waitPromise } from "../../base/wait";
import type { Application } from "../../frame/application";
import type { WalletAddress } from "../../identity/user";
import { isUnanswered, NetworkFailure, NODE_TROUBLE } from "../../net/failures";
import { listOf } from "../../payloads/reading";

declare module "../../frame/services" {
  interface PlatformSdk {
    readonly addresses: OnDemand<AddressesService>;
  }
}

type App = Pick<Application, "api" | "deviceStorage" | "user">;

/** So many are there from the beginning, and only they are offered for deposits. */
const FIRST = 10;
/** Nobody needs more, whatever the device says. */
const MOST = 1000;
const ALL = 9_999_999;
/** So many are worked out before the page gets a breath. */
const AT_ONCE = 5;

export default class AddressesService {
  readonly #app: App;
  /** The account whose addresses have been worked out since the start. */
  #provenAccount = "";

  constructor(app: App) {
    this.#app = app;
  }

  /** Lists them for who is signed in. */
  async init(): Promise<void> {
    const { deviceStorage, user } = this.#app;
    const account = user.address.value;
    if (!account) return;
    const stored = Number(deviceStorage.getItem(numberOf(account)) ?? FIRST);
    const count = Number.isInteger(stored) && stored >= 0 ? Math.min(stored, MOST) : FIRST;
    const known = textsOf(deviceStorage.getItem(placeOf(account)));
    this.#provenAccount = "";
    user.wallet = Array.from({ length: count }, (_, n) => this.#entry(n, known[n]));
    this.#keep();
  }

  /** For a payment that somebody shall send. What the device has kept is worked out again before anybody sees it. */
  async random(): Promise<string> {
    const { user } = this.#app;
    const count = Math.min(user.wallet.length, FIRST);
    return count === 0 ? this.add() : this.#proven(randInt(0, count - 1));
  }

  /**
   * Works them all out again before any is shown to be paid, or gets change: coins at a damaged address would be lost.
   */
  async prove(): Promise<void> {
    const { user } = this.#app;
    const account = user.address.value;
    if (this.#provenAccount === account) return;
    for (const n of user.wallet.keys()) {
      this.#proven(n);
      if (n % AT_ONCE === AT_ONCE - 1) await waitPromise(0);
      if (user.address.value !== account) return;
    }
    this.#provenAccount = account;
  }

  /** Adds the next address, after all that this tab and others have made. */
  async add(): Promise<string> {
    const { deviceStorage, user } = this.#app;
    const count = Math.min(Number(deviceStorage.getItem(numberOf(user.address.value))) || 0, MOST);
    let next: WalletAddress | undefined;
    do {
      next = user.walletAddress(user.wallet.length);
      if (!next) return "";
      user.wallet = [...user.wallet, next];
    } while (user.wallet.length <= count);
    this.#keep();
    return next.address;
  }

  /** Coins may lie at addresses that were made on another device. Answers whether there were some. */
  async lookFurther(): Promise<boolean> {
    const { api, user } = this.#app;
    const account = user.address.value;
    const { length } = user.wallet;
    if (length >= MOST) return false;
    const next = Array.from({ length: FIRST }, (_, n) => user.walletAddress(length + n)).filter(
      (one) => one !== undefined,
    );
    const answer = await api.rpc("txunspent", [next.map(({ address }) => address), 1, ALL]).catch((error: unknown) => {
      // Whoever has asked tries again when there is a node that has time
      if (isUnanswered(error) || NODE_TROUBLE.includes(codeOf(error))) throw new NetworkFailure(error);
      return [];
    });
    const last = next.findLastIndex(({ address }) => listOf(answer).some((coin) => coin.address === address));
    // Somebody else may have signed in meanwhile
    if (last < 0 || user.address.value !== account || user.wallet.length !== length) return false;
    user.wallet = [...user.wallet, ...next.slice(0, last + 1)];
    this.#keep();
    return true;
  }

  /** Its key is worked out when coins are spent from it. */
  #entry(n: number, address: string | undefined): WalletAddress {
    const { user } = this.#app;
    const worked = () => {
      const found = user.walletAddress(n);
      if (!found) throw new TypeError("Nobody is signed in");
      return found;
    };
    if (address === undefined) return worked();
    return {
      address,
      get keyPair() {
        return worked().keyPair;
      },
    };
  }

  #proven(n: number): string {
    const { user } = this.#app;
    const proven = user.walletAddress(n);
    if (!proven) return "";
    if (user.wallet[n]?.address !== proven.address) {
      user.wallet = user.wallet.with(n, proven);
      this.#keep();
    }
    return proven.address;
  }

  #keep(): void {
    const { deviceStorage, user } = this.#app;
    const account = user.address.value;
    deviceStorage.setItem(placeOf(account), JSON.stringify(user.wallet.map(({ address }) => address)));
    deviceStorage.setItem(numberOf(account), String(user.wallet.length));
  }
}

const numberOf = (account: string) => `${account}addressesNum`;
const placeOf = (account: string) => `${account}wallets2`;

function textsOf(stored: string | null): readonly string[] {
  try {
    const list: unknown = JSON.parse(stored ?? "[]");
    return Array.isArray(list) && list.every((one) => typeof one === "string") ? list : [];
  } catch {
    return [];
  }
}
