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
/** Pixels at the upper and the lower edge of the browser's window where nobody looks. */
const MARGIN = 100;

interface Watched {
  readonly place: HTMLElement;
  readonly txid: string;
}

/** Videos in cards that stand in the page, which has only those near the reader. */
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
    let present = innerWidth;
    app.events.resize.set("films", ({ width }) => {
      // Whoever turns a phone wants to see more of the film. Only the height changes when the browser's own bars come and go
      if (width !== present && app.mobileview) bringBack();
      present = width;
    });
    beginnings.add(stopLate);
  }
  lookSoon(app);
}

/**
 * Looks a moment later. More cards may come right now, and to measure while the page is being written costs much time.
 */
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
 * Stops a video that has begun after the person had scrolled on. Whoever sees any of it hasn't. It may have opened in a
 * window that is still moving in, so this waits a moment.
 */
function stopLate(): void {
  setTimeout(() => stopLeftBehind((place) => seenOf(place) > 0), STAYS);
}

function bringBack(): void {
  const film = playingFilm();
  if (film?.playing && watched.has(film.place) && !document.fullscreenElement)
    film.place.scrollIntoView({ block: "nearest" });
}

function stopLeftBehind(isWatched = isHalfSeen): void {
  const film = playingFilm();
  // While one fills the screen, the page behind it may scroll
  if (!film?.playing || !watched.has(film.place) || film.place.contains(document.fullscreenElement)) return;
  if (!isWatched(film.place)) film.stop();
}

async function start(app: Application, { place, txid }: Watched): Promise<void> {
  const post = app.zsdk.share.get(txid);
  const film = filmIn(place);
  const playing = playingFilm();
  // Recordings, live streams and other sites' players wait for a press
  if (!post?.itisvideo() || post.itisstream() || document.hidden || isPausedByPerson()) return;
  // While somebody is in the chat beside the feed, nothing starts by itself
  if (app.platform.matrixchat.showed?.()) return;
  if (film?.playing || film?.hasEnded) return;
  if (!watched.has(place) || !stands(place, MARGIN) || !isOnTop(place)) return;
  // A video that plays elsewhere, such as in the small window, isn't disturbed
  if (playing && !watched.has(playing.place)) return;
  if (playing && isHalfSeen(playing.place)) return;
  playing?.stop();
  await play(app, post, place, { bySelf: true });
}

/** Whether it is wholly in sight, with so many pixels to spare at each end. */
function stands(place: HTMLElement, margin: number): boolean {
  const { top, bottom, height } = place.getBoundingClientRect();
  return height > 0 && top >= margin && bottom <= innerHeight - margin;
}

function isHalfSeen(place: HTMLElement): boolean {
  return seenOf(place) > Math.min(place.getBoundingClientRect().height, innerHeight) / 2;
}

/** Pixels of its height that are in sight. */
function seenOf(place: HTMLElement): number {
  const { top, bottom } = place.getBoundingClientRect();
  return Math.min(bottom, innerHeight) - Math.max(top, 0);
}

/** No window, menu or question lies over it. */
function isOnTop(place: HTMLElement): boolean {
  const { left, top, width, height } = place.getBoundingClientRect();
  return place.contains(document.elementFromPoint(left + width / 2, top + height / 2));
}
