/** Short marks of texts, by which equal requests and changed states are known. Neither protects anything. */
import { md5 } from "@noble/hashes/legacy.js";
import { bytesToHex } from "@noble/hashes/utils.js";

/** As proxies do it: of each UTF-16 unit only the low byte counts. */
export function MD5(text: string): string {
  return bytesToHex(md5(Uint8Array.from({ length: text.length }, (_, place) => text.charCodeAt(place))));
}

/** In capitals, with every Latin letter moved on by 13 places. */
export function rot13(text: string): string {
  return text
    .toUpperCase()
    .replace(/[A-Z]/g, (letter) => String.fromCharCode(((letter.charCodeAt(0) - 65 + 13) % 26) + 65));
}
