/** Making videos smaller before they travel: only the desktop's shell can, and only for those that gain by it. */
export interface Probe {
  /** Pixels. */
  readonly width: number;
  readonly height: number;
  /** kbit/s; a silent film has none. */
  readonly videoBitrate: number;
  readonly audioBitrate?: number;
  readonly frameRate: number;
}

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

/** Nothing when it is worth the work. */
export function preCheck({ width, height, videoBitrate, audioBitrate = 0, frameRate }: Probe): string | undefined {
  if (width < height) return "VERTICAL_VIDEO_NOT_SUPPORTED";
  const isLarge = width > 1280 || height > 720 || videoBitrate > 2600 || audioBitrate > 256 || frameRate > 25;
  return isLarge ? undefined : "NO_TRANSCODE_NEEDED";
}
