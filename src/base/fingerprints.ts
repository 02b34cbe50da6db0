/** Short marks of texts, by which equal requests and changed states are known. Neither protects anything. */
import { md5 } from "@noble/hashes/legacy.js";
import { bytesToHex } from "@noble/hashes/utils.js";

/** Characters of one byte are digested byte for byte, as proxies do it; a text with others as UTF-8. */
export function MD5(text: string): string {
  const bytes = /^[\0-\xff]*$/.test(text)
    ? Uint8Array.from(text, (character) => character.charCodeAt(0))
    : new TextEncoder().encode(text);
  return bytesToHex(md5(bytes));
}

/** In capitals, with every Latin letter moved on by 13 places. */
export function rot13(text: string): string {
  return text
    .toUpperCase()
    .replace(/[A-Z]/g, (letter) => String.fromCharCode(((letter.charCodeAt(0) - 65 + 13) % 26) + 65));
}
