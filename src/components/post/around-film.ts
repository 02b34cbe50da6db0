/**
 * What belongs to a video's post alone: how many watch a live stream and what they say, and further videos
 * below the window in which one was opened.
 */
import type { Scope } from "../../base/scope";
import type { Screen } from "../../frame/screen";
import type { pShare } from "../../payloads/shown-post";
import { otherVideos } from "../../platform/posts/other-videos";
import { html } from "../../ui/html";
import { draw } from "../../ui/insert";

const MINUTE = 60_000;
/** Milliseconds in which the video itself gets the whole connection. */
const FIRST = 1000;

/** Asks each minute how many watch, until the stream ends; `changed` then gets nothing. */
export function countViewers(
  { sdk }: Pick<Screen, "sdk">,
  { url }: pShare,
  scope: Scope,
  changed: (viewers: number | undefined) => void,
): void {
  const life = scope.child();
  const look = async () => {
    if (document.hidden) return;
    await sdk.videos.info([url], true).catch(() => {});
    if (life.closed) return;
    const { isLive = false, viewers = 0 } = sdk.videos.storage.get(url)?.data ?? {};
    if (!isLive) life.close();
    changed(isLive ? viewers : undefined);
  };
  life.interval(() => void look(), MINUTE);
  void look();
}

/** Shows the stream's chat to people who are signed in. Its code may come later than the video. */
export function showChat(
  screen: Pick<Screen, "app" | "e" | "platform" | "user">,
  post: pShare,
  place: HTMLElement,
  scope: Scope,
): void {
  const { app, e, platform, user } = screen;
  const { address: authorId, settings, url: videoUrl } = post;
  const room = settings.c;
  if (!room || user.getstate() !== 1 || app.meta.chat !== true) return;
  const { stream } = platform.matrixchat;
  if (!stream) return void scope.timeout(() => showChat(screen, post, place, scope), FIRST);
  let isShown = true;
  const chat = document.createElement("div");
  chat.className = "post-chat-room";
  const toggle = () => {
    isShown = !isShown;
    show();
  };
  const show = () => {
    chat.hidden = !isShown;
    const words = `${e(isShown ? "hide" : "showhiddenComment")} ${e("startchat")}`;
    const button = html`<button class="button button-small" aria-expanded="${isShown}" @click=${toggle}>
      ${words}
    </button>`;
    draw(place, html`<section class="card post-chat" aria-label="${e("startchat")}">${button}${chat}</section>`);
  };
  show();
  void stream(chat, room, { videoUrl, authorId }).then((shown) => scope.own(() => shown?.destroy()), reportError);
}

export function showOthers(
  screen: Pick<Screen<"post">, "app" | "embed">,
  post: pShare,
  place: HTMLElement,
  scope: Scope,
  open: (txid: string) => void,
): void {
  const container = place.closest<HTMLElement>(".wndcontent");
  const options = otherVideos(screen.app, post, { open, startload: true, ...(container && { container }) });
  scope.timeout(() => void screen.embed("recommendations", place, options).catch(() => {}), FIRST);
}
