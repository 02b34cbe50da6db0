/** Reads and writes transactions byte by byte. The network's own field, the time, stands right behind the version. */
import { sha256 } from "@noble/hashes/sha2.js";
import { Refusal } from "../contract";

export interface Input {
  /** Transaction and output that are spent. */
  readonly txid: string;
  readonly vout: number;
  readonly script: Uint8Array;
  readonly sequence: number;
  readonly witness: readonly Uint8Array[];
}
export interface Output {
  /** Base units. */
  readonly value: number;
  readonly script: Uint8Array;
}
export interface Transaction {
  readonly version: number;
  /** Seconds since 1970. */
  readonly time: number;
  readonly inputs: readonly Input[];
  readonly outputs: readonly Output[];
  readonly lockTime: number;
}

/** Characters of the text. */
const LONGEST = 2_000_000;

/** Fails with the refusal of a node when the text is not exactly one transaction. */
export function readTransaction(hex: string): Transaction {
  if (hex.length > LONGEST || hex.length % 2 > 0 || /[^\da-f]/i.test(hex)) throw unreadable();
  const bytes = new Reader(Buffer.from(hex, "hex"));
  const version = bytes.int32();
  const time = bytes.int32();
  const hasWitnesses = bytes.skip(0, 1);
  const inputs = bytes.list(() => ({
    txid: reversed(bytes.take(32)).toString("hex"),
    vout: bytes.uint32(),
    script: bytes.text(),
    sequence: bytes.uint32(),
    witness: [] as readonly Uint8Array[],
  }));
  const outputs = bytes.list(() => ({ value: bytes.uint64(), script: bytes.text() }));
  if (hasWitnesses) for (const input of inputs) input.witness = bytes.list(() => bytes.text());
  // A transaction without witnesses has to leave out their place, or it could be written in two ways
  if (hasWitnesses && inputs.every(({ witness }) => witness.length === 0)) throw unreadable();
  const lockTime = bytes.uint32();
  if (!bytes.isAtEnd || inputs.length === 0 || outputs.length === 0) throw unreadable();
  return { version, time, inputs, outputs, lockTime };
}

/** Without witnesses: what the transaction's id is made of. */
export function writeTransaction(transaction: Transaction): Uint8Array {
  return write(transaction, false);
}

/** With its witnesses, as it travels. */
export function writeWhole(transaction: Transaction): Uint8Array {
  return write(
    transaction,
    transaction.inputs.some(({ witness }) => witness.length > 0),
  );
}

function write({ version, time, inputs, outputs, lockTime }: Transaction, withWitnesses: boolean): Uint8Array {
  return Buffer.concat([
    int32(version),
    int32(time),
    ...(withWitnesses ? [Uint8Array.of(0, 1)] : []),
    count(inputs.length),
    ...inputs.flatMap(({ txid, vout, script, sequence }) => [outpoint(txid, vout), text(script), uint32(sequence)]),
    count(outputs.length),
    ...outputs.map(writeOutput),
    ...(withWitnesses ? inputs.flatMap(({ witness }) => [count(witness.length), ...witness.map(text)]) : []),
    uint32(lockTime),
  ]);
}

export function writeOutput({ value, script }: Output): Uint8Array {
  return Buffer.concat([uint64(value), text(script)]);
}

export function idOf(transaction: Transaction): string {
  return reversed(twice(writeTransaction(transaction))).toString("hex");
}

export function twice(bytes: Uint8Array): Uint8Array {
  return sha256(sha256(bytes));
}

export function outpoint(txid: string, vout: number): Uint8Array {
  return Buffer.concat([reversed(Buffer.from(txid, "hex")), uint32(vout)]);
}

/** Hashes are named last byte first. */
function reversed(bytes: Uint8Array): Buffer {
  return Buffer.from(bytes.toReversed());
}

export function int32(value: number): Uint8Array {
  const bytes = Buffer.alloc(4);
  bytes.writeInt32LE(value);
  return bytes;
}

export function uint32(value: number): Uint8Array {
  const bytes = Buffer.alloc(4);
  bytes.writeUInt32LE(value);
  return bytes;
}

export function uint64(value: number): Uint8Array {
  const bytes = Buffer.alloc(8);
  bytes.writeBigUInt64LE(BigInt(value));
  return bytes;
}

function text(bytes: Uint8Array): Uint8Array {
  return Buffer.concat([count(bytes.length), bytes]);
}

function count(value: number): Uint8Array {
  if (value < 0xfd) return Uint8Array.of(value);
  if (value <= 0xffff) return Uint8Array.of(0xfd, value & 0xff, value >> 8);
  return Buffer.concat([Uint8Array.of(0xfe), uint32(value)]);
}

function unreadable(): Refusal {
  return new Refusal(-22, "TX decode failed");
}

class Reader {
  readonly #bytes: Buffer;
  #place = 0;

  constructor(bytes: Buffer) {
    this.#bytes = bytes;
  }

  get isAtEnd(): boolean {
    return this.#place === this.#bytes.length;
  }

  take(length: number): Buffer {
    const end = this.#place + length;
    if (end > this.#bytes.length) throw unreadable();
    const taken = this.#bytes.subarray(this.#place, end);
    this.#place = end;
    return taken;
  }

  /** Moves on if these bytes come next. */
  skip(...expected: readonly number[]): boolean {
    if (expected.some((byte, index) => this.#bytes[this.#place + index] !== byte)) return false;
    this.#place += expected.length;
    return true;
  }

  int32(): number {
    return this.take(4).readInt32LE();
  }

  uint32(): number {
    return this.take(4).readUInt32LE();
  }

  uint64(): number {
    const value = Number(this.take(8).readBigUInt64LE());
    if (!Number.isSafeInteger(value)) throw unreadable();
    return value;
  }

  /** Each number has one form, the shortest. */
  #count(): number {
    const [first = 0] = this.take(1);
    if (first < 0xfd) return first;
    const [value, least] =
      first === 0xfd ? [this.take(2).readUInt16LE(), 0xfd] : first === 0xfe ? [this.uint32(), 0x1_0000] : [0, 1];
    if (value < least) throw unreadable();
    return value;
  }

  text(): Uint8Array {
    return this.take(this.#count());
  }

  list<Item>(read: () => Item): Item[] {
    const items: Item[] = [];
    // A false count ends where the bytes do
    for (let left = this.#count(); left > 0; left -= 1) items.push(read());
    return items;
  }
}
