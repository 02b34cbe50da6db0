/** Short marks of texts, by which equal requests, pictures and changed states are known. None protects anything. */
import { bytesToHex } from "./hex-bytes";

const SHIFTS = [
  [7, 12, 17, 22],
  [5, 9, 14, 20],
  [4, 11, 16, 23],
  [6, 10, 15, 21],
] as const;
const SINES = Int32Array.from({ length: 64 }, (_, step) => Math.floor(Math.abs(Math.sin(step + 1)) * 2 ** 32));
const START = [0x67452301, 0xefcdab89, 0x98badcfe, 0x10325476] as const;

/** As proxies do it: of each UTF-16 unit only the low byte counts. Written out, because every visitor needs it at the first request. */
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

function digest(state: Int32Array, words: DataView, block: number): void {
  let [a = 0, b = 0, c = 0, d = 0] = state;
  for (let step = 0; step < 64; step++) {
    const round = step >> 4;
    const mixed = [(b & c) | (~b & d), (d & b) | (~d & c), b ^ c ^ d, c ^ (b | ~d)][round] ?? 0;
    const word = [step, 5 * step + 1, 3 * step + 5, 7 * step][round] ?? 0;
    const sum = (a + mixed + (SINES[step] ?? 0) + words.getInt32(block + (word % 16) * 4, true)) | 0;
    const shift = SHIFTS[round]?.[step % 4] ?? 0;
    [a, d, c, b] = [d, c, b, (b + ((sum << shift) | (sum >>> (32 - shift)))) | 0];
  }
  for (const [place, value] of [a, b, c, d].entries()) state[place] = (state[place] ?? 0) + value;
}

/** For texts of a megabyte while somebody types or scrolls: it takes a small part of the time of a digest. Every letter counts. */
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
