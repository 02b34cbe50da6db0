/**
 * A transaction as the network writes it. The time stands right behind the version; it is part of the transaction's id and of
 * the old kind of signature, not of that of witnesses.
 */
import { bytesToHex, hexToBytes } from "@noble/hashes/utils.js";
import { BufferReader, BufferWriter, varIntSize, varSliceSize, vectorSize } from "./buffer";
import { expectType, isAmount, isBytes, isUInt32 } from "./check";
import { hash256 } from "./crypto";
import { chunksOf, compile, OPS } from "./script";

export interface Input {
  /** Of the transaction that is spent, first byte first; its id names the last byte first. */
  readonly hash: Uint8Array;
  readonly index: number;
  script: Uint8Array;
  sequence: number;
  witness: readonly Uint8Array[];
}

export interface Output {
  readonly script: Uint8Array;
  /** Base units. */
  readonly value: number;
}

const EMPTY = new Uint8Array();
const ZERO = new Uint8Array(32);
const ONE = new Uint8Array(32).fill(1, 31);
/** Stands for outputs that a signature leaves open. */
const BLANK: Output = { script: EMPTY, value: NaN };
const BLANK_VALUE = new Uint8Array(8).fill(0xff);

export class Transaction {
  static readonly DEFAULT_SEQUENCE = 0xffff_ffff;
  static readonly SIGHASH_ALL = 0x01;
  static readonly SIGHASH_NONE = 0x02;
  static readonly SIGHASH_SINGLE = 0x03;
  static readonly SIGHASH_ANYONECANPAY = 0x80;
  static readonly ADVANCED_TRANSACTION_MARKER = 0x00;
  static readonly ADVANCED_TRANSACTION_FLAG = 0x01;

  version = 1;
  /** Seconds since 1970. */
  nTime = 0;
  locktime = 0;
  ins: Input[] = [];
  outs: Output[] = [];

  /** With `_NO_STRICT` other things may follow the transaction. */
  static fromBuffer(bytes: Uint8Array, _NO_STRICT = false): Transaction {
    const reader = new BufferReader(bytes);
    const transaction = new Transaction();
    transaction.version = reader.readInt32();
    transaction.nTime = reader.readInt32();
    const [marker, flag] = reader.readSlice(2);
    const hasWitnesses =
      marker === Transaction.ADVANCED_TRANSACTION_MARKER && flag === Transaction.ADVANCED_TRANSACTION_FLAG;
    if (!hasWitnesses) reader.offset -= 2;
    transaction.ins = reader.readList(() => ({
      hash: reader.readSlice(32),
      index: reader.readUInt32(),
      script: reader.readVarSlice(),
      sequence: reader.readUInt32(),
      witness: [],
    }));
    transaction.outs = reader.readList(() => ({ value: reader.readUInt64(), script: reader.readVarSlice() }));
    if (hasWitnesses) {
      for (const input of transaction.ins) input.witness = reader.readVector();
      if (!transaction.hasWitnesses()) throw new Error("Transaction has superfluous witness data");
    }
    transaction.locktime = reader.readUInt32();
    if (!_NO_STRICT && !reader.isAtEnd) throw new Error("Transaction has unexpected data");
    return transaction;
  }

  static fromHex(hex: string): Transaction {
    return Transaction.fromBuffer(hexToBytes(hex));
  }

  /** The input of a block's own reward names no transaction. */
  static isCoinbaseHash(hash: Uint8Array): boolean {
    expectType(isBytes(hash, 32), "a hash of 32 bytes");
    return hash.every((byte) => byte === 0);
  }

  isCoinbase(): boolean {
    return this.ins.length === 1 && this.ins.every(({ hash }) => Transaction.isCoinbaseHash(hash));
  }

  /** Answers the new input's number. */
  addInput(hash: Uint8Array, index: number, sequence = Transaction.DEFAULT_SEQUENCE, scriptSig = EMPTY): number {
    expectType(isBytes(hash, 32), "a hash of 32 bytes");
    expectType(isUInt32(index) && isUInt32(sequence), "numbers of 32 bits");
    expectType(isBytes(scriptSig), "a script");
    return this.ins.push({ hash, index, script: scriptSig, sequence, witness: [] }) - 1;
  }

