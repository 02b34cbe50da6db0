/** Puts a transaction together, lets keys sign it, and hands it out once it is whole and its fee sensible. */
import { bytesToHex, hexToBytes } from "@noble/hashes/utils.js";
import { toOutputScript } from "./address";
import { expectType, isAmount, isBytes, isUInt32 } from "./check";
import { activeNetwork, type Network } from "./networks";
import type { Htlc } from "./payment";
import { signature as scriptSignature } from "./script";
import {
  buildInput,
  canSign,
  checkSignArgs,
  expandInput,
  expandOutput,
  fixMultisigOrder,
  prepareInput,
  type InputRecord,
  type Signer,
  type TxbSignArg,
} from "./signing";
import { classify, types } from "./templates";
import { Transaction } from "./transaction";

const LOCKED = "No, this would invalidate signatures";
const OLD_FORM =
  "DEPRECATED: TransactionBuilder sign method arguments will change in v6, please use the TxbSignArg interface";

/** What may come with an input that is added. */
interface KnownInput {
  readonly sequence?: number | undefined;
  readonly prevOutScript?: Uint8Array | undefined;
  readonly value?: number | undefined;
  readonly htlc?: Partial<Htlc> | undefined;
  readonly script?: Uint8Array;
  readonly witness?: readonly Uint8Array[];
}

export class TransactionBuilder {
  readonly network: Network;
  /** Base units for each virtual byte; a higher fee must be a mistake. */
  readonly maximumFeeRate: number;
  readonly #transaction = new Transaction();
  readonly #inputs: InputRecord[] = [];
  /** Outputs that are spent here. */
  readonly #spent = new Set<string>();
  #lowR = false;

  constructor(network = activeNetwork(), maximumFeeRate = 2500) {
    this.network = network;
    this.maximumFeeRate = maximumFeeRate;
    this.#transaction.version = 2;
    this.#transaction.nTime = Math.floor(Date.now() / 1000);
  }

