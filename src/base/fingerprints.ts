/** Short marks of texts, by which equal requests, pictures and changed states are known. None protects anything. */
import { bytesToHex } from "./hex-bytes";

/** Four for each round. */
const SHIFTS = [7, 12, 17, 22, 5, 9, 14, 20, 4, 11, 16, 23, 6, 10, 15, 21];
const SINES = Int32Array.from({ length: 64 }, (_, step) => Math.floor(Math.abs(Math.sin(step + 1)) * 2 ** 32));
const START = [0x67452301, 0xefcdab89, 0x98badcfe, 0x10325476] as const;

/**
 * The MD5 digest as proxies make it: of each UTF-16 unit only the low byte counts. It is written out here, because
 * every visitor needs it at the first request.
 */
export function MD5(text: string): string {
  const size = (Math.floor((text.length + 8) / 64) + 1) * 64;
  const bytes = new Uint8Array(size);
  for (let place = 0; place < text.length; place++) bytes[place] = text.charCodeAt(place);
  bytes[text.length] = 0x80;
  const words = new DataView(bytes.buffer);
  words.setBigUint64(size - 8, BigInt(text.length) * 8n, true);
  const state = Int32Array.from(START);
  for (let block = 0; block < size; block += 64) digest(state, words, block);
  return bytesToHex(new Uint8Array(state.buffer));
}

/**
 * Takes in one block. It has plain variables, since browsers translate what runs so often, and keep that: lists taken
 * apart would need four times the room.
 */
function digest(state: Int32Array, words: DataView, block: number): void {
  let a = state[0] ?? 0;
  let b = state[1] ?? 0;
  let c = state[2] ?? 0;
  let d = state[3] ?? 0;
  for (let step = 0; step < 64; step++) {
    let mixed = c ^ (b | ~d);
    let word = 7 * step;
    if (step < 16) {
      mixed = (b & c) | (~b & d);
      word = step;
    } else if (step < 32) {
      mixed = (d & b) | (~d & c);
      word = 5 * step + 1;
    } else if (step < 48) {
      mixed = b ^ c ^ d;
      word = 3 * step + 5;
    }
    const sum = (a + mixed + (SINES[step] ?? 0) + words.getInt32(block + (word % 16) * 4, true)) | 0;
    const shift = SHIFTS[(step >> 4) * 4 + (step % 4)] ?? 0;
    a = d;
    d = c;
    c = b;
    b = (b + ((sum << shift) | (sum >>> (32 - shift)))) | 0;
  }
  state[0] = (state[0] ?? 0) + a;
  state[1] = (state[1] ?? 0) + b;
  state[2] = (state[2] ?? 0) + c;
  state[3] = (state[3] ?? 0) + d;
}

/**
 * A mark for texts of a megabyte while somebody types or scrolls: a digest would take many times as long. Every letter
 * counts.
 */
export function quickMark(text: string): string {
  let [one, other] = [0x2c1b3c6d, 0x297a2d39];
  for (let place = 0; place < text.length; place++) {
    const unit = text.charCodeAt(place);
    one = Math.imul(one ^ unit, 0x9e3779b1);
    one ^= one >>> 15;
    other = Math.imul(other ^ unit, 0x85ebca6b);
    other ^= other >>> 13;
  }
  return [text.length, one >>> 0, other >>> 0].map((part) => part.toString(36)).join("-");
}

/** In capitals, with every Latin letter moved on by 13 places. */
export function rot13(text: string): string {
  return text
    .toUpperCase()
    .replace(/[A-Z]/g, (letter) => String.fromCharCode(((letter.charCodeAt(0) - 65 + 13) % 26) + 65));
}
