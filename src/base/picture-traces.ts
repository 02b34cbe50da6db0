/**
 * Cameras write into pictures where and with what they were taken, programs add names and histories. This takes all of it out and leaves the
 * pixels as they are. Whatever uploads a picture sends it through here.
 */

export interface CleanPicture {
  readonly type: "image/jpeg" | "image/png" | "image/gif" | "image/webp";
  readonly bytes: Uint8Array<ArrayBuffer>;
  /** How a viewer has to turn it, as EXIF counts: 1 is upright. It stays with a JPEG, and with nothing else. */
  readonly orientation: number;
}

/**
 * The picture without such traces. Nothing for pictures of other kinds and for broken ones: those have to be drawn
 * anew.
 */
export function cleanPicture(bytes: Uint8Array): CleanPicture | undefined {
  const found = KINDS.find(({ begins }) => begins.test(text(bytes, 0, 12)));
  if (!found) return undefined;
  const parts = new Parts(bytes);
  try {
    found.clean(bytes, parts);
  } catch (error) {
    if (error instanceof RangeError) return undefined;
    throw error;
  }
  return { type: found.type, bytes: parts.joined(), orientation: parts.orientation };
}

/** What is kept of a picture. */
class Parts {
  readonly #bytes: Uint8Array;
  readonly #kept: Uint8Array[] = [];
  orientation = 1;

  constructor(bytes: Uint8Array) {
    this.#bytes = bytes;
  }

