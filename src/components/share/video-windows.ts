/**
 * Brings uploads and live streams to the post that is being written. An upload goes on when its composer has gone: the
 * next one takes it over, or finds what has become of it.
 */
import type { Scope } from "../../base/scope";
import type { HandleOf } from "../../frame/load-record";
import type { Screen } from "../../frame/screen";
import type { Share } from "../../payloads/share";
import { record, text } from "../../payloads/reading";
import { changeFilmCover } from "../../platform/posts/film-cover";
import { checklink } from "../../base/peertube-link";

/** How many letters the video servers take. */
const LEAST = 3;
const MOST = { name: 120, description: 10_000 };

/**
 * The words as video servers take them; empty if they are too short. They count an emoji as one letter, and no blanks
 * around a name.
 */
function taken(words: unknown, most: number): string {
  const own = typeof words === "string" ? words.trim() : "";
  const letters = own.match(/[^\u{FE0E}\u{FE0F}]/gu) ?? [];
  return letters.length < LEAST ? "" : own.slice(0, most);
}

type Kind = "video" | "audio" | "stream";

export interface VideoTaker {
  /** The post's present link. */
  link(): string;
  /** Ids of the post's pictures. A video takes their place. */
  pictures(): readonly number[];
  /** Puts a video into the post. */
  take(link: string): void;
  draw(): void;
}

export class VideoWindows {
  readonly #screen: Screen<"share">;
  readonly #scope: Scope;
  readonly #taker: VideoTaker;
  /** The upload whose video comes to this post. */
  #awaited: HandleOf<"uploadpeertube"> | undefined;
  #leave = () => {};
  /** Ids of pictures that the writer has agreed to give up for a video. They stay until it is there. */
  #givenUp: readonly number[] = [];
  isChangingCover = false;

  constructor(screen: Screen<"share">, scope: Scope, taker: VideoTaker) {
    this.#screen = screen;
    this.#scope = scope;
    this.#taker = taker;
  }

  readonly kinds: readonly Kind[] = ["video", "audio", "stream"];

