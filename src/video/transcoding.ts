/** Making videos smaller before they travel: only the desktop's shell can, and only for those that gain by it. */
import type { Probe } from "../base/film-probe";

export interface Transcoded {
  readonly resultSize: number;
  getChunk(from: number, to: number): Promise<Blob>;
  /** The file goes. */
  close(): Promise<void>;
}

export interface TranscodingWatch {
  /** A reason to leave the file as it is. */
  preCheck(probe: Probe): string | undefined;
  /** 0 to 1, of getting ready and of the work itself. */
  progress(stage: "binaries" | "processing", done: number): void;
  readonly signal: AbortSignal;
}
