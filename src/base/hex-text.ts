/**
 * Texts as hexadecimal digits, two for each character: signed messages, chat names, paths of mini-apps and requests in links.
 * The form has room for ASCII and Cyrillic letters only, and every client of the network reads it in the same way.
 */

const CYRILLIC = 0x350;
/** Characters that don't come back as they went in. */
const LOST = /[^\0-\x7f\u03d0-\u044f]+/g;

/** Characters without a place in the form become question marks; `hexEncodeJson` keeps all of them. */
export function hexEncode(text: string): string {
  let hex = "";
  for (let index = 0; index < text.length; index++) {
    const unit = text.charCodeAt(index);
    const byte = unit > 0xff ? unit - CYRILLIC : unit;
    hex += (byte >= 0 && byte <= 0xff ? byte : 0x3f).toString(16).padStart(2, "0");
  }
  return hex;
}

/** A value as JSON in hex text, with escapes where the form would lose a character; whoever parses the JSON undoes them. */
export function hexEncodeJson(value: object): string {
  return hexEncode(JSON.stringify(value).replace(LOST, escaped));
}

/**
 * A path inside a mini-app, for links. Letters without a place in the form become percent escapes with small letters
 * ("%d0"). Browsers write capitals there, so `hexDecodePath` undoes these alone and leaves what the app itself has
 * written.
 */
export function hexEncodePath(path: string): string {
  const whole = path.replace(/\p{Surrogate}/gu, "\ufffd");
  return hexEncode(whole.replace(LOST, (letters) => encodeURIComponent(letters).toLowerCase()));
}

export function hexDecodePath(hex: string): string {
  return hexDecode(hex).replace(/(?:%[89a-f][\da-f])+/g, (letters) => {
    try {
      return decodeURIComponent(letters);
    } catch {
      return letters;
    }
  });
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

function escaped(letters: string): string {
  return letters.replace(/[^]/g, (unit) => `\\u${unit.charCodeAt(0).toString(16).padStart(4, "0")}`);
}
