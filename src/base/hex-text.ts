/**
 * Texts as hexadecimal digits, two for each character: signed messages, chat names, paths of mini-apps and requests in links.
 * The form has room for ASCII and Cyrillic letters only, and every client of the network reads it in the same way.
 */

const CYRILLIC = 0x350;
/** Characters without a place in the form become question marks; `hexEncodeJson` in `whole-hex-text.ts` keeps all of them. */
export function hexEncode(text: string): string {
  let hex = "";
  for (let index = 0; index < text.length; index++) {
    const unit = text.charCodeAt(index);
    const byte = unit > 0xff ? unit - CYRILLIC : unit;
    hex += (byte >= 0 && byte <= 0xff ? byte : 0x3f).toString(16).padStart(2, "0");
  }
  return hex;
}

export function hexDecode(hex: string): string {
  const digits = hex.trim();
  let text = "";
  for (let index = 0; index + 1 < digits.length; index += 2) {
    const pair = /^[\da-f]*/i.exec(digits.slice(index, index + 2))?.[0] ?? "";
    const byte = Number.parseInt(pair, 16) || 0;
    text += String.fromCharCode(byte < 0x80 ? byte : byte + CYRILLIC);
  }
  return text;
}