  keep(start: number, end: number): void {
    if (end > this.#bytes.length) throw new RangeError("The picture ends too early");
    this.#kept.push(this.#bytes.subarray(start, end));
  }

  add(bytes: readonly number[], place = this.#kept.length): void {
    this.#kept.splice(place, 0, Uint8Array.from(bytes));
  }

  joined(): Uint8Array<ArrayBuffer> {
    const whole = new Uint8Array(this.#kept.reduce((size, { length }) => size + length, 0));
    let end = 0;
    for (const part of this.#kept) {
      whole.set(part, end);
      end += part.length;
    }
    return whole;
  }
}

type Clean = (bytes: Uint8Array, parts: Parts) => void;

const KINDS: readonly { readonly type: CleanPicture["type"]; readonly begins: RegExp; readonly clean: Clean }[] = [
  { type: "image/jpeg", begins: /^\xFF\xD8\xFF/, clean: cleanJpeg },
  { type: "image/png", begins: /^\x89PNG\r\n\x1A\n/, clean: cleanPng },
  { type: "image/gif", begins: /^GIF8/, clean: cleanGif },
  { type: "image/webp", begins: /^RIFF.{4}WEBP/s, clean: cleanWebp },
];

const SCAN = 0xda;
const END = 0xd9;

/** What follows the picture's end goes too: phones hide a small film there. */
function cleanJpeg(bytes: Uint8Array, parts: Parts): void {
  const view = viewOf(bytes);
  parts.keep(0, 2);
  let at = 2;
  for (;;) {
    if (view.getUint8(at) !== 0xff) throw new RangeError("No segment begins here");
    const marker = view.getUint8(at + 1);
    if (marker === 0xff) {
      at += 1;
      continue;
    }
    if (marker === END) break;
    const end = at + 2 + view.getUint16(at + 2);
    if (marker === 0xe1 && text(bytes, at + 4, 6) === "Exif\0\0")
      parts.orientation = orientationIn(bytes, at + 10, end);
    const next = marker === SCAN ? endOfScan(bytes, end) : end;
    if (isNeeded(marker, text(bytes, at + 4, 12))) parts.keep(at, next);
    at = next;
    // A photograph whose last lines are missing is still one
    if (marker === SCAN && at >= bytes.length) break;
  }
  parts.add([0xff, END]);
  if (parts.orientation !== 1) parts.add(onlyOrientation(parts.orientation), 1);
}

/** Besides the picture itself, what its colours need. */
function isNeeded(marker: number, content: string): boolean {
  if (marker === 0xfe) return false;
  if (marker < 0xe0 || marker > 0xef) return true;
  return ["JFIF\0", "ICC_PROFILE\0", "Adobe"].some((name) => content.startsWith(name));
}

function endOfScan(bytes: Uint8Array, start: number): number {
  for (let at = bytes.indexOf(0xff, start); at !== -1; at = bytes.indexOf(0xff, at + 1)) {
    const next = bytes[at + 1] ?? 0;
    const isData = next === 0 || next === 0xff || (next >= 0xd0 && next <= 0xd7);
    if (!isData) return at;
  }
  return bytes.length;
}

/** An EXIF segment that says nothing else. */
function onlyOrientation(orientation: number): readonly number[] {
  const directory = [0, 1, 0x01, 0x12, 0, 3, 0, 0, 0, 1, 0, orientation, 0, 0, 0, 0, 0, 0];
  const exif = [...bytesOf("Exif\0\0MM\0*"), 0, 0, 0, 8, ...directory];
  return [0xff, 0xe1, 0, exif.length + 2, ...exif];
}

function orientationIn(bytes: Uint8Array, start: number, end: number): number {
  try {
    const view = viewOf(bytes.subarray(start, end));
    const isLittle = view.getUint16(0) === 0x4949;
    const directory = view.getUint32(4, isLittle);
    for (let entry = 0; entry < view.getUint16(directory, isLittle); entry++) {
      const at = directory + 2 + entry * 12;
      if (view.getUint16(at, isLittle) !== 0x0112) continue;
      const orientation = view.getUint16(at + 8, isLittle);
      return orientation >= 1 && orientation <= 8 ? orientation : 1;
    }
  } catch {
    // The EXIF data can't be read, so nothing turns the picture
  }
  return 1;
}

/** Chunks of a PNG that are not the picture itself, but change how it looks. */
const PNG_LOOKS = "tRNS gAMA cHRM sRGB iCCP cICP sBIT bKGD pHYs acTL fcTL fdAT".split(" ");

function cleanPng(bytes: Uint8Array, parts: Parts): void {
  const view = viewOf(bytes);
  parts.keep(0, 8);
  let name = "";
  for (let at = 8; name !== "IEND";) {
    const end = at + 12 + view.getUint32(at);
    name = text(bytes, at + 4, 4);
    if (name === "eXIf") parts.orientation = orientationIn(bytes, at + 8, end - 4);
    if (/^[A-Z]/.test(name) || PNG_LOOKS.includes(name)) parts.keep(at, end);
    at = end;
  }
}

function cleanGif(bytes: Uint8Array, parts: Parts): void {
  const view = viewOf(bytes);
  const colours = (flags: number) => (flags & 0x80 ? 3 * 2 ** ((flags & 7) + 1) : 0);
  const afterBlocks = (start: number) => {
    let at = start;
    for (let size = view.getUint8(at); size > 0; size = view.getUint8(at)) at += size + 1;
    return at + 1;
  };
  let at = 13 + colours(view.getUint8(10));
  parts.keep(0, at);
  for (let sign = view.getUint8(at); sign !== 0x3b; sign = view.getUint8(at)) {
    if (sign !== 0x2c && sign !== 0x21) throw new RangeError("No block begins here");
    const end = afterBlocks(sign === 0x2c ? at + 11 + colours(view.getUint8(at + 9)) : at + 2);
    const label = sign === 0x21 ? view.getUint8(at + 1) : 0;
    const isNote = label === 0xfe || (label === 0xff && !/^(?:NETSCAPE|ANIMEXTS)/.test(text(bytes, at + 3, 8)));
    if (!isNote) parts.keep(at, end);
    at = end;
  }
  parts.keep(at, at + 1);
}

function cleanWebp(bytes: Uint8Array, parts: Parts): void {
  const view = viewOf(bytes);
  const whole = Math.min(view.getUint32(4, true) + 8, bytes.length);
  let size = 4;
  for (let at = 12; at + 8 <= whole;) {
    const length = view.getUint32(at + 4, true);
    const end = at + 8 + length + (length % 2);
    const name = text(bytes, at, 4);
    if (name === "EXIF") {
      const start = at + (text(bytes, at + 8, 6) === "Exif\0\0" ? 14 : 8);
      parts.orientation = orientationIn(bytes, start, end);
    } else if (name === "VP8X") {
      // Clears the flags that announce what is left out
      parts.add([...bytes.subarray(at, at + 8), view.getUint8(at + 8) & ~0x0c, ...bytes.subarray(at + 9, end)]);
      size += end - at;
    } else if (/^(?:VP8[ L]|ALPH|ANIM|ANMF|ICCP)$/.test(name)) {
      parts.keep(at, end);
      size += end - at;
    }
    at = end;
  }
  const length = [size, size >> 8, size >> 16, size >> 24].map((part) => part & 0xff);
  parts.add([...bytesOf("RIFF"), ...length, ...bytesOf("WEBP")], 0);
}

function viewOf(bytes: Uint8Array): DataView {
  return new DataView(bytes.buffer, bytes.byteOffset, bytes.byteLength);
}

function text(bytes: Uint8Array, start: number, length: number): string {
  return String.fromCharCode(...bytes.subarray(start, start + length));
}

function bytesOf(letters: string): readonly number[] {
  return [...new TextEncoder().encode(letters)];
}
