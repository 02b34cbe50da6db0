/** Bytes as text and back: Base64, data URLs, hexadecimal digits. Pictures, keys and uploads travel in these forms. */
import { bytesToHex } from "@noble/hashes/utils.js";
import { CodedError } from "./coded-error";
import { PageFile } from "./page-file";

/** The file's content as "data:<type>;base64,<bytes>". */
export function toDataURL(file: Blob): Promise<string> {
  return new Promise((resolve, reject) => {
    const reader = new FileReader();
    reader.addEventListener("load", () => resolve(reader.result as string));
    reader.addEventListener("error", () => reject(new CodedError("fileread", { cause: reader.error })));
    reader.readAsDataURL(file);
  });
}

export { toDataURL as getBase64 };

export function dataURLtoFile(dataurl: string, filename: string): File {
  const type = /^data:([^;,]*)/.exec(dataurl)?.[1] ?? "";
  return new PageFile([bytesOf(dataPart(dataurl))], filename, { type });
}

/** What follows the first comma of a data URL. */
export function dataPart(dataurl: string): string {
  return dataurl.slice(dataurl.indexOf(",") + 1);
}

export function b64toBlob(base64: string, type = ""): Blob {
  return new Blob([bytesOf(base64)], { type });
}

/** Reads the content of key files: bytes in Base64, which in turn are a text with percent escapes. */
export function b64_to_utf8(str: string): string {
  return decodeURIComponent(atob(str));
}

export function convertStringToArrayBuffer(base64: string): ArrayBuffer {
  return bytesOf(base64).buffer;
}

export function convertArrayBufferToString(arrayBuffer: ArrayBuffer): string {
  return btoa(byteString(new Uint8Array(arrayBuffer)));
}

export function bufferToHex(buffer: ArrayBuffer | ArrayLike<number>): string {
  return bytesToHex(new Uint8Array(buffer));
}

export const Base64Helper = {
  /** Line ends become LF. Each half of a surrogate pair is written by itself, as the readers of this form expect. */
  encode(input: string): string {
    const text = input.replaceAll("\r\n", "\n");
    let bytes = "";
    for (let index = 0; index < text.length; index++) {
      const unit = text.charCodeAt(index);
      if (unit < 0x80) bytes += String.fromCharCode(unit);
      else if (unit < 0x800) bytes += String.fromCharCode(0xc0 | (unit >> 6), 0x80 | (unit & 63));
      else bytes += String.fromCharCode(0xe0 | (unit >> 12), 0x80 | ((unit >> 6) & 63), 0x80 | (unit & 63));
    }
    return btoa(bytes);
  },

  decode(input: string): string {
    const bytes = atob(input.replace(/[^A-Za-z0-9+/=]/g, ""));
    let text = "";
    let index = 0;
    const next = () => bytes.charCodeAt(index++);
    while (index < bytes.length) {
      const first = next();
      if (first < 0x80) text += String.fromCharCode(first);
      else if (first >= 0xc0 && first < 0xe0) text += String.fromCharCode(((first & 31) << 6) | (next() & 63));
      else text += String.fromCharCode(((first & 15) << 12) | ((next() & 63) << 6) | (next() & 63));
    }
    return text;
  },

  fromFile: toDataURL,

  /** The file's bytes, one character for each. This isn't Base64, whatever the name says. */
  async fromFileToBase64(file: Blob): Promise<string> {
    return byteString(new Uint8Array(await file.arrayBuffer()));
  },

  async toFile(base64: string): Promise<File> {
    return dataURLtoFile(base64, "Filename");
  },

  async toFileFetch(base64: string): Promise<File> {
    return new PageFile([dataURLtoFile(base64, "")], "File name", { type: "image/png" });
  },
};

function bytesOf(base64: string): Uint8Array<ArrayBuffer> {
  const text = atob(base64);
  const bytes = new Uint8Array(text.length);
  for (let index = 0; index < text.length; index++) bytes[index] = text.charCodeAt(index);
  return bytes;
}

function byteString(bytes: Uint8Array): string {
  let text = "";
  // In pieces, because a call takes only so many arguments
  for (let start = 0; start < bytes.length; start += 0x8000)
    text += String.fromCharCode(...bytes.subarray(start, start + 0x8000));
  return text;
}