  /** Answers the new output's number. */
  addOutput(scriptPubKey: Uint8Array, value: number): number {
    expectType(isBytes(scriptPubKey), "a script");
    expectType(isAmount(value), "an amount");
    return this.outs.push({ script: scriptPubKey, value }) - 1;
  }

  setInputScript(index: number, scriptSig: Uint8Array): void {
    this.#input(index).script = scriptSig;
  }

  setWitness(index: number, witness: readonly Uint8Array[]): void {
    this.#input(index).witness = witness;
  }

  hasWitnesses(): boolean {
    return this.ins.some(({ witness }) => witness.length > 0);
  }

  weight(): number {
    return 3 * this.byteLength(false) + this.byteLength(true);
  }

  /** What the fee is counted by. */
  virtualSize(): number {
    return Math.ceil(this.weight() / 4);
  }

  byteLength(allowWitness = true): number {
    const hasWitnesses = allowWitness && this.hasWitnesses();
    const inputs = this.ins.map(
      ({ script, witness }) => 40 + varSliceSize(script) + (hasWitnesses ? vectorSize(witness) : 0),
    );
    const outputs = this.outs.map(({ script }) => 8 + varSliceSize(script));
    const counts = varIntSize(this.ins.length) + varIntSize(this.outs.length);
    return [...inputs, ...outputs].reduce((sum, size) => sum + size, 12 + counts + (hasWitnesses ? 2 : 0));
  }

  clone(): Transaction {
    const copy = new Transaction();
    const { version, nTime, locktime } = this;
    const ins = this.ins.map((input) => ({ ...input }));
    const outs = this.outs.map((output) => (output === BLANK ? BLANK : { ...output }));
    return Object.assign(copy, { version, nTime, locktime, ins, outs });
  }

  getHash(forWitness = false): Uint8Array {
    if (forWitness && this.isCoinbase()) return new Uint8Array(32);
    return hash256(this.__toBuffer(undefined, undefined, forWitness));
  }

  getId(): string {
    return bytesToHex(this.getHash().toReversed());
  }

  toBuffer(buffer?: Uint8Array, initialOffset?: number): Uint8Array {
    return this.__toBuffer(buffer, initialOffset, true);
  }

  toHex(): string {
    return bytesToHex(this.toBuffer());
  }

  __toBuffer(buffer?: Uint8Array, initialOffset?: number, allowWitness = false): Uint8Array {
    const target = buffer ?? new Uint8Array(this.byteLength(allowWitness));
    const writer = new BufferWriter(target, initialOffset);
    const hasWitnesses = allowWitness && this.hasWitnesses();
    writer.writeInt32(this.version);
    writer.writeInt32(this.nTime);
    if (hasWitnesses) {
      writer.writeUInt8(Transaction.ADVANCED_TRANSACTION_MARKER);
      writer.writeUInt8(Transaction.ADVANCED_TRANSACTION_FLAG);
    }
    writer.writeVarInt(this.ins.length);
    for (const { hash, index, script, sequence } of this.ins) {
      writer.writeSlice(hash);
      writer.writeUInt32(index);
      writer.writeVarSlice(script);
      writer.writeUInt32(sequence);
    }
    writer.writeVarInt(this.outs.length);
    for (const output of this.outs) {
      if (output === BLANK) writer.writeSlice(BLANK_VALUE);
      else writer.writeUInt64(output.value);
      writer.writeVarSlice(output.script);
    }
    if (hasWitnesses) for (const { witness } of this.ins) writer.writeVector(witness);
    writer.writeUInt32(this.locktime);
    return initialOffset === undefined ? target : target.subarray(initialOffset, writer.offset);
  }

