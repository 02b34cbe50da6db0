/** After the end: what comes next, and a few seconds in which the viewer can say no. For players that know of a next video. */
import { make } from "./look";
import type { Stage } from "./stage";

export interface UpNextOptions {
  /** Length of the countdown in milliseconds. */
  readonly timeout: number;
  readonly headText: string;
  readonly cancelText: string;
  readonly suspendedText: string;
  /** Asked at each showing. */
  getTitle(): string;
  next(): void;
  /** Whether there is anything to show when the video ends. */
  condition(): boolean;
  /** The countdown waits, and then begins anew. */
  suspended(): boolean;
}

const TICK = 50;
const SUSPENDED = 300;

export function upNextCard(stage: Stage, options: UpNextOptions): HTMLElement {
  const { video, look, scope } = stage;
  const title = make("strong");
  const waits = make("span", { class: "note" });
  const go = make(
    "button",
    { type: "button", class: "player-sign", "aria-label": look.texts.play },
    look.icon("play-fill"),
  );
  const cancel = make("button", { type: "button", class: "button button-small" }, options.cancelText);
  const head = make("span", { class: "note" }, options.headText);
  const card = make(
    "div",
    { class: "player-error player-veil player-next", hidden: true },
    head,
    title,
    go,
    waits,
    cancel,
  );

  let stop = () => {};
  const end = (goesOn: boolean) => {
    if (card.hidden) return;
    stop();
    card.hidden = true;
    if (goesOn) options.next();
  };
  const count = (ticks: number) => {
    const isSuspended = options.suspended();
    const total = Math.round(options.timeout / TICK);
    waits.textContent = isSuspended ? options.suspendedText : "";
    go.style.setProperty("--done", isSuspended ? "0" : String(ticks / total));
    if (!isSuspended && ticks >= total) return end(true);
    stop = scope.timeout(() => count(isSuspended ? 0 : ticks + 1), isSuspended ? SUSPENDED : TICK);
  };
  scope.listen(video, "ended", () => {
    if (!options.condition()) return;
    title.textContent = options.getTitle();
    card.hidden = false;
    stop();
    count(0);
  });
  scope.listen(video, "play", () => end(false));
  scope.listen(go, "click", () => end(true));
  scope.listen(cancel, "click", () => end(false));
  return card;
}
