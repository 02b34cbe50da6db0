/** Reads what the film loader has to know of HLS playlists: which files they name, with all addresses whole. */

export interface PlaylistPiece {
  readonly url: string;
  /** "bytes=<first>-<last>", both included. */
  readonly range?: string | undefined;
}

export interface Playlist {
  /** Of a master playlist: the playlists of its qualities. */
  readonly variants: readonly string[];
  readonly pieces: readonly PlaylistPiece[];
  /** The number of the first piece. */
  readonly mediaSequence: number;
  /** Nothing will be added. */
  readonly isComplete: boolean;
}

export function isPlaylist(text: string): boolean {
  return text.startsWith("#EXTM3U");
}

export function parsePlaylist(text: string, address: string): Playlist {
  const variants: string[] = [];
  const pieces: PlaylistPiece[] = [];
  let [mediaSequence, isVariant, isComplete] = [0, false, false];
  let length: number | undefined;
  let [file, end, offset] = ["", 0, undefined as number | undefined];
  for (const line of text.split(/\r?\n/).map((written) => written.trim())) {
    const [, tag = "", value = ""] = /^#(EXT[\w-]+):?(.*)/.exec(line) ?? [];
    if (tag === "EXT-X-STREAM-INF") isVariant = true;
    if (tag === "EXT-X-ENDLIST") isComplete = true;
    if (tag === "EXT-X-MEDIA-SEQUENCE") mediaSequence = Number.parseInt(value, 10) || 0;
    if (tag === "EXT-X-BYTERANGE") {
      const [size = "", start] = value.split("@");
      length = Number.parseInt(size, 10) || 0;
      offset = start === undefined ? undefined : Number.parseInt(start, 10) || 0;
    }
    if (!line || line.startsWith("#")) continue;
    const url = absolute(line, address);
    if (isVariant) variants.push(url);
    else if (length) {
      // Without a beginning of its own a piece begins where the one before it has ended
      const first = offset ?? (url === file ? end : 0);
      pieces.push({ url, range: rangeText(first, first + length) });
      [file, end] = [url, first + length];
    } else pieces.push({ url });
    [isVariant, length, offset] = [false, undefined, undefined];
  }
  return { variants, pieces, mediaSequence, isComplete };
}

/** `end` is the first byte that isn't wanted any more. */
export function rangeText(first: number | undefined, end: number | undefined): string | undefined {
  return end ? `bytes=${first ?? 0}-${end - 1}` : undefined;
}

/** Bytes of a range. */
export function lengthOf(range: string | undefined): number | undefined {
  const [, first, last] = /^bytes=(\d+)-(\d+)$/.exec(range ?? "") ?? [];
  return last === undefined ? undefined : Number(last) - Number(first) + 1;
}

/** In the one form that all who compare addresses use. */
export function absolute(address: string, base?: string): string {
  return URL.canParse(address, base) ? new URL(address, base).href : address;
}
