/** Reads and writes the chain's numbers and byte strings, one after another. All numbers begin with their lowest byte. */
import { isUInt32, expectType } from "./check";

const HIGH = 0x1_0000_0000;

export class BufferReader {
  offset: number;
  readonly #bytes: Uint8Array;
  readonly #view: DataView;

  constructor(bytes: Uint8Array, offset = 0) {
    expectType(isUInt32(offset), "an offset");
    this.#bytes = bytes;
    this.#view = new DataView(bytes.buffer, bytes.byteOffset, bytes.byteLength);
    this.offset = offset;
  }

  get isAtEnd(): boolean {
    return this.offset >= this.#bytes.length;
  }

  readUInt8(): number {
    return this.#view.getUint8(this.#advance(1));
  }

  readInt32(): number {
    return this.#view.getInt32(this.#advance(4), true);
  }

  readUInt32(): number {
    return this.#view.getUint32(this.#advance(4), true);
  }

  /** No amount is larger than a whole number can be. */
  readUInt64(): number {
    const low = this.readUInt32();
    const value = low + this.readUInt32() * HIGH;
    if (value > Number.MAX_SAFE_INTEGER) throw new Error("RangeError: value out of range");
    return value;
  }

  readVarInt(): number {
    const first = this.readUInt8();
    if (first < 0xfd) return first;
    if (first === 0xfd) return this.#view.getUint16(this.#advance(2), true);
    return first === 0xfe ? this.readUInt32() : this.readUInt64();
  }

  /** A view of the source, not a copy. */
  readSlice(length: number): Uint8Array {
    if (this.offset + length > this.#bytes.length) throw new RangeError("Cannot read slice out of bounds");
    const start = this.#advance(length);
    return this.#bytes.subarray(start, start + length);
  }

  readVarSlice(): Uint8Array {
    return this.readSlice(this.readVarInt());
  }

  readVector(): Uint8Array[] {
    return this.readList(() => this.readVarSlice());
  }

  /** Whatever number the bytes claim, no more is read than they hold. */
  readList<Item>(read: () => Item): Item[] {
    const items: Item[] = [];
    for (let left = this.readVarInt(); left > 0; left--) items.push(read());
    return items;
  }

  #advance(length: number): number {
    const start = this.offset;
    if (start + length > this.#bytes.length) throw new RangeError("Cannot read out of bounds");
    this.offset += length;
    return start;
  }
}

export class BufferWriter {
  offset: number;
  readonly #bytes: Uint8Array;
  readonly #view: DataView;

  constructor(bytes: Uint8Array, offset = 0) {
    expectType(isUInt32(offset), "an offset");
    this.#bytes = bytes;
    this.#view = new DataView(bytes.buffer, bytes.byteOffset, bytes.byteLength);
    this.offset = offset;
  }

  writeUInt8(value: number): void {
    this.#view.setUint8(this.#advance(1), value);
  }

  writeInt32(value: number): void {
    if (value !== (value | 0)) throw new RangeError(`${value} is no signed number of 32 bits`);
    this.#view.setInt32(this.#advance(4), value, true);
  }

  writeUInt32(value: number): void {
    if (value !== value >>> 0) throw new RangeError(`${value} is no number of 32 bits`);
    this.#view.setUint32(this.#advance(4), value, true);
  }

  writeUInt64(value: number): void {
    if (typeof value !== "number") throw new TypeError("cannot write a non-number as a number");
    if (value < 0) throw new Error("specified a negative value for writing an unsigned value");
    if (value > Number.MAX_SAFE_INTEGER) throw new Error("RangeError: value out of range");
    if (!Number.isInteger(value)) throw new Error("value has a fractional component");
    this.writeUInt32(value % HIGH);
    this.writeUInt32(Math.floor(value / HIGH));
  }

  writeVarInt(value: number): void {
    if (value < 0xfd) return this.writeUInt8(value);
    if (value <= 0xffff) {
      this.writeUInt8(0xfd);
      this.#view.setUint16(this.#advance(2), value, true);
    } else if (value <= 0xffff_ffff) {
      this.writeUInt8(0xfe);
      this.writeUInt32(value);
    } else {
      this.writeUInt8(0xff);
      this.writeUInt64(value);
    }
  }

  writeSlice(bytes: Uint8Array): void {
    if (this.offset + bytes.length > this.#bytes.length) throw new RangeError("Cannot write slice out of bounds");
    this.#bytes.set(bytes, this.#advance(bytes.length));
  }

  writeVarSlice(bytes: Uint8Array): void {
    this.writeVarInt(bytes.length);
    this.writeSlice(bytes);
  }

  writeVector(items: readonly Uint8Array[]): void {
    this.writeVarInt(items.length);
    for (const item of items) this.writeVarSlice(item);
  }

  #advance(length: number): number {
    const start = this.offset;
    if (start + length > this.#bytes.length) throw new RangeError("Cannot write out of bounds");
    this.offset += length;
    return start;
  }
}

export function varIntSize(value: number): number {
  return value < 0xfd ? 1 : value <= 0xffff ? 3 : value <= 0xffff_ffff ? 5 : 9;
}

export function varSliceSize(bytes: Uint8Array): number {
  return varIntSize(bytes.length) + bytes.length;
}

export function vectorSize(items: readonly Uint8Array[]): number {
  return items.reduce((size, item) => size + varSliceSize(item), varIntSize(items.length));
}
