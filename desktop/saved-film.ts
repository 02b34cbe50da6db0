/**
 * A film that was saved with its post: in one quality, in the pieces in which its server streams it, a file each. Its playlist is written
 * before the first piece, so whoever has it knows what is still missing.
 */
import { mkdir, readdir, readFile, stat, statfs } from "node:fs/promises";
import { basename, dirname, join } from "node:path";
import { CodedError, codeOf } from "../src/base/coded-error";
import { deep } from "../src/base/members";
import { urlextended } from "../src/base/server-address";
import type { Segment } from "../src/player/segment-store";
import type { SavedFilmRecord } from "../src/video/saved-on-desktop";
import { fetchPicture, fetchRange, fetchText, PICTURE_TYPES, type Waiting } from "./saved-downloads";
import { isAbsent, removeWhole, writeWhole } from "./saved-files";

type Range = readonly [first: number, last: number];

interface Pieces {
  /** Name of the file in which the server has all of them. */
  readonly media: string;
  /** The first is the beginning without which none of the others plays. */
  readonly ranges: readonly Range[];
}

export interface FilmSaving extends Required<Waiting> {
  /** The part that is here, 0 to 1. */
  progress(done: number): void;
}

const PLAYLIST = "playlist.m3u8";
const INFORMATION = "info.json";
const DIGESTS = "signatures.json";
const PICTURE = "thumbnail";
/** Bytes that stay free: the page keeps words and keys on the same disk. Small disks keep a twentieth. */
const RESERVE = 64 * 2 ** 20;

export function pieceName([first, last]: Range): string {
  return `fragment_${first}-${last}.mp4`;
}

export class SavedFilm {
  readonly #folder: string;

  constructor(folder: string) {
    this.#folder = folder;
  }