  /** The hash that a signature in an input's script signs. */
  hashForSignature(inIndex: number, prevOutScript: Uint8Array, hashType: number): Uint8Array {
    expectType(isUInt32(inIndex), "an input's number");
    expectType(isBytes(prevOutScript), "a script");
    const kind = hashType & 0x1f;
    if (inIndex >= this.ins.length) return ONE.slice();
    const script = compile(chunksOf(prevOutScript).filter((chunk) => chunk !== OPS.OP_CODESEPARATOR));
    if (kind === Transaction.SIGHASH_SINGLE && inIndex >= this.outs.length) return ONE.slice();

    const copy = this.clone();
    if (kind === Transaction.SIGHASH_NONE) copy.outs = [];
    if (kind === Transaction.SIGHASH_SINGLE)
      copy.outs = copy.outs.slice(0, inIndex + 1).map((output, index) => (index < inIndex ? BLANK : output));
    const leavesOthersOpen = kind === Transaction.SIGHASH_NONE || kind === Transaction.SIGHASH_SINGLE;
    for (const [index, input] of copy.ins.entries()) {
      input.script = index === inIndex ? script : EMPTY;
      if (index !== inIndex && leavesOthersOpen) input.sequence = 0;
    }
    if (hashType & Transaction.SIGHASH_ANYONECANPAY) copy.ins = copy.ins.slice(inIndex, inIndex + 1);

    const length = copy.byteLength(false);
    const bytes = new Uint8Array(length + 4);
    copy.__toBuffer(bytes, 0);
    new BufferWriter(bytes, length).writeInt32(hashType);
    return hash256(bytes);
  }

  /** The hash that a signature in a witness signs. It covers the spent value, too. */
  hashForWitnessV0(inIndex: number, prevOutScript: Uint8Array, value: number, hashType: number): Uint8Array {
    expectType(isUInt32(inIndex) && isUInt32(hashType), "numbers of 32 bits");
    expectType(isBytes(prevOutScript), "a script");
    expectType(isAmount(value), "an amount");
    const { hash, index, sequence } = this.#input(inIndex);
    const kind = hashType & 0x1f;
    const isForAll = (hashType & Transaction.SIGHASH_ANYONECANPAY) === 0;
    const isSingle = kind === Transaction.SIGHASH_SINGLE;
    const isNone = kind === Transaction.SIGHASH_NONE;

    const hashPrevouts = isForAll
      ? hashOf(36 * this.ins.length, (writer) => {
          for (const input of this.ins) {
            writer.writeSlice(input.hash);
            writer.writeUInt32(input.index);
          }
        })
      : ZERO;
    const hashSequence =
      isForAll && !isSingle && !isNone
        ? hashOf(4 * this.ins.length, (writer) => {
            for (const input of this.ins) writer.writeUInt32(input.sequence);
          })
        : ZERO;
    const covered = isSingle ? this.outs.slice(inIndex, inIndex + 1) : isNone ? [] : this.outs;
    const hashOutputs =
      covered.length > 0 || (!isSingle && !isNone)
        ? hashOf(
            covered.reduce((size, output) => size + 8 + varSliceSize(output.script), 0),
            (writer) => {
              for (const output of covered) {
                writer.writeUInt64(output.value);
                writer.writeVarSlice(output.script);
              }
            },
          )
        : ZERO;
    return hashOf(156 + varSliceSize(prevOutScript), (writer) => {
      writer.writeUInt32(this.version);
      writer.writeSlice(hashPrevouts);
      writer.writeSlice(hashSequence);
      writer.writeSlice(hash);
      writer.writeUInt32(index);
      writer.writeVarSlice(prevOutScript);
      writer.writeUInt64(value);
      writer.writeUInt32(sequence);
      writer.writeSlice(hashOutputs);
      writer.writeUInt32(this.locktime);
      writer.writeUInt32(hashType);
    });
  }

  #input(index: number): Input {
    const input = this.ins[index];
    expectType(input !== undefined, "an input's number");
    return input;
  }
}

function hashOf(size: number, write: (writer: BufferWriter) => void): Uint8Array {
  const bytes = new Uint8Array(size);
  write(new BufferWriter(bytes));
  return hash256(bytes);
}
