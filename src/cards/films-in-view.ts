/**
 * The video that somebody looks at starts by itself, if they want that, and one that they have left behind stops. While the page scrolls
 * nothing is begun.
 */
import type { Application } from "../frame/application";
import { hostOf } from "../frame/hosts";
import { isMobile } from "../page/device";
import { beginnings, filmIn, isPausedByPerson, play, playingFilm } from "./films";

/** Milliseconds that somebody stays before it starts. */
const STAYS = 520;
const STAYS_ON_PHONE = 1400;
const SOON = 100;
/** Pixels at both ends of the window in which nobody looks. */
const MARGIN = 100;

interface Watched {
  readonly place: HTMLElement;
  readonly txid: string;
}

/** Videos in cards that stand near the window. */
const watched = new Map<HTMLElement, Watched>();
let following: Application | undefined;
let forget = () => {};

/** A card with a video stands in the page, for as long as whatever is around it. */
export function watchFilm(app: Application, place: HTMLElement): void {
  const life = hostOf(place);
  if (watched.has(place) || !life || life.closed) return;
  life.register(watched, place, { place, txid: place.dataset["film"] ?? "" });
  if (following !== app) {
    following = app;
    app.events.scroll.set("films", () => {
      forget();
      stopLeftBehind();
    });
    app.events.delayedscroll.set("films", () => lookSoon(app));
    beginnings.add(stopLate);
  }
  lookSoon(app);
}

/** Others may follow in the same moment, and whoever measures in a frame that is being written pays for it. */
function lookSoon(app: Application): void {
  forget();
  const timer = setTimeout(() => look(app), SOON);
  forget = () => clearTimeout(timer);
}

function look(app: Application): void {
  const { height } = document.documentElement.getBoundingClientRect();
  if (height === 0) return;
  const wanted = [...watched.values()]
    .filter(({ place }) => place.isConnected && stands(place, -innerHeight / 10))
    .toSorted((one, other) => one.place.getBoundingClientRect().top - other.place.getBoundingClientRect().top)[0];
  stopLeftBehind();
  if (!wanted || app.sdk.usersettings.meta.videoautoplay2.value !== true) return;
  forget();
  const timer = setTimeout(() => void start(app, wanted), isMobile() ? STAYS_ON_PHONE : STAYS);
  forget = () => clearTimeout(timer);
}

/**
 * Whoever has pressed it may have gone on before it came; who sees any of it has not. A window that it opens with has arrived by then.
 */
function stopLate(): void {
  setTimeout(() => stopLeftBehind((place) => seenOf(place) > 0), STAYS);
}

function stopLeftBehind(isWatched = isHalfSeen): void {
  const film = playingFilm();
  // Where one fills the screen, the page behind it may scroll
  if (!film?.playing || !watched.has(film.place) || film.place.contains(document.fullscreenElement)) return;
  if (!isWatched(film.place)) film.stop();
}

async function start(app: Application, { place, txid }: Watched): Promise<void> {
  const post = app.zsdk.share.get(txid);
  const film = filmIn(place);
  const playing = playingFilm();
  // Recordings, live streams and other sites' players wait for a press
  if (!post?.itisvideo() || post.itisstream() || document.hidden || isPausedByPerson()) return;
  // Who talks beside the feed hears nothing that they haven't started
  if (app.platform.matrixchat.showed?.()) return;
  if (film?.playing || film?.hasEnded) return;
  if (!watched.has(place) || !stands(place, MARGIN) || !isOnTop(place)) return;
  // Whoever watches one elsewhere wants no other
  if (playing && !watched.has(playing.place)) return;
  if (playing && isHalfSeen(playing.place)) return;
  playing?.stop();
  await play(app, post, place, { bySelf: true });
}

/** Wholly inside the window without so many pixels at each end. */
function stands(place: HTMLElement, margin: number): boolean {
  const { top, bottom, height } = place.getBoundingClientRect();
  return height > 0 && top >= margin && bottom <= innerHeight - margin;
}

function isHalfSeen(place: HTMLElement): boolean {
  return seenOf(place) > Math.min(place.getBoundingClientRect().height, innerHeight) / 2;
}

/** Pixels of its height that are in the window. */
function seenOf(place: HTMLElement): number {
  const { top, bottom } = place.getBoundingClientRect();
  return Math.min(bottom, innerHeight) - Math.max(top, 0);
}

/** No window, menu or question lies over it. */
function isOnTop(place: HTMLElement): boolean {
  const { left, top, width, height } = place.getBoundingClientRect();
  return place.contains(document.elementFromPoint(left + width / 2, top + height / 2));
}
