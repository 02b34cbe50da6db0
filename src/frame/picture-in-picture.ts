/** The small window in which a video goes on while the person reads elsewhere. There is one at most. */
import { makeid } from "../base/ids";
import type { Scope } from "../base/scope";
import type { Player, PlayingVideo } from "../page/playing-video";
import type { LoadRecord, Opened } from "./load-record";

/** What screens find about videos in `screen.actions`. */
export interface PictureInPicture extends Pick<PlayingVideo, "playingvideo"> {
  /** Moves a post's video into the small window. `before` closes the caller's own view of it. */
  requestpip(postId: string, player: Player, before?: () => void): void;
  /** This player has just been moved there and must not play here again. */
  piprequested(player: Player): boolean;
  /** Opens a screen in the small window, in place of what is there; without one it only closes. */
  pipwindow(record: LoadRecord | undefined): Promise<void>;
  closepip(): void;
}

export interface PictureInPictureHost {
  readonly playing: Pick<PlayingVideo, "playingvideo">;
  readonly load: (record: LoadRecord) => Promise<Opened>;
  readonly pipvideo: (postId: string, options: { startTime: number }) => void;
}

/** Milliseconds that the old view gets to close, and in which its player must not start again. */
const CLOSING = 300;
const ECHO = 2000;

export class SmallVideoWindow {
  readonly actions: PictureInPicture = {
    playingvideo: (player, reporting) => this.#host.playing.playingvideo(player, reporting),

    requestpip: (postId, player, before) => {
      this.#request = { player, time: performance.now() };
      const startTime = player.getPosition?.() ?? 0;
      this.#host.playing.playingvideo(undefined);
      before?.();
      this.#scope.timeout(() => this.#host.pipvideo(postId, { startTime }), CLOSING);
    },

    piprequested: (player) => this.#request?.player === player && performance.now() - this.#request.time < ECHO,

    pipwindow: async (record) => {
      this.#close();
      if (record) await this.#open(record);
    },

    closepip: () => this.#close(),
  };

  readonly #host: PictureInPictureHost;
  readonly #scope: Scope;
  #request: { readonly player: Player; readonly time: number } | undefined;
  /** The `eid` of the window that was asked for last. One that arrives with another `eid` is closed at once. */
  #wanted: string | undefined;
  #opened: Opened | undefined;

  constructor(host: PictureInPictureHost, scope: Scope) {
    this.#host = host;
    this.#scope = scope;
  }

  /** The open window. */
  get opened(): Opened | undefined {
    return this.#opened?.container?.close ? this.#opened : undefined;
  }

  get element(): HTMLElement | undefined {
    const el = this.opened?.container?.el;
    return typeof el === "function" ? el() : el;
  }

  async #open(record: LoadRecord): Promise<void> {
    const eid = makeid();
    this.#wanted = eid;
    // The screen finds its key in its data too
    const data = record.essenseData && { essenseData: { ...record.essenseData, eid } };
    const small = { eid, open: true, pip: true, inWnd: true, independent: true, history: false };
    const opened = await this.#host.load({ ...record, ...data, ...small } as LoadRecord);
    if (this.#wanted === eid) this.#opened = opened;
    else opened.close();
  }

  #close(): void {
    const { opened } = this;
    this.#wanted = undefined;
    this.#opened = undefined;
    opened?.close();
  }
}
