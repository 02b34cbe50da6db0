/** In the middle of the picture: that it loads, what has just been pressed, and on phones the buttons for a thumb. */
import { iconButton, make, relabel } from "./look";
import type { Stage } from "./stage";

/** Milliseconds. */
const SIGN = 500;
const SLOW = 400;

/** A spinner while the film is waited for. Short waits show nothing, so that nothing flickers. */
export function waitingSign(stage: Stage): HTMLElement {
  const { video, look, scope } = stage;
  const spinner = make("span", { class: "spinner", role: "status", "aria-label": look.texts.loading });
  const sign = make("div", { class: "player-middle player-waiting", hidden: true }, spinner);
  let forget = () => {};
  const show = (isWaiting: boolean) => {
    forget();
    if (isWaiting) forget = scope.timeout(() => (sign.hidden = video.paused), SLOW);
    else sign.hidden = true;
  };
  for (const type of ["waiting", "play", "seeking"] as const)
    scope.listen(video, type, () => show(video.readyState < HTMLMediaElement.HAVE_FUTURE_DATA));
  for (const type of ["playing", "canplay", "pause", "ended", "error"] as const)
    scope.listen(video, type, () => show(false));
  stage.on("error", () => show(false));
  return sign;
}

/** Whoever uses keys or a mouse sees for a moment what they did. */
export function bezels(stage: Stage): HTMLElement {
  const { video, look, scope } = stage;
  const holder = make("div", { class: "player-middle player-bezel" });
  let forget = () => {};
  const flash = (isPause: boolean) => {
    const label = isPause ? look.texts.pause : look.texts.play;
    const icon = look.icon(isPause ? "pause-fill" : "play-fill");
    holder.replaceChildren(make("span", { class: "player-sign", role: "status", "aria-label": label }, icon));
    forget();
    forget = scope.timeout(() => holder.replaceChildren(), SIGN);
  };
  scope.listen(video, "pause", () => !video.seeking && !video.ended && flash(true));
  // No sign for the first start: that the film begins is sign enough
  scope.listen(video, "play", () => !video.seeking && video.currentTime > 0 && flash(false));
  return holder;
}

/** Ten seconds back, play, ten seconds on. */
export function thumbButtons(stage: Stage, jump: (seconds: number) => void): HTMLElement {
  const { video, look, scope } = stage;
  const { texts } = look;
  const button = (...how: Parameters<typeof iconButton> extends [unknown, ...infer Rest] ? Rest : never) => {
    const made = iconButton(look, ...how);
    made.className = "";
    return made;
  };
  const play = button("play-fill", texts.play, () => stage.toggle());
  const back = button("rewind", texts.back, () => jump(-10));
  const on = button("fast-forward", texts.on, () => jump(10));
  const show = () => {
    const isPaused = video.paused || video.ended;
    relabel(look, play, isPaused ? "play-fill" : "pause-fill", isPaused ? texts.play : texts.pause);
  };
  for (const type of ["play", "pause", "ended"] as const) scope.listen(video, type, show);
  show();
  return make("div", { class: "player-middle player-thumb" }, back, play, on);
}
