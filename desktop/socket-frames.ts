/** How frames travel over the socket: the length of their words, the words as JSON, and then the bytes that they speak of, as they are. */

const LENGTH = 4;
/** Bytes of a frame from a page. Who sends more loses the connection. */
export const LARGEST = 64 * 1024 * 1024;

export function packFrame(frame: object): Uint8Array<ArrayBuffer> {
  const parts: Uint8Array[] = [];
  // Stands in the text where bytes belong. It is random, so that no words in a post can pass for it
  const mark = crypto.randomUUID();
  const text = JSON.stringify({ mark, frame }, function (this: Readonly<Record<string, unknown>>, key, value: unknown) {
    // Node's own kind of bytes has turned into a list of numbers by now
    const original = this[key];
    if (original instanceof Uint8Array) return `${mark}${original.length} ${parts.push(original)}`;
    return value === undefined && Array.isArray(this) ? mark : value;
  });
  const words = new TextEncoder().encode(text);
  const packed = new Uint8Array(parts.reduce((sum, { length }) => sum + length, LENGTH + words.length));
  new DataView(packed.buffer).setUint32(0, words.length);
  packed.set(words, LENGTH);
  let end = LENGTH + words.length;
  for (const part of parts) {
    packed.set(part, end);
    end += part.length;
  }
  return packed;
}

/** Fails if `packed` isn't a frame. The frame's bytes aren't copied: they stay where they are in `packed`. */
export function readFrame(packed: Uint8Array): unknown {
  let end = LENGTH + new DataView(packed.buffer, packed.byteOffset, packed.length).getUint32(0);
  const text = new TextDecoder("utf-8", { fatal: true }).decode(packed.subarray(LENGTH, end));
  const { mark } = JSON.parse(text) as { readonly mark?: unknown };
  if (typeof mark !== "string" || mark.length !== 36) throw new TypeError("No frame");
  const { frame } = JSON.parse(text, (key, value: unknown) => {
    if (key === "mark" || typeof value !== "string" || !value.startsWith(mark)) return value;
    // Stands for `undefined` in a list, whose place stays empty
    if (value === mark) return undefined;
    const length = Number.parseInt(value.slice(mark.length), 10);
    return packed.subarray(end, (end += length));
  }) as { readonly frame?: unknown };
  return frame;
}
