/**
 * Looks into films and makes them smaller, with the computer's own programs. Films come from strangers: what calls itself one may be a list of
 * other files, which would become a part of it and be published.
 */
import { existsSync } from "node:fs";
import { cpus } from "node:os";
import { CodedError } from "../src/base/coded-error";
import { MOST, type Probe } from "../src/base/film-probe";
import { runProgram } from "./encoder-process";

export interface Programs {
  readonly ffmpeg: string;
  readonly ffprobe: string;
}

export interface Film {
  readonly probe: Probe;
  /** Seconds; 0 when it doesn't say so. */
  readonly duration: number;
}

/** The formats of real films: none of them is a list of files. */
const CONTAINERS = "mov,matroska,avi,flv,mpegts,mpeg,asf,ogg";
const SAFE = ["-protocol_whitelist", "file", "-format_whitelist", CONTAINERS];
const WANTED = [
  "stream=codec_type,width,height,avg_frame_rate,bit_rate",
  "stream_side_data=rotation",
  "format=duration",
].join(":");
/** Milliseconds to look into a film. */
const LOOK = 60_000;
/**
 * How much shorter the smaller film may be: this part of its length and so many seconds. Sound and pictures seldom end
 * together.
 */
const LOSS = { part: 0.02, seconds: 1 };

interface Stream {
  readonly codec_type?: string;
  readonly width?: number;
  readonly height?: number;
  readonly avg_frame_rate?: string;
  readonly bit_rate?: string;
  readonly side_data_list?: readonly { readonly rotation?: number }[];
}

export async function inspect({ ffprobe }: Programs, path: string, signal: AbortSignal): Promise<Film> {
  const words = ["-v", "error", ...SAFE, "-of", "json", "-show_entries", WANTED, "-i", `file:${path}`];
  let text = "";
  await runProgram(ffprobe, words, AbortSignal.any([signal, AbortSignal.timeout(LOOK)]), (more) => (text += more));
  const { streams = [], format } = JSON.parse(text) as {
    readonly streams?: readonly Stream[];
    readonly format?: { readonly duration?: string };
  };
  const video = streams.find(({ codec_type }) => codec_type === "video");
  const audio = streams.find(({ codec_type }) => codec_type === "audio");
  if (!video?.width || !video.height) throw new CodedError("FFPROBE_MISSING_VIDEO_STREAM");
  // Phones lay upright films on their side
  const isTurned = video.side_data_list?.some(({ rotation = 0 }) => Math.abs(rotation) % 180 === 90);
  const [width, height] = isTurned ? [video.height, video.width] : [video.width, video.height];
  const [pictures, seconds] = (video.avg_frame_rate ?? "").split("/").map(Number);
  const probe = {
    width,
    height,
    ...known("frameRate", Number(pictures) / Number(seconds)),
    ...known("videoBitrate", Math.floor(Number(video.bit_rate) / 1000)),
    ...known("audioBitrate", Math.floor(Number(audio?.bit_rate) / 1000)),
  };
  return { probe, duration: Number(format?.duration) || 0 };
}

/** A value as the film tells it. It is left out where the film tells none, or an impossible one. */
function known<Name extends string>(name: Name, value: number): { readonly [Key in Name]?: number } {
  return (value > 0 && Number.isFinite(value) ? { [name]: value } : {}) as { readonly [Key in Name]?: number };
}

/** Writes the smaller film to `output`, where no whole one lies before this has settled. `progress` gets percents. */
export async function encode(
  programs: Programs,
  path: string,
  output: string,
  { probe, duration }: Film,
  signal: AbortSignal,
  progress: (percent: number) => void,
): Promise<void> {
  const { videoBitrate, audioBitrate, frameRate } = { ...MOST, ...probe };
  const words = [
    ["-nostdin", "-y", "-v", "error", "-nostats", "-progress", "pipe:1"],
    [...SAFE, "-i", `file:${path}`],
    ["-vcodec", "libx264", "-acodec", "libmp3lame", "-filter:v", "scale=-2:min'(720,ih)'"],
    ["-qmin", "25", "-qmax", "35", "-preset", "veryfast", "-threads", String(Math.ceil(cpus().length / 2))],
    ["-b:v", `${Math.min(MOST.videoBitrate, videoBitrate)}k`, "-b:a", `${Math.min(MOST.audioBitrate, audioBitrate)}k`],
    ["-r", String(Math.min(MOST.frameRate, frameRate)), "-f", "mp4", `file:${output}`],
  ].flat();
  await runProgram(programs.ffmpeg, words, signal, (text) => {
    const done = Number(text.match(/^out_time_us=(\d+)$/m)?.[1]) / 1e6;
    if (duration && done >= 0 && !signal.aborted) progress(Math.min(100, (done / duration) * 100));
  });
  if (!existsSync(output)) throw new CodedError("TRANSCODE_OUTPUT_MISSING");
  // On a full disk the encoder says that all went well, and so it does when the film breaks off
  const made = await inspect(programs, output, signal);
  if (made.duration < duration * (1 - LOSS.part) - LOSS.seconds) throw new RangeError("The film breaks off");
}
