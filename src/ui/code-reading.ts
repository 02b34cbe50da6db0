/** Reads the QR code in a picture. Sign-in and the list of accounts take keys from it. */
import { CodedError } from "../base/coded-error";
import { shrunk } from "./picture-sizes";

const LARGEST = 2048;

/** Fails with "nocode" when the picture shows none, and for files that are no pictures. */
export async function readCode(file: Blob): Promise<string> {
  try {
    const { default: decode } = await import("qr/decode.js");
    const picture = await createImageBitmap(file);
    const { width, height } = shrunk(picture, { width: LARGEST, height: LARGEST });
    const context = new OffscreenCanvas(width, height).getContext("2d");
    if (context) context.fillStyle = "white";
    // Some codes stand on a transparent ground
    context?.fillRect(0, 0, width, height);
    context?.drawImage(picture, 0, 0, width, height);
    const pixels = context?.getImageData(0, 0, width, height);
    if (!pixels) throw new TypeError("No canvas");
    return decode(pixels);
  } catch (cause) {
    throw new CodedError("nocode", { cause });
  }
}
