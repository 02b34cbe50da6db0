/**
 * Videos that really play: every video of the world is the same small film in two sizes, streamed as video servers do. The hosts that posts
 * name answer with it. Live streams show it again and again.
 */
import { readdirSync, readFileSync } from "node:fs";
import { join } from "node:path";
import type { VideoRecord } from "../src/net/wire/records";
import type { Question, Reply } from "./server";

const FOLDER = join(import.meta.dirname, "films");
/** Read at once, so that no address can reach any other file. */
const FILES = new Map(
  readdirSync(FOLDER)
    .filter((name) => /\.(?:mp4|m3u8)$/.test(name))
    .map((name) => [name, readFileSync(join(FOLDER, name))]),
);
const QUALITIES = [
  { height: 90, bandwidth: 24_000 },
  { height: 180, bandwidth: 40_000 },
] as const;
const CODECS = "avc1.42E01E,opus";

export const FILM_SECONDS = 24;
/** Seconds of a piece, and how many of them a live stream keeps. */
const PIECE = 2;
const KEPT = 10;
const BEGIN = Date.now() - 2 * FILM_SECONDS * 1000;

export interface FilmHost {
  /** Address of the server, with a slash at its end. */
  readonly address: string;
  video(uuid: string): VideoRecord | undefined;
}

/** Nothing for what concerns no video. */
export function filmReply({ method, path, headers }: Question, host: FilmHost): Reply | undefined {
  const [, uuid = "", rest] = /^api\/v1\/videos\/([\w-]{36})(\/views)?$/.exec(path) ?? [];
  if (uuid) {
    const video = host.video(uuid);
    if (!video) return { status: 404, body: { status: 404, detail: "Video not found" } };
    return rest ? { status: 204 } : method === "GET" ? { status: 200, body: record(video, host.address) } : undefined;
  }
  if (method !== "GET" || !path.startsWith("films/")) return undefined;
  const name = path.slice("films/".length);
  // A name of its own for each video, as real servers have it
  if (/^[\w-]{36}\.m3u8$/.test(name)) return playlist(master());
  if (/^[\w-]{36}\.live\.m3u8$/.test(name)) return playlist(master("live-"));
  const file = FILES.get(name.replace(/^live-/, ""));
  if (!file) return { status: 404 };
  if (!name.endsWith(".m3u8")) return part(file, headers.range);
  return playlist(name.startsWith("live-") ? live(String(file)) : file);
}

function record(video: VideoRecord, address: string): object {
  const files = QUALITIES.map(({ height }) => ({
    resolution: { id: height, label: `${height}p` },
    fps: 10,
    fileDownloadUrl: `${address}films/${height}.mp4`,
  }));
  const playlistUrl = `${address}films/${video.uuid}${video.isLive ? ".live" : ""}.m3u8`;
  return {
    ...video,
    id: 1,
    duration: video.isLive ? 0 : FILM_SECONDS,
    aspectRatio: 1.7778,
    trackerUrls: [],
    streamingPlaylists: [{ type: 1, playlistUrl, redundancies: [], files }],
  };
}

function master(kind = ""): string {
  const streams = QUALITIES.map(
    ({ height, bandwidth }) =>
      `#EXT-X-STREAM-INF:BANDWIDTH=${bandwidth},RESOLUTION=${(height * 16) / 9}x${height},FRAME-RATE=10,CODECS="${CODECS}"\n${kind}${height}.m3u8`,
  );
  return `#EXTM3U\n#EXT-X-VERSION:7\n${streams.join("\n")}\n`;
}

/** The pieces that the clock has come to by now. */
function live(whole: string): string {
  const pieces = whole.match(/#EXTINF.*\n.*\n.*/g) ?? [];
  const next = Math.floor((Date.now() - BEGIN) / 1000 / PIECE);
  const lines = Array.from({ length: KEPT }, (_, index) => {
    const place = (next - KEPT + index) % pieces.length;
    return `${place === 0 ? "#EXT-X-DISCONTINUITY\n" : ""}${pieces[place]}`;
  });
  const first = next - KEPT;
  return [
    "#EXTM3U\n#EXT-X-VERSION:7",
    `#EXT-X-TARGETDURATION:${PIECE + 1}`,
    `#EXT-X-MEDIA-SEQUENCE:${first}`,
    // Counts those that have left the list
    `#EXT-X-DISCONTINUITY-SEQUENCE:${Math.ceil(first / pieces.length)}`,
    /#EXT-X-MAP.*/.exec(whole)?.[0],
    `#EXT-X-PROGRAM-DATE-TIME:${new Date(BEGIN + first * PIECE * 1000).toISOString()}`,
    ...lines,
  ].join("\n");
}

function playlist(body: string | Buffer): Reply {
  return { status: 200, headers: { "content-type": "application/vnd.apple.mpegurl" }, body };
}

function part(file: Buffer, range = ""): Reply {
  const headers = { "content-type": "video/mp4", "accept-ranges": "bytes" };
  const [, from, to] = /^bytes=(\d+)-(\d*)$/.exec(range) ?? [];
  if (from === undefined) return { status: 200, headers, body: file };
  const [start, end] = [Number(from), Math.min(to ? Number(to) : Infinity, file.length - 1)];
  if (start > end) return { status: 416 };
  return {
    status: 206,
    headers: { ...headers, "content-range": `bytes ${start}-${end}/${file.length}` },
    body: file.subarray(start, end + 1),
  };
}
