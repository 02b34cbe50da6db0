/**
 * Coins that somebody takes out of a node's wallet. A node knows no orders: when its answer is lost nobody can tell whether they have gone, and
 * who tries again may pay twice. So each withdrawal is noted on the device before it is sent, and only a clear answer removes the note. Nothing
 * is sent while there is one that the person hasn't been shown.
 *
 * One thing only the proxy can prevent: browsers send a request once more by themselves when a connection that has served before ends without any
 * sign of an answer. The balances tell that both have gone.
 */
import type { Units } from "../../base/amounts";
import { makeid } from "../../base/ids";
import { Refused } from "../../net/administration";
import { replaceItem, type DeviceStorage } from "../../page/device-storage";
import { exclusively } from "../../page/taking-turns";

export interface Withdrawal {
  readonly address: string;
  readonly amount: Units;
  /** Coins in the wallet, as its node last said before. */
  readonly before: number;
}

/** It may have gone. */
export interface Doubtful extends Withdrawal {
  readonly id: string;
  /** Milliseconds since 1970. */
  readonly time: number;
  /** Nobody waits for its answer any more. */
  readonly isLost?: true;
}

export type WithdrawalOutcome =
  | { readonly status: "sent"; readonly txid: string }
  /** Nothing was sent: meanwhile there is another one that the person hasn't been shown, or that is still on its way. */
  | { readonly status: "overtaken" }
  /** Nothing was sent: the device has no room for the note. */
  | { readonly status: "unnoted" };

/** Milliseconds after which the tab that has sent it has its answer, or knows that there is none, or has closed. */
const PATIENCE = 60_000;

export class NodeWithdrawals {
  readonly #storage: DeviceStorage;
  readonly #key: string;

  /** `server`: its host. It may move to another port, and its node's wallet with it. */
  constructor(storage: DeviceStorage, person: string, server: string) {
    this.#storage = storage;
    // Under such names nothing is lost when somebody clears the device
    this.#key = `untold node ${person} ${server.toLowerCase()}`;
  }

  /** Those of which nobody knows what became, the oldest first. */
  get doubtful(): readonly Doubtful[] {
    try {
      const stored: unknown = JSON.parse(this.#storage.getItem(this.#key) ?? "[]");
      return Array.isArray(stored) ? (stored as readonly Doubtful[]) : [];
    } catch {
      return [];
    }
  }

  /**
   * `shown`: the doubtful ones that the person knows of, and wants this one all the same. Fails as `send` does.
   */
  async send(
    withdrawal: Withdrawal,
    shown: readonly Doubtful[],
    send: () => Promise<string>,
  ): Promise<WithdrawalOutcome> {
    const note: Doubtful = { ...withdrawal, id: makeid(), time: Date.now() };
    const known = new Set(shown.map(({ id }) => id));
    const obstacle = await exclusively(this.#key, () => {
      const present = this.doubtful;
      if (present.some((one) => !known.has(one.id) || isUnderWay(one))) return "overtaken";
      return this.#keep([...present, note]) ? undefined : "unnoted";
    });
    if (obstacle) return { status: obstacle };
    try {
      const txid = await send();
      // The person knew of the others and has sent this one in their place, so their notes go, too
      await this.#change((one) => (one.id === note.id || known.has(one.id) ? undefined : one));
      return { status: "sent", txid };
    } catch (error) {
      const isClear = isRefusal(error);
      await this.#change((one) => (one.id !== note.id ? one : isClear ? undefined : { ...one, isLost: true }));
      throw error;
    }
  }

  #change(turn: (one: Doubtful) => Doubtful | undefined): Promise<void> {
    return exclusively(this.#key, () => void this.#keep(this.doubtful.flatMap((one) => turn(one) ?? [])));
  }

  #keep(all: readonly Doubtful[]): boolean {
    if (all.length > 0) return replaceItem(this.#storage, this.#key, JSON.stringify(all));
    this.#storage.removeItem(this.#key);
    return true;
  }
}

/** What proxies say to whoever isn't among their administrators any more, before they ask their node. */
const NOT_ASKED = "noadmin";

function isRefusal(error: unknown): boolean {
  return isNodesRefusal(error) || (error instanceof Refused && error.code === NOT_ASKED);
}

/** Nodes refuse with a number. Any other word may only say that the proxy has lost sight of its node, which may have sent the coins by then. */
export function isNodesRefusal(error: unknown): boolean {
  return error instanceof Refused && typeof error.code === "number" && error.code < 500;
}

/** The tab that has sent it may still get its answer. The device's clock may have been set since. */
export function isUnderWay({ isLost, time }: Doubtful): boolean {
  return !isLost && Math.abs(Date.now() - time) < PATIENCE;
}
