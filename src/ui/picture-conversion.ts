/**
 * Pictures in another size, format or colour, as data URLs: before an upload, when one is saved or shared, before a code is
 * read from one. A source is an address or a data URL. What cannot be read or drawn fails with the code "picture".
 */
import { dataURLtoFile, toDataURL } from "../base/base64";
import { CodedError, codeOf } from "../base/coded-error";
import { makeid } from "../base/ids";
import { schemeOf } from "../base/safe-url";
import { fetchFile } from "../page/requests";
import { NOISE } from "./canvas-noise";
import { covering, fits, shrunk, sizeOf, type Size } from "./picture-sizes";
import { inWorker } from "./picture-work";
import type { Drawing, TakenPicture } from "./picture-worker";

const QUALITY = 0.85;

export interface NamedPicture {
  readonly base64: string;
  readonly name?: string;
}

/**
 * Makes a picture that somebody has chosen ready to leave the device: upright, within the box, without place and camera. One that fits keeps
 * its pixels, and a GIF moves on.
 */
export function takePicture(photo: Blob | string, box: Size): Promise<TakenPicture> {
  return inWorker({ photo, box });
}

/** A picture's bytes for a host. Nothing is left in them but the picture and how it has to be turned. */
export function cleanBytes(picture: Blob | string): Promise<Blob> {
  return inWorker({ upload: picture });
}

/** The picture as a data URL. */
export async function srcToData(src: string): Promise<string> {
  return schemeOf(src) === "data:" ? src : toDataURL(await fetchFile(src));
}

/** Makes the picture fit into the box. What fits already comes back unchanged, unless a quality is asked for. */
export const resize = resizer(shrunk);

export { resize as resizePromise };

/** Makes the picture cover the box: one side gets its limit, the other is at least as long. Else like `resize`. */
export const resizeFit = resizer(covering);

/** Like `resize`, but always encoded anew. */
export function resizeNew(src: string, width: number, height: number, format?: string): Promise<string> {
  return resize(src, width, height, format, QUALITY);
}

/** Makes a JPEG of everything whose name does not say that it is one, or a PNG. */
export async function imagetojpegifneed(file: NamedPicture): Promise<NamedPicture> {
  const [stem, format] = file.name?.split(".") ?? [];
  if (format === "png" || format === "jpg" || format === "jpeg") return file;
  const picture = await readPicture(file.base64);
  const base64 = await draw({ picture, ...sizeOf(picture), type: "image/jpeg", quality: 1 });
  return { base64, name: `${stem || makeid()}.jpg` };
}

/** All of them as JPEG, in the order given. */
export function convertimages(images: readonly string[]): Promise<string[]> {
  return Promise.all(images.map(async (src) => (await imagetojpegifneed({ base64: await srcToData(src) })).base64));
}

/** A grey copy as PNG, from which codes are read. */
export async function grayscaleImage(src: string): Promise<string> {
  const picture = await readPicture(src);
  return draw({ picture, ...sizeOf(picture), type: "image/png", gray: true });
}

function resizer(resized: (picture: Size, box: Size) => Size) {
  return async (src: string, width: number, height: number, format = "jpeg", quality?: number): Promise<string> => {
    const picture = await readPicture(src);
    const box = { width, height };
    if (quality === undefined && fits(picture, box)) {
      picture.close();
      return src;
    }
    const type = `image/${format}`;
    return draw({ picture, ...sizeOf(resized(picture, box)), type, quality: quality ?? QUALITY }).catch((error) => {
      if (codeOf(error) === NOISE) return src;
      throw error;
    });
  };
}

export async function readPicture(src: string): Promise<ImageBitmap> {
  const data = await srcToData(src);
  try {
    // Only the page can paint an SVG
    if (data.startsWith("data:image/svg")) {
      const painting = new Image();
      painting.src = data;
      await painting.decode();
      return await createImageBitmap(painting);
    }
    return await createImageBitmap(dataURLtoFile(data, ""));
  } catch (cause) {
    throw new CodedError("picture", { cause });
  }
}

async function draw(drawing: Drawing): Promise<string> {
  return toDataURL(await inWorker<Blob>(drawing, [drawing.picture]));
}
