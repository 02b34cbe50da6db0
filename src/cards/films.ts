/**
 * Plays the videos of posts where they stand: in feeds, on a post's own screen, in the small window. One plays at a time; sound, speed and
 * place go with the person from one to the other. Loaded when a video is about to play.
 */
import { Scope } from "../base/scope";
import { parseUrl } from "../base/video-link";
import type { Application } from "../frame/application";
import { hostOf, notePart } from "../frame/hosts";
import type { TextKey } from "../localization/texts";
import { ricfbl } from "../page/idle";
import type { RecordOf } from "../payloads/payload";
import type { pShare } from "../payloads/shown-post";
import {
  clockMinute,
  openPlayer,
  peertubeglobalcache,
  type EmbedApi,
  type MakeSegmentLoading,
  type PlaybackStatus,
  type PlayerHost,
  type PlayerTexts,
  type StageError,
} from "../player";
import { element, icon } from "../ui/html";
import { outsidePlayer } from "./outside-frame";
import { serverOf } from "./post-link";
import "../ui/kit/menus.css";

export interface FilmWishes {
  /** Seconds. */
  readonly startTime?: number | undefined;
  /** It starts without a press. */
  readonly bySelf?: boolean;
  /** Fills the screen. Browsers allow that only right after a press. */
  readonly fillsScreen?: boolean;
  /** In the small window, which has its own buttons. */
  readonly small?: boolean;
  /** Closes the view around it when it moves to the small window. */
  readonly close?: (() => void) | undefined;
}

/** What the service for videos remembers of them, once it is there. */
interface VideoMemory {
  volume: number;
  save(): void;
  historyget(txid: string): Promise<{ readonly time: number; readonly percent: number }>;
  historyset(
    txid: string,
    watched: { readonly time: number; readonly percent: string; readonly data: RecordOf },
  ): unknown;
}

/**
 * Seconds. A video that is longer than `LONG` counts as watched after `BEGUN`, a shorter one after a fifth. While it
 * plays, its author gets points whenever `COUNT_EVERY` more have passed.
 */
const LONG = 120;
const BEGUN = 15;
const COUNT_EVERY = 5;
/** Per cent: whoever has come so far has seen it. */
const SEEN = 95;

/** All films, by the element in which each plays. */
const films = new WeakMap<Element, Film>();
/**
 * Where each post's video stood when it last played. `mark` tells which `Film` that was: the film itself would keep the
 * feed around it in memory.
 */
const places = new Map<string, { readonly mark: symbol; readonly position: number }>();
/** Called each time a video begins to play. */
export const beginnings = new Set<() => void>();
let current: Film | undefined;
/** Marks the film that was asked for last. One that was asked for before and comes later stays quiet. */
let wanted: symbol | undefined;
/** Marks the film that somebody has pressed, until its player is there. */
let pressed: symbol | undefined;
/** The person has paused one: until they play another, none starts by itself. */
let isPaused = false;
/**
 * When a playing film last stored what was watched. The first does so at once: by then all is loaded that a closing page
 * needs for it. Short ones that follow in the same minute store it only when they are left.
 */
let storedIn = 0;

/** The video that plays now. */
export function playingFilm(): Film | undefined {
  return current;
}

function takeTurn(film: Film): void {
  if (current !== film) current?.stop();
  current = film;
}

function leaveTurn(film: Film): void {
  if (current === film) current = undefined;
}

export function isPausedByPerson(): boolean {
  return isPaused;
}

/** Where a post's video was left on this page, in seconds. */
export function placeOf(txid: string): number | undefined {
  return current?.txid === txid ? current.position : places.get(txid)?.position;
}

export function filmIn(place: Element): Film | undefined {
  return films.get(place);
}

/**
 * Plays a post's video in an element that shows its picture. It ends with the screen or the card around it. Fails when the network is gone
 * before the player could be loaded, unless the film starts by itself.
 */
