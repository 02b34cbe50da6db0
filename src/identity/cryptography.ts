/**
 * Encrypts texts under a key that is a text itself: the stored secret phrase, and the keys of further accounts. The keys are random
 * and long; this is no protection for passwords.
 */
import { bytesToHex, hexToBytes } from "../base/hex-bytes";

/** How texts that are encrypted today begin. Older ones are hexadecimal digits only, which never begin so. */
const MARKER = "v2:";
/** Older versions began the encryption of every text with these same bytes. */
const OLD_START = Uint8Array.of(151, 7, 96, 143, 58, 170, 11, 182, 89, 64, 117, 45, 198, 6, 139, 77);
const START_LENGTH = 16;

/** Pages without a certificate can't encrypt: browsers hide the tools from them. */
export function canEncrypt(): boolean {
  return globalThis.crypto?.subtle !== undefined;
}

/** Random digits from a source that nobody can foresee. */
export function randomHex(bits = 256): string {
  return bytesToHex(crypto.getRandomValues(new Uint8Array(bits / 8)));
}

export function isOldForm(encrypted: string): boolean {
  return !encrypted.startsWith(MARKER);
}

export async function encrypt(text: string, key: string): Promise<string> {
  const start = crypto.getRandomValues(new Uint8Array(START_LENGTH));
  const bytes = new TextEncoder().encode(text);
  const sealed = await crypto.subtle.encrypt({ name: "AES-CBC", iv: start }, await keyOf(key), bytes);
  return MARKER + bytesToHex(start) + bytesToHex(new Uint8Array(sealed));
}

/** Fails for most wrong keys; with some others it answers nonsense. */
export async function decrypt(encrypted: string, key: string): Promise<string> {
  const isOld = isOldForm(encrypted);
  const bytes = Uint8Array.from(hexToBytes(isOld ? encrypted : encrypted.slice(MARKER.length)));
  const start = isOld ? OLD_START : bytes.subarray(0, START_LENGTH);
  const sealed = isOld ? bytes : bytes.subarray(START_LENGTH);
  const text = await crypto.subtle.decrypt({ name: "AES-CBC", iv: start }, await keyOf(key), sealed);
  return new TextDecoder().decode(text);
}

/** The way from a key's text to the key that all versions share. */
async function keyOf(text: string): Promise<CryptoKey> {
  const password = Uint8Array.from(text, (character) => character.charCodeAt(0));
  const base = await crypto.subtle.importKey("raw", password, "PBKDF2", false, ["deriveBits"]);
  const salt = new TextEncoder().encode("vombix");
  const bits = await crypto.subtle.deriveBits({ name: "PBKDF2", hash: "SHA-1", salt, iterations: 1 }, base, 128);
  const digits = new TextEncoder().encode(bytesToHex(new Uint8Array(bits)));
  return crypto.subtle.importKey("raw", digits, "AES-CBC", false, ["encrypt", "decrypt"]);
}
