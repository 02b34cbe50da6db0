/** Values and paths in the form of `hex-text.ts`, of which no character is lost. */
import { hexDecode, hexEncode } from "./hex-text";

/** Characters that don't come back as they went in. */
const LOST = /[^\0-\x7f\u03d0-\u044f]+/g;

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

function escaped(letters: string): string {
  return letters.replace(/[^]/g, (unit) => `\\u${unit.charCodeAt(0).toString(16).padStart(4, "0")}`);
}
