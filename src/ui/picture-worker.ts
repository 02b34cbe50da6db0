/** Draws and encodes pictures beside the page, so that nothing on it stands still meanwhile. Driven by `picture-conversion.ts`. */

export interface Drawing {
  readonly picture: ImageBitmap;
  readonly width: number;
  readonly height: number;
  readonly type: string;
  readonly quality?: number;
  readonly gray?: boolean;
}

addEventListener("message", ({ data }: MessageEvent<Drawing>) => {
  draw(data).then(
    (file) => postMessage(file),
    () => postMessage(null),
  );
});

async function draw({ picture, width, height, type, quality, gray = false }: Drawing): Promise<Blob> {
  const canvas = new OffscreenCanvas(width, height);
  const context = canvas.getContext("2d", { willReadFrequently: gray });
  if (!context) throw new TypeError("No canvas");
  if (type === "image/jpeg") {
    // JPEG knows no transparency and would make it black
    context.fillStyle = "white";
    context.fillRect(0, 0, width, height);
  }
  context.imageSmoothingQuality = "high";
  context.drawImage(picture, 0, 0, width, height);
  if (gray) context.putImageData(grayOf(context.getImageData(0, 0, width, height)), 0, 0);
  return canvas.convertToBlob({ type, quality });
}

/** Red counts three times as much as green and blue. */
function grayOf(pixels: ImageData): ImageData {
  const { data } = pixels;
  for (let index = 0; index < data.length; index += 4) {
    const gray = (3 * (data[index] ?? 0) + (data[index + 1] ?? 0) + (data[index + 2] ?? 0)) / 3;
    data[index] = data[index + 1] = data[index + 2] = gray;
  }
  return pixels;
}
