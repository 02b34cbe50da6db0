/** Round faces for the system's own notices, which can't round a picture themselves. */
import { safeUrl } from "../base/safe-url";
import { waitPromise } from "../base/wait";

/** A notice without a face is better than a late one. */
const PATIENCE = 10_000;

/**
 * The middle of a picture with round corners, as a PNG in a data URL; the empty text for one that can't be had. Several radii are those of the
 * corners from the upper left onwards, as in styles.
 */
export async function drawRoundedImage(
  url: string,
  radius: number | readonly number[],
  width?: number,
  height?: number,
): Promise<string> {
  const address = safeUrl(url, "media");
  if (address === "") return "";
  const drawn = draw(address, [radius].flat(), width, height).catch(() => "");
  return Promise.race([drawn, waitPromise(PATIENCE).then(() => "")]);
}

async function draw(address: string, radii: readonly number[], width?: number, height?: number): Promise<string> {
  const picture = new Image();
  // Without it a picture from elsewhere could be drawn, but not read back
  if (new URL(address, location.href).origin !== location.origin) picture.crossOrigin = "anonymous";
  picture.src = address;
  await picture.decode();
  const { naturalWidth, naturalHeight } = picture;
  const side = Math.min(naturalWidth, naturalHeight);
  const size = { width: width || naturalWidth, height: height || naturalHeight };
  const canvas = Object.assign(document.createElement("canvas"), size);
  const context = canvas.getContext("2d");
  if (!context) return "";
  context.roundRect(0, 0, size.width, size.height, [...radii]);
  context.clip();
  const [left, top] = [(naturalWidth - side) / 2, (naturalHeight - side) / 2];
  context.drawImage(picture, left, top, side, side, 0, 0, size.width, size.height);
  return canvas.toDataURL("image/png");
}
