/**
 * Videos that really play, in two sizes, streamed as video servers do: the same small film for all, or where people look around, each picture's
 * own. The hosts that posts name answer with it. Live streams show the small one again and again.
 */
import { createHash } from "node:crypto";
import type { VideoRecord } from "../src/net/wire/records";
import { FILM_SECONDS, type Reel, reelOf, type Size, SMALL_REEL } from "./reels";
import type { Question, Reply } from "./server";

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

/** What goes wrong with all films of a server until it is taken back. */
export interface FilmFaults {
  /** Accepts whatever is asked of a film, and never answers. */
  readonly isSilent?: boolean;
  /** Bytes a second of each answer. */
  readonly pace?: number;
  /** Answers a question for a part with the whole file. */
  readonly ignoresRanges?: boolean;
  /** Sends pieces of the right size with something else in them. */
  readonly sendsRubbish?: boolean;
  readonly digests?: "missing" | "wrong" | "silent";
}

/** The films of one server: how long they are, what it has sent of them, and what goes wrong. */
export class Films {
  /** Longer ones show the small film again and again. */
  seconds = FILM_SECONDS;
  /** Each shows what its card shows, and lasts as long as the card says. */
  areOnShow = false;
  faults: FilmFaults = {};
  /** Bytes by the path of the film's file, for tests to read. */
  readonly sent = new Map<string, number>();

  async reply(question: Question, host: FilmHost): Promise<Reply | undefined> {
    const { path } = question;
    const [uuid = ""] = /[\w-]{36}/.exec(path) ?? [];
    const video = this.areOnShow ? host.video(uuid) : undefined;
    const seconds = video?.duration || this.seconds;
    const reel = video && !video.isLive ? reelOf(video.previewPath) : SMALL_REEL;
    if (!path.startsWith(STREAMS)) return filmReply(question, host, seconds, reel);
    const { isSilent, pace, ignoresRanges, sendsRubbish, digests: wrong } = this.faults;
    const isDigests = path.endsWith(DIGESTS);
    if (isSilent || (isDigests && wrong === "silent")) return new Promise(() => {});
    if (isDigests && wrong === "missing") return { status: 404 };
    const { range, ...headers } = question.headers;
    const reply = filmReply(ignoresRanges ? { ...question, headers } : question, host, seconds, reel);
    if (isDigests && wrong === "wrong")
      return { status: 200, body: JSON.stringify(reply?.body).replace(/[\da-f]{64}/g, "0".repeat(64)) };
    const body = reply?.body;
    if (!reply || !path.endsWith(".mp4") || !Buffer.isBuffer(body)) return reply;
    this.sent.set(path, (this.sent.get(path) ?? 0) + body.length);
    // The beginning that all pieces need stays as it is
    const isPiece = range !== undefined && !range.startsWith("bytes=0-");
    return { ...reply, ...(pace && { pace }), ...(sendsRubbish && isPiece && { body: Buffer.alloc(body.length, 7) }) };
  }

  /** Bytes that whoever watches a film to its end in this quality has got. */
  size(height: 90 | 180): number {
    const size = SMALL_REEL.sizes.find((one) => one.height === height);
    return piecesOf(size, this.seconds).reduce((sum, { length }) => sum + length, 0);
  }

  /** All that it has sent of films since the last call. */
  takeSent(): number {
    const all = [...this.sent.values()].reduce((sum, bytes) => sum + bytes, 0);
    this.sent.clear();
    return all;
  }
}

/** Answers questions about videos; nothing for all others. */
export function filmReply(
  { method, path, headers }: Question,
  host: FilmHost,
  seconds = FILM_SECONDS,
  reel = SMALL_REEL,
): Reply | undefined {
  const [, uuid = "", rest] = /^api\/v1\/videos\/([\w-]{36})(\/views)?$/.exec(path) ?? [];
  if (uuid) {
    const video = host.video(uuid);
    if (!video) return { status: 404, body: { status: 404, detail: "Video not found" } };
    return rest
      ? { status: 204 }
      : method === "GET"
        ? { status: 200, body: record(video, host, seconds, reel) }
        : undefined;
  }
  if (method !== "GET" || !path.startsWith(STREAMS)) return undefined;
  const [, name = "", file = ""] = /^[\w-]{36}\/([\w-]{36})-([\w.-]+)$/.exec(path.slice(STREAMS.length)) ?? [];
  const [, kind = "", isLive] = /^(\w+)(\.live)?\.m3u8$/.exec(file) ?? [];
  if (kind === "master") return playlist(master(reel, name, isLive));
  if (file === DIGESTS) return { status: 200, body: digests(reel, name, seconds) };
  const quality = kind || file.replace(/-fragmented(?:-\d+)?\.mp4$/, "");
  const size = reel.sizes.find(({ height }) => String(height) === quality);
  if (!size) return { status: 404 };
  if (!kind) return part(size.film, headers.range);
  const files = `${name}-${quality}-fragmented`;
  const once = size.playlist.replaceAll(`${quality}.mp4`, `${files}.mp4`);
  if (isLive) return playlist(live(once));
  return playlist(seconds > FILM_SECONDS ? longer(size, files, seconds) : once);
}

