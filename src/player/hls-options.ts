/** How the engine is tuned for recorded videos and for live streams. */
import type { HlsConfig, Level } from "hls.js";
import type { VideoFile } from "./video-records";

export interface HlsTuning {
  readonly isLive: boolean;
  /** Of live streams: 2 stays far behind, 3 close to what happens. */
  readonly latencyMode: number;
  /** Bytes a second, as the last player measured it. */
  readonly bandwidth: number | undefined;
}

const BEHIND = 5;
/** Milliseconds between two tries of a broken line, at most: nobody would wait longer. */
const LONGEST_PAUSE = 8000;

export function hlsConfig({ isLive, latencyMode, bandwidth }: HlsTuning): Partial<HlsConfig> {
  const live = latencyMode === 3 ? 2 : latencyMode === 2 ? 10 : BEHIND;
  return {
    capLevelToPlayerSize: true,
    liveSyncDurationCount: isLive ? live : BEHIND,
    liveDurationInfinity: true,
    // The engine decides, and begins with what the line is likely to bear
    startLevel: -1,
    backBufferLength: 90,
    ...(bandwidth && { abrEwmaDefaultEstimate: 8 * bandwidth, testBandwidth: false }),
    fragLoadPolicy: {
      default: {
        maxTimeToFirstByteMs: 10_000,
        maxLoadTimeMs: 60_000,
        timeoutRetry: { maxNumRetry: 2, retryDelayMs: 0, maxRetryDelayMs: 0 },
        errorRetry: { maxNumRetry: 3, retryDelayMs: 500, maxRetryDelayMs: LONGEST_PAUSE },
      },
    },
  };
}

/** Names a quality as the server does, with the frame rate if that is high: "1080p60". */
export function levelLabel(
  files: readonly VideoFile[],
): (level: Pick<Level, "height" | "width" | "bitrate">) => string {
  return ({ height, width, bitrate }) => {
    const shorter = Math.min(height || 0, width || 0);
    const file = files.find(({ resolution }) => resolution.id === shorter);
    if (file) return `${file.resolution.label}${(file.fps ?? 0) >= 50 ? file.fps : ""}`;
    if (height) return `${height}p`;
    if (width) return `${Math.round((width * 9) / 16)}p`;
    return bitrate ? `${Math.round(bitrate / 1000)}kbps` : "0";
  };
}
