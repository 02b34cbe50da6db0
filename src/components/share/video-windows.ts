/**
 * Brings uploads and live streams to the post that is being written. An upload goes on when its composer has gone: the next one takes it
 * over, or finds what has become of it.
 */
import type { Scope } from "../../base/scope";
import type { Screen } from "../../frame/screen";
import type { Share } from "../../payloads/share";
import { record, text } from "../../payloads/reading";
import { changeFilmCover } from "../../platform/posts/film-cover";
import { checklink } from "../../base/peertube-link";

/** What servers take. */
const NAME = { least: 3, most: 120 };
const MOST_WORDS = 10_000;

type Kind = "video" | "audio" | "stream";

export interface VideoTaker {
  /** Of the post as it stands. */
  link(): string;
  /** A video is there. */
  take(link: string): void;
  draw(): void;
}

export class VideoWindows {
  readonly #screen: Screen<"share">;
  readonly #scope: Scope;
  readonly #taker: VideoTaker;
  #listening: (() => void) | undefined;
  isChangingCover = false;

  constructor(screen: Screen<"share">, scope: Scope, taker: VideoTaker) {
    this.#screen = screen;
    this.#scope = scope;
    this.#taker = taker;
  }

  readonly kinds: readonly Kind[] = ["video", "audio", "stream"];

  /** Takes over what another composer has begun, and what came while there was none. */
  begin(): void {
    this.#attach();
    const { settings, user } = this.#screen;
    const { link, wasclbk, address } = record(settings.get("common", "lastuploadedvideo"));
    if (!text(link) || wasclbk !== false || !user.isItMe(text(address))) return;
    settings.delete("common", "lastuploadedvideo");
    if (!checklink(this.#taker.link())) this.#taker.take(text(link));
  }

  choose(anchor: HTMLElement): void {
    const { e, widgets } = this.#screen;
    const NAMES = { video: "peertubeAddVideo", audio: "peertubeAddAudio", stream: "peertubeAddStream" } as const;
    const ICONS = { video: "video-camera", audio: "music-notes", stream: "broadcast" } as const;
    if (this.#running) return this.#running.show();
    widgets.menuDialog({
      anchor,
      items: this.kinds.map((kind) => ({
        text: e(NAMES[kind]),
        icon: ICONS[kind],
        action: (done) => {
          done();
          this.#open(kind);
        },
      })),
    });
  }

  /** For a post that shows a live stream: what streaming software needs. */
  showStream(): void {
    this.#open("stream", this.#taker.link());
  }

  // ---------- Its cover ----------

  /** Only the network's own servers take one. */
  get canHaveCover(): boolean {
    return checklink(this.#taker.link());
  }

  changeCover(): void {
    changeFilmCover(this.#screen.app, this.#taker.link(), this.#scope, (isChanging) => {
      this.isChangingCover = isChanging;
      this.#taker.draw();
    });
  }

  // ---------- Around the post's way out ----------

  /** Whether the post can go now. While a video is on its way, it waits for it or for another press. */
  async mayGo(): Promise<boolean> {
    const running = this.#running;
    if (!running?.uploading()) return true;
    const { e, widgets } = this.#screen;
    const texts = { btn1text: e("uploadCancel"), btn2text: e("uploadWait") };
    if (await widgets.ask(e("uploadOngoing"), texts)) {
      running.cancel();
      running.close();
    }
    return false;
  }

  /**
   * On its server the video gets the post's title and words. Only what was uploaded for this post is the author's for sure. Answers why the
   * post can't go; usually nothing.
   */
  async describe({ url, caption, message }: Share): Promise<string> {
    const { e, sdk } = this.#screen;
    if (!checklink(url.v) || !(await sdk.videos.unposted()).includes(url.v)) return "";
    const name = caption.v.length >= NAME.least ? caption.v.slice(0, NAME.most) : "";
    const description = typeof message.v === "string" ? message.v.slice(0, MOST_WORDS) : "";
    if (!name && !description) return "";
    try {
      await sdk.peertubeHandler.update(url.v, { ...(name && { name }), ...(description && { description }) });
      return "";
    } catch (error) {
      return (await import("../../video/failure-text")).failureText(error, e);
    }
  }

  /** It left the post. What was uploaded for it can go from its server, too. */
  async removed(link: string): Promise<void> {
    const { e, sdk, widgets } = this.#screen;
    if (!checklink(link) || !(await sdk.videos.unposted()).includes(link)) return;
    const isUnwanted = await widgets.ask(e("removevideoShareQuestion"), {
      btn1text: e("removevideoShareQuestionDelete"),
      btn2text: e("removevideoShareQuestionLeave"),
      btn1kind: "danger",
    });
    if (!isUnwanted) return;
    try {
      await sdk.peertubeHandler.remove(link);
      await Promise.all([sdk.videos.forgetUnposted(link), sdk.videos.clearstorage(link)]);
    } catch (error) {
      const { failureText } = await import("../../video/failure-text");
      widgets.sitemessage(failureText(error, e));
    }
  }

  get #running() {
    return this.#screen.app.module("uploadpeertube")?.hooks?.running;
  }

  #open(kind: Kind, currentLink = ""): void {
    const { api } = this.#screen.nav;
    const common = { inWnd: true, history: false, independent: true } as const;
    if (kind === "stream")
      void api
        .load({ ...common, id: "streampeertube", essenseData: { currentLink } })
        .then(({ handle }) => this.#scope.hear(handle.clbks.added, (link) => this.#taker.take(link)))
        .catch(() => {});
    else
      void api
        .load({ ...common, id: "uploadpeertube", essenseData: { isAudio: kind === "audio" } })
        .then(() => this.#attach())
        .catch(() => {});
  }

  #attach(): void {
    const running = this.#running;
    if (!running) return;
    this.#listening?.();
    this.#listening = this.#scope.hear(running.clbks.added, (link) => this.#taker.take(link));
    this.#scope.own(() => {
      if (!running.uploading()) running.close();
    });
  }
}
