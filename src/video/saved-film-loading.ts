/** Hands the player a saved video from the desktop's disk, piece by piece, where it would else ask the video's server. */
import type { HlsConfig, Loader, LoaderCallbacks, LoaderConfiguration, LoaderContext, LoaderStats } from "hls.js";
import { Scope } from "../base/scope";
import type { DesktopChannels } from "../page/desktop-channels";
import type { SegmentLoading } from "../player";

declare module "../page/desktop-channels" {
  interface Channels {
    "CorvellaFsFetch : GetFile": {
      ask: (post: string, url: string, range: readonly [first: number, last: number] | undefined) => string;
    };
    [abort: `CorvellaFsFetch : ${string} : Abort`]: { told: undefined };
    [progress: `CorvellaFsFetch : ${string} : Progress`]: { heard: Uint8Array<ArrayBuffer> };
    [close: `CorvellaFsFetch : ${string} : Close`]: { heard: undefined };
    [error: `CorvellaFsFetch : ${string} : Error`]: { heard: unknown };
  }
}

export function loadingFromDesktop(channels: DesktopChannels, post: string): SegmentLoading {
  const loader = class extends DiskLoader {
    constructor(_: HlsConfig) {
      super(channels, post);
    }
  };
  return { config: { loader } };
}

class DiskLoader implements Loader<LoaderContext> {
  context: LoaderContext | null = null;
  readonly stats: LoaderStats = {
    aborted: false,
    loaded: 0,
    retry: 0,
    total: 0,
    chunkCount: 0,
    bwEstimate: 0,
    loading: { start: 0, first: 0, end: 0 },
    parsing: { start: 0, end: 0 },
    buffering: { start: 0, first: 0, end: 0 },
  };
  readonly #channels: DesktopChannels;
  readonly #post: string;
  readonly #life = new Scope();

  constructor(channels: DesktopChannels, post: string) {
    this.#channels = channels;
    this.#post = post;
  }

  load(context: LoaderContext, _: LoaderConfiguration, calls: LoaderCallbacks<LoaderContext>): void {
    const { stats } = this;
    const { url, responseType } = context;
    this.context = context;
    stats.loading.start = performance.now();
    this.#life.wait(this.#read(context)).then(
      async (file) => {
        stats.loading.first = stats.loading.end = performance.now();
        stats.loaded = stats.total = file.size;
        const data = await (responseType === "arraybuffer" ? file.arrayBuffer() : file.text());
        if (!this.#life.closed) calls.onSuccess({ url, data }, stats, context, null);
      },
      (error: unknown) => {
        if (!this.#life.closed) calls.onError({ code: 0, text: String(error) }, context, null, stats);
      },
    );
  }

  async #read({ url, rangeStart, rangeEnd }: LoaderContext): Promise<Blob> {
    const range = rangeEnd ? ([rangeStart ?? 0, rangeEnd - 1] as const) : undefined;
    const channels = this.#channels;
    const id = await channels.ask?.("CorvellaFsFetch : GetFile", this.#post, url, range);
    const transfer = this.#life.child();
    const parts: BlobPart[] = [];
    let isWhole = false;
    transfer.own(() => {
      if (!isWhole) channels.send(`CorvellaFsFetch : ${id} : Abort`, undefined);
    });
    try {
      await new Promise<void>((resolve, reject) => {
        transfer.own(channels.listen(`CorvellaFsFetch : ${id} : Progress`, (bytes) => parts.push(bytes)));
        transfer.own(channels.listen(`CorvellaFsFetch : ${id} : Close`, () => resolve()));
        const fail = (cause: unknown) => reject(new Error("The file can't be read", { cause }));
        transfer.own(channels.listen(`CorvellaFsFetch : ${id} : Error`, fail));
        transfer.own(channels.listen("line-closed", fail));
      });
      isWhole = true;
      return new Blob(parts);
    } finally {
      transfer.close();
    }
  }

  abort(): void {
    this.stats.aborted = true;
    this.#life.close();
  }

  destroy(): void {
    this.#life.close();
    this.context = null;
  }
}
