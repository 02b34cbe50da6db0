/** What a film is like, and whether it gains by being made smaller before it travels. The page and the desktop's process both ask. */
export interface Probe {
  /** Pixels. */
  readonly width: number;
  readonly height: number;
  /** kbit/s. Not every film says its own, and a silent one has no sound. */
  readonly videoBitrate?: number;
  readonly audioBitrate?: number;
  readonly frameRate?: number;
}

/** What a smaller film has at most. */
export const MOST = { width: 1280, height: 720, videoBitrate: 2600, audioBitrate: 256, frameRate: 25 };

/** Why a film stays as it is; nothing when making it smaller is worth the work. */
export function preCheck(probe: Probe): string | undefined {
  if (probe.width < probe.height) return "VERTICAL_VIDEO_NOT_SUPPORTED";
  const isLarge = (Object.keys(MOST) as (keyof Probe)[]).some((name) => (probe[name] ?? 0) > MOST[name]);
  return isLarge ? undefined : "NO_TRANSCODE_NEEDED";
}