export async function play(app: Application, post: pShare, place: HTMLElement, wishes: FilmWishes = {}): Promise<void> {
  if (wishes.bySelf && pressed) return;
  const known = films.get(place);
  if (known) return known.play();
  const host = hostOf(place);
  const life = host?.child() ?? new Scope();
  if (life.closed) return;
  if (host) notePart(host, life, place, () => life.close());
  const film = new Film(app, post, place, life, wishes);
  films.set(place, film);
  life.own(() => films.delete(place));
  await film.open();
}

export class Film {
  readonly txid: string;
  readonly place: HTMLElement;
  readonly #app: Application;
  readonly #post: pShare;
  readonly #life: Scope;
  readonly #wishes: FilmWishes;
  readonly #mark = Symbol("film");
  #player: EmbedApi | undefined;
  /** Another site's player, which takes no orders and tells nothing: as long as it is there, it may play. */
  #isOutside = false;
  /** Which part of the film was watched and hasn't been noted yet; 1 is the whole film. */
  #interest = 0;
  /** Where points were counted last, in seconds. */
  #counted = 0;
  /** The author's points and the viewer's place that haven't been stored yet. */
  #unstored: { readonly points: number; readonly position: number; readonly duration: number } | undefined;
  #isStopping = false;
  /** It has played and was left. Before it goes on, it looks where the video was watched since. */
  #wasLeft = false;

  constructor(app: Application, post: pShare, place: HTMLElement, life: Scope, wishes: FilmWishes) {
    this.#app = app;
    this.#post = post;
    this.#life = life;
    this.#wishes = wishes;
    this.txid = post.txid;
    this.place = place;
  }

  get position(): number {
    return this.#player?.getPosition() ?? 0;
  }

  get playing(): boolean {
    return this.#player?.playing ?? this.#isOutside;
  }

