/** Keys for whoever watches. They work while the screen around the player wants them to, and only when the player has the focus. */
import { SEEK, toggleSound } from "./control-bar";
import type { Stage } from "./stage";

/** A playing film is moved at most to so many seconds before its end. */
const SHORT = 0.001;

export function hotkeys(stage: Stage, takesFocus: boolean): void {
  const { el, video, scope } = stage;
  let isOn = false;
  stage.on("hotkeys", (on) => (isOn = on));
  scope.listen(el, "keydown", (event) => {
    const focused = document.activeElement;
    if (isOn && (focused === el || focused === video)) press(stage, event);
  });
  // When a film is started the first time, it takes the focus, so that its keys work
  if (takesFocus)
    scope.listen(
      video,
      "play",
      () => {
        const focused = document.activeElement;
        // A film that starts by itself, as one opened by a link does, needs no ring: nobody has used a key
        const isByItself = !focused || focused === document.body;
        if (isFree(focused)) el.focus({ preventScroll: true, ...(isByItself && { focusVisible: false }) });
      },
      { once: true },
    );
  // When the controls hide, the focus goes from them to the film
  stage.on("useractive", (isActive) => {
    const focused = document.activeElement;
    if (!isActive && focused?.closest(".player-bar, .player-thumb") && el.contains(focused))
      el.focus({ preventScroll: true });
  });
}

/** Whether the film may take the focus: nobody uses anything but the button that has started it. */
function isFree(focused: Element | null): boolean {
  return !focused || focused === document.body || focused.matches(".video, .video-play");
}

function press(stage: Stage, event: KeyboardEvent): void {
  const { video, duration } = stage;
  const { key, ctrlKey, altKey, metaKey, code } = event;
  const tenth = /^(?:Digit|Numpad)(\d)$/.exec(code)?.[1];
  const act = () => {
    // With these, all keys but the digits are the browser's: Alt and the left arrow lead back
    if ((ctrlKey || altKey || metaKey) && tenth === undefined) return "ignored";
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
    if (code === "KeyM") return toggleSound(stage);
    if (code === "KeyF") return stage.toggleFullScreen();
    return "ignored";
  };
  if (act() === "ignored") return;
  event.preventDefault();
  event.stopPropagation();
}