  static fromTransaction(transaction: Transaction, network?: Network): TransactionBuilder {
    const builder = new TransactionBuilder(network);
    builder.setVersion(transaction.version);
    builder.setLockTime(transaction.locktime);
    builder.setNTime(transaction.nTime);
    for (const { script, value } of transaction.outs) builder.#transaction.addOutput(script, value);
    for (const { hash, index, ...input } of transaction.ins) builder.#addInputUnsafe(hash, index, input);
    for (const [vin, record] of builder.#inputs.entries()) fixMultisigOrder(record, transaction, vin);
    return builder;
  }

  setLowR(setting = true): boolean {
    expectType(typeof setting === "boolean", "yes or no");
    return (this.#lowR = setting);
  }

  setVersion(version: number): void {
    expectType(isUInt32(version), "a version");
    this.#transaction.version = version;
  }

  setNTime(time: number): void {
    expectType(isUInt32(time), "a time in seconds");
    this.#transaction.nTime = time;
  }

  /** Moves the time by the difference between the node's clock and this device's. */
  addNTime(time: number): void {
    this.#transaction.nTime += time;
  }

  setLockTime(locktime: number): void {
    expectType(isUInt32(locktime), "a lock time");
    if (this.#hashTypes().length > 0) throw new Error(LOCKED);
    this.#transaction.locktime = locktime;
  }

  /** `txHash` is an id, a hash, or the transaction itself. Answers the new input's number. */
  addInput(
    txHash: string | Uint8Array | Transaction,
    vout: number,
    sequence?: number,
    prevOutScript?: Uint8Array,
    htlc?: Partial<Htlc>,
  ): number {
    const isOpen = this.#hashTypes().every((hashType) => hashType & Transaction.SIGHASH_ANYONECANPAY);
    if (!isOpen) throw new Error(LOCKED);
    if (typeof txHash === "string")
      return this.#addInputUnsafe(hexToBytes(txHash).toReversed(), vout, { sequence, prevOutScript, htlc });
    if (txHash instanceof Uint8Array) return this.#addInputUnsafe(txHash, vout, { sequence, prevOutScript, htlc });
    const output = txHash.outs[vout];
    expectType(output !== undefined, "an output's number");
    const known = { sequence, prevOutScript: output.script, value: output.value, htlc };
    return this.#addInputUnsafe(txHash.getHash(), vout, known);
  }

  /** To an address or a script. Answers the new output's number. */
  addOutput(scriptPubKey: string | Uint8Array, value: number): number {
    const { ins, outs } = this.#transaction;
    const isOpen = this.#hashTypes().every((hashType) => {
      const kind = hashType & 0x1f;
      return kind === Transaction.SIGHASH_NONE || (kind === Transaction.SIGHASH_SINGLE && ins.length <= outs.length);
    });
    if (!isOpen) throw new Error(LOCKED);
    const script = typeof scriptPubKey === "string" ? toOutputScript(scriptPubKey, this.network) : scriptPubKey;
    return this.#transaction.addOutput(script, value);
  }

  sign(
    signParams: number | TxbSignArg,
    keyPair?: Signer,
    redeemScript?: Uint8Array,
    hashType?: number,
    witnessValue?: number,
    witnessScript?: Uint8Array,
  ): void {
    if (typeof signParams === "number") {
      // oxlint-disable-next-line no-console
      console.warn(OLD_FORM);
      this.#sign(signParams, { keyPair, redeemScript, hashType, witnessValue, witnessScript });
      return;
    }
    if (typeof signParams !== "object" || signParams === null)
      throw new TypeError("TransactionBuilder sign first arg must be TxbSignArg or number");
    checkSignArgs(this.#inputs, signParams);
    this.#sign(signParams.vin, signParams);
  }

  /** The finished transaction; it is a copy, and the builder can go on. */
  build(): Transaction {
    const { ins, outs } = this.#transaction;
    if (ins.length === 0) throw new Error("Transaction has no inputs");
    if (outs.length === 0) throw new Error("Transaction has no outputs");
    const transaction = this.#build(false);
    if (this.#feeRate(transaction.virtualSize()) > this.maximumFeeRate) throw new Error("Transaction has absurd fees");
    return transaction;
  }

  /** The transaction as far as it has got. */
  buildIncomplete(): Transaction {
    return this.#build(true);
  }

  #build(allowIncomplete: boolean): Transaction {
    const transaction = this.#transaction.clone();
    for (const [vin, record] of this.#inputs.entries()) {
      if (!allowIncomplete && !record.prevOutType) throw new Error("Transaction is not complete");
      const payment = buildInput(record.prevOutType, record, allowIncomplete);
      if (payment) {
        transaction.setInputScript(vin, payment.input ?? new Uint8Array());
        transaction.setWitness(vin, payment.witness ?? []);
      } else if (!allowIncomplete) {
        throw new Error(record.prevOutType === types.NONSTANDARD ? "Unknown input type" : "Not enough information");
      }
    }
    return transaction;
  }

  #addInputUnsafe(hash: Uint8Array, vout: number, known: KnownInput): number {
    if (Transaction.isCoinbaseHash(hash)) throw new Error("coinbase inputs not supported");
    const key = `${bytesToHex(hash)}:${vout}`;
    if (this.#spent.has(key)) throw new Error(`Duplicate TxOut: ${key}`);

    const record: InputRecord = expandInput(known.script ?? new Uint8Array(), known.witness ?? []);
    if (known.value !== undefined) record.value = known.value;
    if (known.htlc) record.htlc = known.htlc;
    const { prevOutScript } = known;
    if (!record.prevOutScript && prevOutScript) {
      const { type, ...keys } = record.pubkeys || record.signatures ? { type: undefined } : expandOutput(prevOutScript);
      Object.assign(record, keys, { prevOutScript, prevOutType: type ?? classify.output(prevOutScript) });
    }
    const vin = this.#transaction.addInput(hash, vout, known.sequence);
    this.#inputs[vin] = record;
    this.#spent.add(key);
    return vin;
  }

  #sign(vin: number, given: { readonly [Name in keyof TxbSignArg]?: TxbSignArg[Name] | undefined }): void {
    const { keyPair, redeemScript, witnessScript, witnessValue } = given;
    if (!keyPair) throw new Error("sign requires keypair");
    if (keyPair.network && keyPair.network !== this.network) throw new TypeError("Inconsistent network");
    const record = this.#inputs[vin];
    if (!record) throw new Error(`No input at index: ${vin}`);
    const hashType = given.hashType || Transaction.SIGHASH_ALL;
    if (this.#needsOutputs(hashType)) throw new Error("Transaction needs outputs");
    if (record.redeemScript && redeemScript && bytesToHex(record.redeemScript) !== bytesToHex(redeemScript))
      throw new Error("Inconsistent redeemScript");
    const pubkey = typeof keyPair.publicKey === "function" ? keyPair.publicKey() : keyPair.publicKey;
    expectType(isBytes(pubkey), "a public key");

    if (!canSign(record)) {
      if (witnessValue !== undefined) {
        if (record.value !== undefined && record.value !== witnessValue)
          throw new Error("Input did not match witnessValue");
        expectType(isAmount(witnessValue), "an amount");
        record.value = witnessValue;
      }
      if (!canSign(record)) Object.assign(record, prepareInput(record, pubkey, redeemScript, witnessScript));
      if (!canSign(record)) throw new Error(`${String(record.prevOutType)} not supported`);
    }

    const { signScript, pubkeys, hasWitness } = record;
    // Such a signature would cover nothing of this transaction, and could be used for other coins of the same key
    if (!hasWitness && (hashType & 0x1f) === Transaction.SIGHASH_SINGLE && vin >= this.#transaction.outs.length)
      throw new Error(`No output at index: ${vin}`);
    const digest = hasWitness
      ? this.#transaction.hashForWitnessV0(vin, signScript, record.value ?? 0, hashType)
      : this.#transaction.hashForSignature(vin, signScript, hashType);
    const isOurs = pubkeys.map((key) => key !== undefined && bytesToHex(key) === bytesToHex(pubkey));
    if (!isOurs.includes(true)) throw new Error("Key pair cannot sign for this input");
    for (const [place, ours] of isOurs.entries()) {
      if (!ours) continue;
      if (record.signatures[place]) throw new Error("Signature already exists");
      if (hasWitness && pubkey.length !== 33)
        throw new Error("BIP143 rejects uncompressed public keys in P2WPKH or P2WSH");
      const signature = scriptSignature.encode(keyPair.sign(digest, this.#lowR), hashType);
      record.signatures = record.signatures.with(place, signature);
    }
  }

  /** Most signatures say where the coins go, so there have to be outputs first. */
  #needsOutputs(hashType: number): boolean {
    if (this.#transaction.outs.length > 0) return false;
    return (
      hashType === Transaction.SIGHASH_ALL || this.#hashTypes().some((made) => (made & Transaction.SIGHASH_NONE) === 0)
    );
  }

  /** The hash type of every signature that has been made. */
  #hashTypes(): readonly number[] {
    return this.#inputs.flatMap(({ signatures = [] }) => signatures.flatMap((signature) => signature?.at(-1) ?? []));
  }

  /** Inputs whose value nobody told count nothing. */
  #feeRate(bytes: number): number {
    const incoming = this.#inputs.reduce((sum, { value = 0 }) => sum + value, 0);
    const outgoing = this.#transaction.outs.reduce((sum, { value }) => sum + value, 0);
    return (incoming - outgoing) / bytes;
  }
}
