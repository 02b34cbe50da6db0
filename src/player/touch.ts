/** A player under a finger: one tap shows or hides the controls, two at a side jump ten seconds, more of them further. */
import { make } from "./look";
import { thumbButtons } from "./middle";
import type { Stage } from "./stage";

/** Milliseconds: the second tap of a double one comes within the first; further jumps add up within the second. */
const DOUBLE_TAP_DELAY_MS = 250;
const SET_CURRENT_TIME_DELAY = 600;
/** Milliseconds that a finger rests for the menu, and pixels that it may move. */
const REST = 600;
const STILL = 10;
const STEP = 10;
/** Parts of the width. */
const [LEFT, RIGHT] = [0.33, 0.66];

export function touchControls(stage: Stage, openMenu: () => void): readonly HTMLElement[] {
  const { el, video, scope, look } = stage;
  const sign = make("span", { class: "player-jump", role: "status", hidden: true });
  let amount = 0;
  let lastTap = 0;
  let wasPlaying = false;
  let forgetTap = () => {};
  let forgetJump = () => {};
  let forgetRest = () => {};
  let start: { readonly x: number; readonly y: number } | undefined;

  const jump = (seconds: number) => {
    if (amount === 0) wasPlaying = !video.paused;
    if (Math.sign(amount) !== Math.sign(seconds)) amount = 0;
    amount += seconds;
    sign.hidden = amount === 0;
    sign.textContent = look.seconds(amount);
    video.pause();
    forgetJump();
    forgetJump = scope.timeout(() => {
      stage.seek(video.currentTime + amount);
      amount = 0;
      sign.hidden = true;
      if (!wasPlaying) return;
      video.play().catch(() => {});
      stage.userActive = false;
    }, SET_CURRENT_TIME_DELAY);
  };

  const tap = (event: PointerEvent) => {
    forgetTap();
    if (event.timeStamp - lastTap < DOUBLE_TAP_DELAY_MS) {
      lastTap = 0;
      const { left, width } = el.getBoundingClientRect();
      const place = (event.clientX - left) / width;
      if (place > RIGHT) jump(STEP);
      else if (place < LEFT) jump(-STEP);
      return;
    }
    lastTap = event.timeStamp;
    const isActive = !stage.userActive;
    forgetTap = scope.timeout(() => (stage.userActive = isActive), DOUBLE_TAP_DELAY_MS);
  };

  const isPicture = ({ target, pointerType }: PointerEvent) =>
    pointerType !== "mouse" && (target === video || target === el);
  scope.listen(el, "pointerdown", (event) => {
    forgetRest();
    start = isPicture(event) ? { x: event.clientX, y: event.clientY } : undefined;
    if (!start) return stage.wake();
    forgetRest = scope.timeout(() => {
      start = undefined;
      openMenu();
    }, REST);
  });
  scope.listen(el, "pointermove", ({ clientX, clientY }) => {
    if (!start || Math.hypot(clientX - start.x, clientY - start.y) < STILL) return;
    start = undefined;
    forgetRest();
  });
  scope.listen(el, "pointercancel", () => {
    start = undefined;
    forgetRest();
  });
  scope.listen(el, "pointerup", (event) => {
    forgetRest();
    if (start) tap(event);
    start = undefined;
  });
  scope.listen(document, "fullscreenchange", () => {
    // A moment later: on the same event a phone's shell frees the orientation
    scope.timeout(() => stage.isFullScreen && video.videoWidth >= video.videoHeight && void lieDown(stage), 0);
  });
  return [thumbButtons(stage, jump), sign];
}

/** Phones turn with a film that is wider than tall, where they can. */
async function lieDown({ logger }: Stage): Promise<void> {
  const orientation = screen.orientation as ScreenOrientation & { lock?: (to: "landscape") => Promise<void> };
  try {
    await orientation.lock?.("landscape");
  } catch (error) {
    logger.log("Cannot lock screen to landscape.", error);
  }
}
