/**
 * Locked transfers to a post's author: making one, which is then paid as any order is, and opening one with its secret. The secret follows from
 * the sender's key and the post, so it is kept nowhere. No screen hands it to the author or opens a transfer.
 */
import { coinsOf, unitsOf, type Units } from "../../base/amounts";
import { CodedError } from "../../base/coded-error";
import { bytesToHex, hexToBytes } from "../../base/hex-bytes";
import { HTLS } from "../../chain/lock-script";
import type { Htlc } from "../../chain/payment";
import { payments } from "../../chain/payments";
import { TransactionBuilder } from "../../chain/transaction-builder";
import type { Application } from "../../frame/application";
import type { TransactionRecord } from "../../net/wire/records";
import { LockedTransfer } from "../../payloads/locked-transfer";
import type { pShare } from "../../payloads/shown-post";

type App = Pick<Application, "api" | "platform" | "sdk" | "user">;

export interface LockedWish {
  /** The post's id. */
  readonly txid: string;
  readonly amount: Units;
  /** Whose coins may be spent. */
  readonly source: readonly string[];
  readonly feemode: "exclude" | "include";
}

/** An output of a transaction, as nodes tell of it. */
type Prevout = TransactionRecord["vout"][number] & { readonly txid: string };

/** Blocks from the present one to the lock's. */
export const LOCK = 200;

/** Fails with "item" when there is no such post. */
export async function findPost({ sdk }: Pick<App, "sdk">, txid: string): Promise<pShare> {
  const [post] = /^[\da-f]{64}$/.test(txid) ? await sdk.node.shares.getbyid(txid) : [];
  if (!post || post.deleted) throw new CodedError("item");
  return post;
}

/** The transfer to whoever has written the post. */
export async function plcreate(app: App, wish: LockedWish): Promise<ReturnType<typeof create>> {
  const [post] = await Promise.all([findPost(app, wish.txid), app.user.opened()]);
  // Soon after the start no node has told yet how high the chain is
  if (!app.platform.currentBlock) await app.sdk.node.get.refresh();
  return create(app, wish, post.address);
}

/** `htlc` holds the secret: it is for the caller alone. */
export function create(
  { platform, user }: App,
  { txid, amount, source, feemode }: LockedWish,
  reciever: string,
): { readonly transfer: LockedTransfer; readonly htlc: Htlc } {
  const key = user.keys()?.privateKey;
  if (!key) throw new CodedError("notauthorized");
  // Without any the queue would take the account's coins
  if (source.length === 0) throw new CodedError("actions_noinputs_wallet");
  const secret = new HTLS().hash(bytesToHex(key), txid);
  const htlc = { secret, lock: platform.currentBlock + LOCK, reciever, sender: user.address.value };
  const script = bytesToHex(payments.htlc({ htlc }).output ?? new Uint8Array());
  const transfer = new LockedTransfer();
  transfer.import({ source, reciever, amount: coinsOf(amount), feemode, script });
  // No node has told a height that fits into the script
  if (transfer.validation()) throw new CodedError("network");
  return { transfer, htlc };
}

/**
 * The receiver, who is signed in, takes locked coins to `destination`. Answers the transaction's id, or tells why the network hasn't taken it. The
 * queue never spends these coins, and the chain lets them be spent once, so this goes to the network directly.
 */
export async function withdrawal(
  { api, platform, user }: App,
  prevouts: readonly Prevout[],
  destination: string,
  fees: Units,
  htlc: Pick<Htlc, "secret">,
): Promise<string | undefined> {
  await user.opened();
  const keyPair = user.keys();
  if (!keyPair) throw new CodedError("notauthorized");
  const builder = new TransactionBuilder();
  builder.addNTime(platform.timeDifference);
  for (const { txid, n, scriptPubKey } of prevouts)
    builder.addInput(txid, n, undefined, hexToBytes(scriptPubKey.hex), htlc);
  builder.addOutput(destination, prevouts.reduce((sum, { value }) => sum + unitsOf(value), 0) - fees);
  for (const vin of prevouts.keys()) builder.sign({ prevOutScriptType: "htlc", vin, keyPair });
  const tx = builder.build();
  try {
    await api.rpc("sendrawtransaction", [tx.toHex()]);
    return tx.getId();
  } catch (error) {
    platform.errorHandler(error);
    return undefined;
  }
}