interface Piece {
  /** How often the small film has run before. */
  readonly round: number;
  readonly first: number;
  readonly length: number;
  readonly seconds: number;
}

function piecesOf(size: Size | undefined, seconds: number): readonly Piece[] {
  const small = [...(size?.playlist ?? "").matchAll(/#EXTINF:([\d.]+),\n#EXT-X-BYTERANGE:(\d+)@(\d+)/g)].map(
    ([, length, bytes, first]) => ({ seconds: Number(length), length: Number(bytes), first: Number(first) }),
  );
  const count = Math.ceil((seconds / FILM_SECONDS) * small.length);
  return Array.from({ length: Math.ceil(count / small.length) }, (_, round) =>
    small.map((piece) => ({ ...piece, round })),
  )
    .flat()
    .slice(0, count);
}

/** Each round has an address of its own: loaders know pieces by address and place in the file. */
function fileOf(files: string, round: number): string {
  return `${files}${round > 0 ? `-${round}` : ""}.mp4`;
}

function longer(size: Size, files: string, seconds: number): string {
  const [head = ""] = size.playlist.split("#EXTINF", 1);
  const lines = piecesOf(size, seconds).map(
    ({ round, first, length, seconds: lasts }, place, all) =>
      `${round > (all[place - 1]?.round ?? 0) ? "#EXT-X-DISCONTINUITY\n" : ""}#EXTINF:${lasts},\n#EXT-X-BYTERANGE:${length}@${first}\n${fileOf(files, round)}\n`,
  );
  return `${head.replaceAll(`${size.height}.mp4`, `${files}.mp4`)}${lines.join("")}#EXT-X-ENDLIST\n`;
}

/** Real servers give a film's files a name of their own, which isn't the video's. */
function nameOf(uuid: string): string {
  return `${uuid.slice(9)}-${uuid.slice(0, 8)}`;
}

/** The digest of each piece, by the file that it lies in and its first and last byte. */
function digests({ sizes }: Reel, name: string, seconds: number): object {
  const files: Record<string, Record<string, string>> = {};
  for (const size of sizes) {
    const { height, film } = size;
    const beginning = Number(/BYTERANGE="(\d+)@0"/.exec(size.playlist)?.[1]);
    for (const { round, first, length } of [{ round: 0, first: 0, length: beginning }, ...piecesOf(size, seconds)]) {
      const sha256 = createHash("sha256").update(film.subarray(first, first + length));
      const file = (files[fileOf(`${name}-${height}-fragmented`, round)] ??= {});
      file[`${first}-${first + length - 1}`] = sha256.digest("hex");
    }
  }
  return files;
}

function record(video: VideoRecord, { address, tracker }: FilmHost, seconds: number, { rate, sizes }: Reel): object {
  const folder = `${address}${STREAMS}${video.uuid}/${nameOf(video.uuid)}-`;
  const files = sizes.map(({ height }) => ({
    resolution: { id: height, label: `${height}p` },
    fps: rate,
    fileDownloadUrl: `${folder}${height}-fragmented.mp4`,
  }));
  const playlistUrl = `${folder}master${video.isLive ? ".live" : ""}.m3u8`;
  return {
    id: 1,
    ...video,
    duration: video.isLive ? 0 : seconds,
    aspectRatio: 1.7778,
    trackerUrls: [tracker],
    streamingPlaylists: [{ type: 1, playlistUrl, segmentsSha256Url: folder + DIGESTS, redundancies: [], files }],
  };
}

function master({ rate, codecs, sizes }: Reel, name: string, kind = ""): string {
  const streams = sizes.map(
    ({ height, bandwidth }) =>
      `#EXT-X-STREAM-INF:BANDWIDTH=${bandwidth},RESOLUTION=${(height * 16) / 9}x${height},FRAME-RATE=${rate},CODECS="${codecs}"\n${name}-${height}${kind}.m3u8`,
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
    // Counts the discontinuities that have left the list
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
  if (from === undefined)
    return { status: 200, headers: { ...headers, "content-length": `${file.length}` }, body: file };
  const [start, end] = [Number(from), Math.min(to ? Number(to) : Infinity, file.length - 1)];
  if (start > end) return { status: 416 };
  return {
    status: 206,
    headers: {
      ...headers,
      "content-length": `${end + 1 - start}`,
      "content-range": `bytes ${start}-${end}/${file.length}`,
    },
    body: file.subarray(start, end + 1),
  };
}