  /** Films in articles and in the composer have only their link for an id: no post is about them alone. */
  get #hasPost(): boolean {
    return this.txid !== this.#post.url;
  }

  /** Seen to its end, and nobody has wanted it again. */
  get hasEnded(): boolean {
    return this.#player?.getState() === "ended";
  }

  async open(): Promise<void> {
    const { host_name, id, type } = parseUrl(this.#post.url);
    const holder = document.createElement("div");
    holder.className = "film-place";
    this.place.append(holder);
    this.#life.own(() => holder.remove());
    wanted = this.#mark;
    if (type !== "peertube" || !host_name || !id) {
      takeTurn(this);
      this.#life.own(() => leaveTurn(this));
      this.#isOutside = true;
      return outsidePlayer(this.#post.url, holder);
    }

    const { sdk, zsdk, mobileview } = this.#app;
    const video = id.replace(/\/(?:audio|stream).*$/, "");
    // Proxies may have told all that the player has to know
    const known = zsdk.share.videos.get(this.#post.url);
    if (known && !peertubeglobalcache.has(video))
      peertubeglobalcache.set(video, { ...known, host: serverOf(host_name) });
    const memory = this.#memory;
    const start = this.#wishes.startTime ?? placeOf(this.txid);
    // The small window shows a whole post. Frames in other sites' pages have no such window
    const hasSmallWindow = !this.#wishes.small && this.#hasPost && !this.#app.meta.embedded;
    if (!this.#wishes.bySelf) pressed = this.#mark;
    try {
      const saved = this.#app.savesupported() && (await sdk.localshares.film(this.txid, video).catch(() => undefined));
      const player = await openPlayer(
        holder,
        { id: video, host: serverOf(host_name) },
        playerHost(this.#app),
        {
          segmentLoading: filmLoading(this.#app, this.#wishes.bySelf === true),
          ...saved,
          mobile: mobileview,
          resetOnEnd: true,
          ...(start === undefined ? { left: this.#left() } : { start }),
          // What starts by itself on a phone does so without a sound, until its owner wants one
          ...(this.#wishes.bySelf && memory.volume === 0 && { muted: true }),
        },
        {
          prepared: () => this.#prepared(),
          play: () => this.#began(),
          pause: () => this.#paused(),
          volumeChange: (volume) => {
            memory.volume = volume;
            memory.save?.();
          },
          fullscreenchange: (isFull) => this.#filledScreen(isFull),
          playbackStatusUpdate: (status) => this.#follow(status),
          error: (error) => this.#report(error),
          ...(hasSmallWindow && { pictureInPictureRequest: () => this.#toSmallWindow() }),
        },
      );
      if (this.#life.closed) return player.destroy();
      this.#player = player;
      const store = () => this.#storeWatched();
      this.#life.listen(window, "pagehide", store);
      this.#life.listen(document, "visibilitychange", store);
      this.#life.own(() => {
        this.#leave();
        player.pause();
        // To take an engine apart takes so long that it would disturb whoever scrolls on
        ricfbl(() => player.destroy());
      });
      if (!this.#wishes.small) player.enableHotKeys();
      // To read the position notes it: after a full screen the page goes back there
      this.#app.actions.getScroll();
      if (wanted !== this.#mark) return;
      if (this.#wishes.fillsScreen) player.requestFullScreen();
      await player.play();
    } catch (error) {
      // The player couldn't be loaded: the post shows the film's picture again
      this.#life.close();
      if (!this.#wishes.bySelf) throw error;
    } finally {
      if (pressed === this.#mark) pressed = undefined;
    }
  }

  /** Seconds at which an earlier visit has left it. */
  async #left(): Promise<number> {
    const { time = 0, percent = 0 } = (await this.#memory.historyget?.(this.txid).catch(() => undefined)) ?? {};
    return percent < SEEN ? time : 0;
  }

  async play(): Promise<void> {
    wanted = this.#mark;
    this.#catchUp();
    await this.#player?.play();
  }

  /** If the video was watched elsewhere since, goes on from there. */
  #catchUp(): void {
    const last = places.get(this.txid);
    if (last && last.mark !== this.#mark) this.#player?.seek(last.position);
    this.#wasLeft = false;
  }

  /** Stops because the person has gone on. That isn't a wish to keep it paused. */
  stop(): void {
    if (!this.#player) return this.#life.close();
    if (!this.playing) return;
    this.#isStopping = true;
    this.#player.pause();
  }

  /** The player is ready. Whoever has waited for the film sees it at once, unless they have gone on. */
  #prepared(): void {
    const { top, bottom } = this.place.getBoundingClientRect();
    if (wanted === this.#mark && !current && bottom > 0 && top < innerHeight) void this.play();
  }

  #began(): void {
    const player = this.#player;
    if (!player) return;
    const { actions } = this.#app;
    // Browsers may tell of a start so late that the film has gone
    if (this.#life.closed) return player.pause();
    if (actions.piprequested(player)) return player.pause();
    if (!this.#wishes.small) actions.closepip();
    // The player's own buttons start it as well
    if (this.#wasLeft) this.#catchUp();
    isPaused = false;
    wanted = this.#mark;
    takeTurn(this);
    actions.playingvideo(player);
    for (const hear of beginnings) hear();
  }

  #paused(): void {
    // Browsers may tell of a pause so late that the film already plays elsewhere
    if (this.#life.closed) return;
    if (!this.#isStopping && current === this && this.#player?.getState() === "paused") isPaused = true;
    this.#isStopping = false;
    this.#leave();
  }

  #leave(): void {
    const player = this.#player;
    if (!player) return;
    this.#wasLeft = true;
    const position = endless(player) || this.hasEnded ? 0 : this.position;
    if (position > 0 || this.hasEnded || places.get(this.txid)?.mark === this.#mark)
      places.set(this.txid, { mark: this.#mark, position });
    leaveTurn(this);
    this.#app.actions.playingvideo(undefined, player);
    this.#storeWatched();
    this.#noteInterest();
  }

  #filledScreen(isFull: boolean): void {
    const { mobile, actions } = this.#app;
    mobile.fullscreenmode(isFull, !this.#life.closed);
    // The line above has let the screen go dark again. A long film that goes on keeps it awake
    if (!isFull && current === this) actions.playingvideo(this.#player);
  }

  #toSmallWindow(): void {
    const player = this.#player;
    if (!player) return;
    player.exitFullScreen();
    this.#app.actions.requestpip(this.txid, player, () => {
      this.#wishes.close?.();
      this.#life.close();
    });
  }

  // ---------- What the person likes ----------

  #follow({ position, duration, playbackState }: PlaybackStatus): void {
    if (playbackState !== "playing" || !(duration > 0) || !Number.isFinite(duration)) return;
    // Nobody could find it again
    if (!this.#hasPost) return;
    this.#interest += 0.5 / duration;
    const isWatched = duration > LONG ? position > BEGUN : position / duration > 0.2;
    if (isWatched && Math.abs(position - this.#counted) >= COUNT_EVERY) {
      this.#counted = position;
      const points = (this.#unstored?.points ?? 0) + (6 * position) / duration;
      this.#unstored = { points, position, duration };
    }
    if (storedIn !== clockMinute()) this.#storeWatched();
  }

  #storeWatched(): void {
    if (!this.#unstored) return;
    storedIn = clockMinute();
    const { points, position, duration } = this.#unstored;
    this.#unstored = undefined;
    void this.#app.sdk.activity.adduser("video", this.#post.address, points).catch(() => {});
    if (duration <= LONG) return;
    const percent = ((position / duration) * 100).toFixed(0);
    this.#memory.historyset?.(this.txid, { time: position, percent, data: this.#post.export() });
  }

  #noteInterest(): void {
    const interest = this.#interest;
    this.#interest = 0;
    if (interest > 0) void this.#app.sdk.memtags.add(this.#post.tags, "", interest).catch(() => {});
  }

  get #memory(): Partial<VideoMemory> {
    return this.#app.sdk.videos;
  }

  #report({ message, code, data }: StageError): void {
    const { url } = this.#post;
    this.#app.Logger.error({
      err: "VIDEO_LOADING_ERROR",
      videoErrorId: url,
      videoErrorType: data?.details ?? "",
      code: 611,
      level: "warning",
      payload: {
        message,
        code,
        ...data,
        ...connection(),
        mobile: this.#app.mobileview,
        location: "IN_POST",
        video: url,
      },
    });
  }
}

function endless({ duration }: EmbedApi): boolean {
  return !Number.isFinite(duration);
}

function connection(): { readonly rtt: unknown; readonly connection: unknown } {
  const { rtt = "Undefined", effectiveType = "Undefined" } =
    (navigator as { readonly connection?: { readonly rtt?: number; readonly effectiveType?: string } }).connection ??
    {};
  return { rtt, connection: effectiveType };
}

/** Its code comes with the first film. Without it the player's engine does what it can alone. */
async function filmLoading(app: Application, bySelf: boolean): Promise<MakeSegmentLoading | undefined> {
  try {
    const [{ filmLoading: make }, stores] = await Promise.all([
      import("./film-loading"),
      app.sdk.videotransport.stores(),
    ]);
    return make(app, stores, bySelf);
  } catch {
    return undefined;
  }
}

/** Few watch live streams: the socket's code comes with the first. */
function liveChannel(...[{ id, host }, news, scope]: Parameters<NonNullable<PlayerHost["liveChannel"]>>): void {
  if (id === undefined) return;
  void import("./film-news").then(
    ({ followLive }) => scope.closed || followLive({ videoId: id, host }, news, scope),
    () => {},
  );
}

function playerHost({ localization, deviceStorage, Logger, meta, mobileview }: Application): PlayerHost {
  const { e } = localization;
  const word = (key: keyof PlayerTexts) => e(`player${key[0]?.toUpperCase()}${key.slice(1)}` as TextKey & "playerPlay");
  return {
    storage: deviceStorage,
    touch: mobileview,
    ready: localization.more("interface"),
    failed: (video, reason, lines) =>
      Logger.info({ actionId: "VIDEO_PERFORMANCE", actionSubType: reason, actionValue: lines.join("\n"), film: video }),
    ...(meta.liveVideos && { liveChannel }),
    look: {
      texts: new Proxy({} as PlayerTexts, { get: (_, key) => word(key as keyof PlayerTexts) }),
      seconds: (count) => e("playerSeconds", count),
      dropped: (dropped, total) => e("playerStatsDropped", { dropped, total }),
      icon: (name) => element<SVGElement>(icon(name)),
    },
  };
}
