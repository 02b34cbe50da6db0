/** Keys for whoever watches. They work while the screen around the player wants them to, and only when the player has the focus. */
import { SEEK, toggleSound } from "./control-bar";
import type { Stage } from "./stage";

/** Seconds before the end at which a playing film stops short of it. */
const SHORT = 0.001;

export function hotkeys(stage: Stage, takesFocus: boolean): void {
  const { el, video, scope } = stage;
  let isOn = false;
  stage.on("hotkeys", (on) => (isOn = on));
  scope.listen(el, "keydown", (event) => {
    const focused = document.activeElement;
    if (isOn && (focused === el || focused === video)) press(stage, event);
  });
  // Whoever has just started a film goes on with its keys
  if (takesFocus)
    scope.listen(
      video,
      "play",
      () => {
        if (isFree(document.activeElement)) el.focus({ preventScroll: true });
      },
      { once: true },
    );
  // From controls that have gone the focus comes back to the film
  stage.on("useractive", (isActive) => {
    const focused = document.activeElement;
    if (!isActive && focused?.closest(".player-bar") && el.contains(focused)) el.focus({ preventScroll: true });
  });
}

/** Nobody writes or reads on elsewhere: at most what has started the film still has the focus. */
function isFree(focused: Element | null): boolean {
  return !focused || focused === document.body || focused.matches(".video, .video-play");
}

function press(stage: Stage, event: KeyboardEvent): void {
  const { video, duration } = stage;
  const { key, ctrlKey, altKey, metaKey, code } = event;
  const tenth = /^(?:Digit|Numpad)(\d)$/.exec(code)?.[1];
  const act = () => {
    switch (key) {
      case " ":
      case "Enter":
      case "MediaPlayPause":
        return stage.toggle();
      case "ArrowLeft":
      case "MediaTrackPrevious":
        return stage.seek(video.currentTime - SEEK);
      case "ArrowRight":
      case "MediaTrackNext":
        return stage.seek(
          Math.min(
            video.currentTime + SEEK,
            Number.isFinite(duration) ? duration - (video.paused ? 0 : SHORT) : Infinity,
          ),
        );
    }
    // By their place on the keyboard: letters differ between languages
    if (tenth !== undefined) return Number.isFinite(duration) && stage.seek((duration * Number(tenth)) / 10);
    if (ctrlKey || altKey || metaKey) return "ignored";
    if (code === "KeyM") return toggleSound(stage);
    if (code === "KeyF") return stage.toggleFullScreen();
    return "ignored";
  };
  if (act() === "ignored") return;
  event.preventDefault();
  event.stopPropagation();
}