  /** Takes over an upload that another composer has begun, and a video that came while there was no composer. */
  begin(): void {
    this.#attach();
    const { settings, user } = this.#screen;
    const { link, wasclbk, address } = record(settings.get("common", "lastuploadedvideo"));
    if (!text(link) || wasclbk !== false || !user.isItMe(text(address))) return;
    settings.delete("common", "lastuploadedvideo");
    if (!checklink(this.#taker.link())) void this.#take(text(link));
  }

  choose(anchor: HTMLElement): void {
    const { e, widgets } = this.#screen;
    const NAMES = { video: "peertubeAddVideo", audio: "peertubeAddAudio", stream: "peertubeAddStream" } as const;
    const ICONS = { video: "video-camera", audio: "music-notes", stream: "broadcast" } as const;
    const running = this.#running;
    if (running) {
      if (running.clbks.added.size === 0) this.#attach();
      return running.show();
    }
    widgets.menuDialog({
      anchor,
      items: this.kinds.map((kind) => ({
        text: e(NAMES[kind]),
        icon: ICONS[kind],
        action: (done) => {
          done();
          void this.#add(kind);
        },
      })),
    });
  }

  /** Shows what streaming software needs, for a post with a live stream. */
  showStream(): void {
    this.#open("stream", this.#taker.link());
  }

  // ---------- Its cover ----------

  /** Whether its cover can be changed: only the network's own servers take one. */
  get canHaveCover(): boolean {
    return checklink(this.#taker.link());
  }

  changeCover(dropped?: readonly File[]): void {
    const changing = (isChanging: boolean) => {
      this.isChangingCover = isChanging;
      this.#taker.draw();
    };
    changeFilmCover(this.#screen.app, this.#taker.link(), this.#scope, changing, dropped);
  }

  // ---------- Around the post's way out ----------

  /**
   * Whether the post can go now. While its video is being uploaded it can't: the writer may cancel that, and press
   * again.
   */
  async mayGo(): Promise<boolean> {
    const running = this.#running;
    if (!running?.uploading() || running !== this.#awaited) return true;
    const { e, widgets } = this.#screen;
    const isUnwanted = await new Promise<boolean>((resolve) => {
      const question = widgets.dialog({
        html: e("uploadOngoing"),
        btn1text: e("uploadCancel"),
        btn2text: e("uploadWait"),
        success: () => resolve(true),
        onDestroy() {
          leave();
          resolve(false);
        },
      });
      // The upload has ended, so nobody can cancel it any more
      const leave = this.#scope.hear(running.clbks.closed, () => question.destroy());
    });
    if (isUnwanted) {
      running.cancel();
      running.close();
    }
    return false;
  }

  /**
   * Gives the video on its server the post's title and words. Only one that was uploaded here and not posted yet is the
   * writer's for sure. Answers why the post can't go; usually nothing.
   */
  async describe(post: Share): Promise<string> {
    const { e, sdk } = this.#screen;
    if (!checklink(post.url.v) || !(await sdk.videos.unposted()).includes(post.url.v)) return "";
    try {
      await this.#describe(post);
      return "";
    } catch (error) {
      return (await import("../../video/failure-text")).failureText(error, e);
    }
  }

  /**
   * The same for a post that was changed. Its video may be somebody else's, whose server refuses: so nobody waits for
   * the answer.
   */
  describeAnew(post: Share): void {
    if (checklink(post.url.v)) void this.#describe(post).catch(() => {});
  }

  async #describe({ url, caption, message }: Share): Promise<void> {
    const { peertubeHandler, videos } = this.#screen.sdk;
    const name = taken(caption.v, MOST.name);
    const description = taken(message.v, MOST.description);
    if (!name && !description) return;
    await peertubeHandler.update(url.v, { ...(name && { name }), ...(description && { description }) });
    await videos.clearstorage(url.v);
  }

  /**
   * Called when a video was taken out of the post. If it was uploaded for it, its writer can delete it from its server,
   * too.
   */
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

  async #add(kind: Kind): Promise<void> {
    const { e, widgets } = this.#screen;
    const pictures = this.#taker.pictures();
    const texts = { btn1text: e("dyes"), btn2text: e("dno") };
    if (pictures.length > 0 && !(await widgets.ask(e("removeimageswhenvideo"), texts))) return;
    if (this.#scope.closed) return;
    this.#givenUp = pictures;
    this.#open(kind);
  }

  /**
   * Puts a video into the post, in place of its pictures. If some have come since the writer was asked, they are asked
   * again.
   */
  async #take(link: string): Promise<void> {
    const { e, widgets } = this.#screen;
    const isNews = this.#taker.pictures().some((picture) => !this.#givenUp.includes(picture));
    // With `danger` Enter doesn't take the first button: whoever is just typing mustn't agree by accident
    const question = { btn1text: e("dyes"), btn2text: e("dno"), btn1kind: "danger" } as const;
    if (isNews && !(await widgets.ask(e("videoForPictures"), question))) return;
    if (!this.#scope.closed) this.#taker.take(link);
  }

  #open(kind: Kind, currentLink = ""): void {
    const { api } = this.#screen.nav;
    const common = { inWnd: true, history: false, independent: true } as const;
    if (kind === "stream")
      void api
        .load({ ...common, id: "streampeertube", essenseData: { currentLink } })
        .then(({ handle }) => this.#scope.hear(handle.clbks.added, (link) => void this.#take(link)))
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
    const { added } = running.clbks;
    // Several composers may wait for the upload, as on the home page and in a window. They show the same draft, so only
    // the first one changes it
    const take = (link: string) => {
      const [first] = added.values();
      if (first === take) void this.#take(link);
    };
    this.#leave();
    this.#awaited = running;
    this.#leave = this.#scope.hear(added, take);
    this.#scope.own(() => {
      if (!running.uploading()) running.close();
    });
  }
}
