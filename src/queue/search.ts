/** Finds out what has become of an act's transactions when the node that was asked first doesn't know them. */
import { CodedError } from "../base/coded-error";
import type { UnspentRecord } from "../net/wire/records";
import type { Account } from "./account";
import { confirmationsOf, isSame } from "./coins";
import type { QueueNetwork } from "./host";

/** What nodes answer when they don't know a transaction. */
export const UNKNOWN: readonly unknown[] = [-5, -8];
/**
 * So many of the latest transactions are looked at: whoever spends a coin gets change, so the spender is among them.
 */
const LATEST = 5;

/**
 * Asks all proxies which of these transactions the network knows. Fails while they can't tell. One proxy that knows it
 * is enough, unless the caller has to be sure (`surely`): until a block has decided, a transaction that only few know
 * may lose its coin to another payment.
 */
export async function findAnywhere(
  network: QueueNetwork,
  txids: readonly string[],
  surely = false,
): Promise<string | undefined> {
  let isOpen = false;
  for (const txid of txids) {
    const answers = await network.transactionWide(txid);
    const records = answers.flatMap((answer) => (answer instanceof CodedError ? [] : answer));
    const others = answers.filter((answer) => answer instanceof CodedError && UNKNOWN.includes(answer.code));
    const isInBlock = records.some((record) => confirmationsOf(record) > 0);
    if (isInBlock || records.length > (surely ? others.length : 0)) return txid;
    isOpen ||= records.length > 0 || others.length < (answers.length > 2 ? 2 : 1);
  }
  if (isOpen) throw new CodedError("actions_alreadySending");
  return undefined;
}

/** Whether one of these is in a block and has spent the coin. */
async function hasSpent(
  network: QueueNetwork,
  txids: Iterable<string>,
  coin: Pick<UnspentRecord, "txid" | "vout">,
): Promise<boolean> {
  for (const txid of txids) {
    const record = await network.transaction(txid).catch(() => undefined);
    if (record && confirmationsOf(record) > 0 && record.vin.some((input) => isSame(input, coin))) return true;
  }
  return false;
}

/** Whether a transaction that is in a block, and none of these, has spent a coin of the account. */
export async function isSpentBeside(account: Account, coin: UnspentRecord, txids: readonly string[]): Promise<boolean> {
  const fresh = (await account.updateUnspents(60)) ?? [];
  if (fresh.some((other) => isSame(other, coin))) return false;
  const latest = fresh.toSorted((one, other) => one.confirmations - other.confirmations).map(({ txid }) => txid);
  const acts = account.getActions(undefined, ({ inputs }) => inputs.some((input) => isSame(input, coin)));
  const spenders = [...acts.flatMap(({ transaction }) => transaction ?? []), ...[...new Set(latest)].slice(0, LATEST)];
  const others = spenders.filter((txid) => !txids.includes(txid));
  return hasSpent(account.parent.host.network, others, coin);
}