  /** The film's quality, and whether all of it is here. Nothing when no download could go on with what is here. */
  async state(): Promise<{ readonly quality: string; readonly isWhole: boolean } | undefined> {
    const pieces = await this.#pieces().catch((error: unknown) => {
      // Any other failure says nothing of what is there
      if (isAbsent(error) || error instanceof CodedError) return undefined;
      throw error;
    });
    if (!pieces) return undefined;
    const { media, ranges } = pieces;
    const [, quality = ""] = /-(\d+)-fragmented\.mp4$/.exec(media) ?? [];
    const isWhole = missingOf(ranges, await this.#sizes()).length === 0;
    // Without what its server has said of it nobody can play it
    return { quality, isWhole: isWhole && (await this.#details().then(Boolean, () => false)) };
  }

  /** Goes on where an earlier download of the same quality has stopped. False when it was paused. */
  async save(video: unknown, quality: number, saving: FilmSaving): Promise<boolean> {
    const { signal, isPaused, progress } = saving;
    // A pause doesn't end what comes before the pieces: without that, the download couldn't go on later
    const beginning = { signal };
    const master = String(deep(video, "streamingPlaylists.0.playlistUrl"));
    const variants = (await fetchPlaylist(master, beginning)).match(/^.*\.m3u8/gm) ?? [];
    const variant = variants.find((name) => new RegExp(`(?:^|\\D)${quality}\\.m3u8$`).test(name));
    if (variant === undefined) throw new CodedError("quality");
    const address = new URL(variant, master).href;
    const playlist = await fetchPlaylist(address, beginning);
    const pieces = piecesOf(playlist);
    const media = new URL(pieces.media, address).href;

    await mkdir(this.#folder, { recursive: true });
    await this.#clear(pieces);
    const missing = missingOf(pieces.ranges, await this.#sizes());
    await this.#findRoom(missing);
    await this.#savePicture(video, beginning);
    await this.#write(INFORMATION, JSON.stringify(video));
    await this.#saveDigests(deep(video, "streamingPlaylists.0.segmentsSha256Url"), beginning);
    await this.#write(PLAYLIST, playlist);

    const isMissing = new Set(missing);
    for (const [index, range] of pieces.ranges.entries()) {
      if (isPaused()) return false;
      if (!isMissing.has(range)) continue;
      await this.#write(pieceName(range), fetchRange(media, range, saving));
      progress(index / pieces.ranges.length);
    }
    return true;
  }

  /** What the page has to know of the film; nothing as long as a part of it is missing. */
  async read(post: string): Promise<SavedFilmRecord | null> {
    const [{ media, ranges }, sizes] = await Promise.all([this.#pieces(), this.#sizes()]);
    if (missingOf(ranges, sizes).length > 0) return null;
    const details = await this.#details();
    const id = basename(this.#folder);
    const found = await this.#segments({ media, ranges }, id, details).catch(() => undefined);
    const picture = [...sizes.keys()].find((name) => name.startsWith(PICTURE));
    const previewPath = picture && (await pictureData(join(this.#folder, picture)));
    return {
      id,
      video: { internalURL: post },
      infos: {
        thumbnail: "",
        videoDetails: { ...details, ...(previewPath && { previewPath }) },
        ...(found && { ...found, dir: this.#folder, trackerUrls: details.trackerUrls ?? [] }),
      },
      size: [...sizes.values()].reduce((sum, size) => sum + size, 0),
    };
  }

  /** The film's pieces, with the ids by which players exchange them. */
  async #segments({ media, ranges }: Pieces, id: string, details: object) {
    const masterSwarmId = String(deep(details, "streamingPlaylists.0.playlistUrl"));
    const variant = Object.keys(JSON.parse(await this.#read(DIGESTS)) as object).indexOf(media);
    if (variant === -1) return undefined;
    const streamId = `V${variant}`;
    const streamSwarmId = `${masterSwarmId}+${streamId}`;
    const url = `${masterSwarmId.split("/hls/", 1)[0]}/hls/${id}/${media}`;
    const segments: Record<string, { readonly segment: Segment }> = {};
    for (const [place, [first, last]] of ranges.toSorted(([one], [other]) => one - other).entries()) {
      const sequence = String(place - 1);
      const segment: Segment = {
        id: `${streamSwarmId}+${sequence}`,
        sequence,
        range: `bytes=${first}-${last}`,
        priority: 1,
        downloadBandwidth: 10,
        streamId,
        masterManifestUri: masterSwarmId,
        masterSwarmId,
        url,
        requestUrl: url,
        responseUrl: url,
      };
      segments[segment.id] = { segment };
    }
    return { segments, masterSwarmId, streamSwarmId };
  }

  /**
   * Removes what doesn't belong to the film that is about to come. Pieces of another quality or cut would mix with its
   * own, and another video of the post isn't wanted any more.
   */
  async #clear({ media, ranges }: Pieces): Promise<void> {
    const before = await this.#pieces().catch(() => undefined);
    const wanted = new Set(before?.media === media ? ranges.map(pieceName) : []);
    const old = (await readdir(this.#folder)).filter((name) => name.startsWith("fragment_") && !wanted.has(name));
    const videos = dirname(this.#folder);
    const others = (await readdir(videos)).filter((name) => name !== basename(this.#folder));
    const paths = [...old.map((name) => join(this.#folder, name)), ...others.map((name) => join(videos, name))];
    await Promise.all(paths.map(removeWhole));
  }

  async #findRoom(missing: readonly Range[]): Promise<void> {
    const { bavail, blocks, bsize } = await statfs(this.#folder);
    const needed = missing.reduce((sum, range) => sum + Math.ceil(lengthOf(range) / bsize), 0);
    if (needed > bavail - Math.min(RESERVE / bsize, blocks / 20)) throw new CodedError("storage");
  }

  /** Saves the film's picture, if it has one that can be shown. */
  async #savePicture(video: unknown, waiting: Waiting): Promise<void> {
    const [path, server] = [deep(video, "thumbnailPath"), deep(video, "from") ?? deep(video, "host")];
    if (typeof path !== "string" || typeof server !== "string") return;
    const { current } = urlextended(server);
    const address = URL.canParse(path, current) ? new URL(path, current).href : "";
    try {
      const { ending, content } = await fetchPicture(address, waiting);
      await this.#write(`${PICTURE}.${ending}`, content);
    } catch (error) {
      if (!["gone", "host"].includes(String(codeOf(error)))) throw error;
    }
  }

  /** Saves the digests of the film's pieces, if there are any. Only other viewers need them. */
  async #saveDigests(address: unknown, waiting: Waiting): Promise<void> {
    try {
      const digests = await fetchText(String(address), waiting);
      JSON.parse(digests);
      await this.#write(DIGESTS, digests);
    } catch (error) {
      if (codeOf(error) !== "gone" && !(error instanceof SyntaxError)) throw error;
    }
  }

  async #details(): Promise<SavedFilmRecord["infos"]["videoDetails"]> {
    return JSON.parse(await this.#read(INFORMATION)) as SavedFilmRecord["infos"]["videoDetails"];
  }

  async #pieces(): Promise<Pieces> {
    return piecesOf(await this.#read(PLAYLIST));
  }

  /** The size of each file in the film's folder, by name. */
  async #sizes(): Promise<ReadonlyMap<string, number>> {
    const sizes = (await readdir(this.#folder)).map(async (name): Promise<[string, number]> => {
      // A download may have given a file its final name since the folder was listed
      const found = await stat(join(this.#folder, name)).catch(() => undefined);
      return [name, found?.size ?? 0];
    });
    return new Map(await Promise.all(sizes));
  }

  #read(name: string): Promise<string> {
    return readFile(join(this.#folder, name), "utf8");
  }

  #write(name: string, content: Parameters<typeof writeWhole>[1]): Promise<void> {
    return writeWhole(join(this.#folder, name), content);
  }
}

/** A picture as a data URL, which the page can show; nothing when the file can't be read. */
export async function pictureData(path: string): Promise<string | undefined> {
  const type = PICTURE_TYPES.get(path.slice(path.lastIndexOf(".") + 1));
  const bytes = type && (await readFile(path).catch(() => undefined));
  return bytes ? `data:${type};base64,${bytes.toString("base64")}` : undefined;
}

/** Servers in trouble answer with a page, and will have the playlist another time. */
async function fetchPlaylist(address: string, waiting: Waiting): Promise<string> {
  const playlist = await fetchText(address, waiting);
  if (!playlist.startsWith("#EXTM3U")) throw new CodedError("network");
  return playlist;
}

function piecesOf(playlist: string): Pieces {
  const [, media] = /#EXT-X-MAP:URI="([^"]+\.mp4)"/.exec(playlist) ?? [];
  const ranges = [...playlist.matchAll(/(?<!\d)(\d+)@(\d+)/g)].map(([, length, first]): Range => {
    return [Number(first), Number(first) + Number(length) - 1];
  });
  const isSound = ranges.every(([first, last]) => first <= last && Number.isSafeInteger(last));
  // Servers that don't tell a length may have sent half of it
  const isWhole = playlist.includes("#EXT-X-ENDLIST");
  if (!media || ranges.length === 0 || !isSound || !isWhole) throw new CodedError("network");
  return { media, ranges };
}

function missingOf(ranges: readonly Range[], sizes: ReadonlyMap<string, number>): readonly Range[] {
  return ranges.filter((range) => sizes.get(pieceName(range)) !== lengthOf(range));
}

function lengthOf([first, last]: Range): number {
  return last - first + 1;
}
