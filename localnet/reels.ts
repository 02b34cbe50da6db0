/**
 * The films that can be shown: the small one that tests know, and those of the pictures, which `films/animate.mjs` has made. Each lasts 24
 * seconds.
 */
import { readdirSync, readFileSync } from "node:fs";
import { join } from "node:path";

export const FILM_SECONDS = 24;

export interface Size {
  readonly height: number;
  readonly bandwidth: number;
  readonly film: Buffer;
  /** Calls the film by its height. */
  readonly playlist: string;
}

export interface Reel {
  /** Pictures a second. */
  readonly rate: number;
  readonly codecs: string;
  readonly sizes: readonly Size[];
}

const FOLDER = join(import.meta.dirname, "films");
/** Stands for all others, as its picture does on the cards of uploaded films. */
const OTHER = "harbour";

const read = (name: string) => readFileSync(join(FOLDER, name));

export const SMALL_REEL: Reel = {
  rate: 10,
  codecs: "avc1.42E01E,opus",
  sizes: [
    { height: 90, bandwidth: 24_000, film: read("90.mp4"), playlist: String(read("90.m3u8")) },
    { height: 180, bandwidth: 40_000, film: read("180.mp4"), playlist: String(read("180.m3u8")) },
  ],
};

/** Names of the pictures that have a film. */
export const ANIMATED: ReadonlySet<string> = new Set(
  readdirSync(join(FOLDER, "pictures")).flatMap((name) => /^(\w+)-540\.mp4$/.exec(name)?.[1] ?? []),
);

const reels = new Map<string, Reel>();

/** The film of a picture, which is named by its address. */
export function reelOf(picture?: string | null): Reel {
  const [, called = ""] = /(\w+)\.svg$/.exec(picture ?? "") ?? [];
  const name = ANIMATED.has(called) ? called : OTHER;
  const reel = reels.get(name) ?? {
    rate: 10,
    codecs: "avc1.4D401F,opus",
    sizes: [144, 540].map((height) => withSound(height, read(`pictures/${name}-${height}.mp4`))),
  };
  reels.set(name, reel);
  return reel;
}

/** All these films have the same sound, so it is kept once: each piece of it follows a piece of the film. */
function withSound(height: number, silent: Buffer): Size {
  const [beginning = Buffer.of(), ...pieces] = cut(silent);
  const sounds = cut(read("pictures/sound.mp4")).slice(1);
  const whole = pieces.map((piece, place) => Buffer.concat([piece, sounds[place] ?? Buffer.of()]));
  const film = Buffer.concat([beginning, ...whole]);
  const seconds = FILM_SECONDS / whole.length;
  let start = beginning.length;
  const lines = whole.map(({ length }) => {
    start += length;
    return `#EXTINF:${seconds.toFixed(3)},\n#EXT-X-BYTERANGE:${length}@${start - length}\n${height}.mp4\n`;
  });
  const playlist = `#EXTM3U
#EXT-X-VERSION:7
#EXT-X-TARGETDURATION:${seconds}
#EXT-X-MEDIA-SEQUENCE:0
#EXT-X-PLAYLIST-TYPE:VOD
#EXT-X-MAP:URI="${height}.mp4",BYTERANGE="${beginning.length}@0"
${lines.join("")}#EXT-X-ENDLIST
`;
  return { height, bandwidth: Math.ceil((film.length * 8) / FILM_SECONDS), film, playlist };
}

/** What comes before the first piece, and the pieces: each begins with a `moof`. */
function cut(film: Buffer): readonly Buffer[] {
  const starts = [0];
  for (let start = 0; start < film.length; start += film.readUInt32BE(start))
    if (film.toString("latin1", start + 4, start + 8) === "moof") starts.push(start);
  return starts.map((start, place) => film.subarray(start, starts[place + 1]));
}
