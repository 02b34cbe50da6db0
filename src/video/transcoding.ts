/** Making videos smaller before they travel: only the desktop's shell can, and only for those that gain by it. */
import type { Probe } from "../base/film-probe";
import type { VideoFile } from "./uploader";

export interface Transcoded {
  readonly resultSize: number;
  getChunk(from: number, to: number): Promise<Blob>;
  /** Deletes what was made. */
  close(): Promise<void>;
}

export interface TranscodingWatch {
  /** A reason to leave the file as it is. */
  preCheck(probe: Probe): string | undefined;
  /** 0 to 1, of getting ready and of the work itself. */
  progress(stage: "binaries" | "processing", done: number): void;
  readonly signal: AbortSignal;
}

type Upload = (film: VideoFile, read?: Transcoded["getChunk"]) => Promise<string>;

/** Answers the video's link. If what was made of the film can't be read to its end, the film goes as it was chosen. */
export async function uploadMade(
  file: File,
  made: Transcoded,
  upload: Upload,
  { signal }: { readonly signal: AbortSignal },
): Promise<string> {
  const { name, type, lastModified } = file;
  let isLost = false;
  const read: Transcoded["getChunk"] = (from, to) =>
    made.getChunk(from, to).catch((error: unknown) => {
      isLost = true;
      throw error;
    });
  const link = await upload({ name, type, lastModified, size: made.resultSize }, read).catch((error: unknown) => {
    if (!isLost || signal.aborted) throw error;
  });
  void made.close().catch(() => {});
  return link ?? upload(file);
}
