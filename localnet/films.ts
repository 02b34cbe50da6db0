/**
 * Videos that really play: every video of the world is the same small film in two sizes, streamed as video servers do. The hosts that posts
 * name answer with it. Live streams show it again and again.
 */
import { createHash } from "node:crypto";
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
/** Begins the paths of everything that streams. */
export const STREAMS = "hls/";
const DIGESTS = "segments-sha256.json";
/** Seconds of a piece, and how many of them a live stream keeps. */
const PIECE = 2;
const KEPT = 10;
const BEGIN = Date.now() - 2 * FILM_SECONDS * 1000;

export interface FilmHost {
  /** Address of the server, with a slash at its end. */
  readonly address: string;
  /** Address of the server by which its viewers find each other. */
  readonly tracker: string;
  video(uuid: string): VideoRecord | undefined;
}

/** Nothing for what concerns no video. */
export function filmReply({ method, path, headers }: Question, host: FilmHost): Reply | undefined {
  const [, uuid = "", rest] = /^api\/v1\/videos\/([\w-]{36})(\/views)?$/.exec(path) ?? [];
  if (uuid) {
    const video = host.video(uuid);
    if (!video) return { status: 404, body: { status: 404, detail: "Video not found" } };
    return rest ? { status: 204 } : method === "GET" ? { status: 200, body: record(video, host) } : undefined;
  }
  if (method !== "GET" || !path.startsWith(STREAMS)) return undefined;
  const [, name = "", file = ""] = /^[\w-]{36}\/([\w-]{36})-([\w.-]+)$/.exec(path.slice(STREAMS.length)) ?? [];
  const [, kind = "", isLive] = /^(\w+)(\.live)?\.m3u8$/.exec(file) ?? [];
  if (kind === "master") return playlist(master(name, isLive));
  if (file === DIGESTS) return { status: 200, body: digests(name) };
  const quality = kind || file.replace("-fragmented.mp4", "");
  const film = FILES.get(`${quality}.mp4`);
  if (!film) return { status: 404 };
  if (!kind) return part(film, headers.range);
  const whole = String(FILES.get(`${quality}.m3u8`)).replaceAll(`${quality}.mp4`, `${name}-${quality}-fragmented.mp4`);
  return playlist(isLive ? live(whole) : whole);
}

/** Real servers give a film's files a name of their own, which isn't the video's. */
function nameOf(uuid: string): string {
  return `${uuid.slice(9)}-${uuid.slice(0, 8)}`;
}

/** Of each piece, by the file that it lies in and its first and last byte. */
function digests(name: string): object {
  const files = QUALITIES.map(({ height }) => {
    const film = FILES.get(`${height}.mp4`) ?? Buffer.of();
    const ranges = String(FILES.get(`${height}.m3u8`)).matchAll(/BYTERANGE[:=]"?(\d+)@(\d+)/g);
    const pieces = [...ranges].map(([, length, from]) => {
      const [first, end] = [Number(from), Number(from) + Number(length)];
      return [`${first}-${end - 1}`, createHash("sha256").update(film.subarray(first, end)).digest("hex")];
    });
    return [`${name}-${height}-fragmented.mp4`, Object.fromEntries(pieces)];
  });
  return Object.fromEntries(files);
}

function record(video: VideoRecord, { address, tracker }: FilmHost): object {
  const folder = `${address}${STREAMS}${video.uuid}/${nameOf(video.uuid)}-`;
  const files = QUALITIES.map(({ height }) => ({
    resolution: { id: height, label: `${height}p` },
    fps: 10,
    fileDownloadUrl: `${folder}${height}-fragmented.mp4`,
  }));
  const playlistUrl = `${folder}master${video.isLive ? ".live" : ""}.m3u8`;
  return {
    id: 1,
    ...video,
    duration: video.isLive ? 0 : FILM_SECONDS,
    aspectRatio: 1.7778,
    trackerUrls: [tracker],
    streamingPlaylists: [{ type: 1, playlistUrl, segmentsSha256Url: folder + DIGESTS, redundancies: [], files }],
  };
}

function master(name: string, kind = ""): string {
  const streams = QUALITIES.map(
    ({ height, bandwidth }) =>
      `#EXT-X-STREAM-INF:BANDWIDTH=${bandwidth},RESOLUTION=${(height * 16) / 9}x${height},FRAME-RATE=10,CODECS="${CODECS}"\n${name}-${height}${kind}.m3u8`,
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
