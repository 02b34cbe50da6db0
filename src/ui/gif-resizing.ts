/** Small moving pictures, for the profile pictures of people who may have one. */
import { dataURLtoFile } from "../base/base64";
import { CodedError } from "../base/coded-error";
import type { Size } from "./picture-sizes";

/** The middle of a GIF at another size, with all its frames. Takes and answers a data URL; fails with "picture". */
export async function resizeGif(gif: string, { width, height }: Size): Promise<string> {
  const worker = new Worker(new URL("./gif-worker.ts", import.meta.url), { type: "module" });
  try {
    const made = await new Promise<string | null>((resolve) => {
      worker.addEventListener("message", ({ data }: MessageEvent<string | null>) => resolve(data));
      worker.addEventListener("error", () => resolve(null));
      worker.postMessage({ gif: dataURLtoFile(gif, ""), size: { width, height } }, []);
    });
    if (!made) throw new CodedError("picture");
    return made;
  } finally {
    worker.terminate();
  }
}
