/** The videos of a playlist beside the one that plays. For players that are given a playlist. */
import { iconButton, make } from "./look";
import type { Stage } from "./stage";
import { secondsToTime } from "./stats-card";

export interface PlaylistElement {
  readonly position: number;
  /** Missing when nobody can see it any more. */
  readonly video?: {
    /** The whole address. */
    readonly thumbnail: string;
    readonly name: string;
    readonly channel: string;
  };
  /** Seconds. */
  readonly startTimestamp?: number;
  readonly stopTimestamp?: number;
}

export interface PlaylistOptions {
  readonly displayName: string;
  readonly channel?: string;
  readonly elements: readonly PlaylistElement[];
  getCurrentPosition(): number;
  onItemClicked(element: PlaylistElement): void;
}

export class PlaylistMenu {
  readonly el: HTMLElement;
  /** Opens and closes it. */
  readonly button: HTMLButtonElement;
  readonly #options: PlaylistOptions;
  readonly #items: readonly HTMLElement[];

  constructor(stage: Stage, options: PlaylistOptions) {
    const { look, scope } = stage;
    this.#options = options;
    this.#items = options.elements.map((element) => this.#item(stage, element));
    this.button = iconButton(look, "caret-left", options.displayName, () =>
      this.el.hidden ? this.open() : this.close(),
    );
    this.el = make(
      "div",
      {
        class: "player-menu player-playlist",
        tabindex: -1,
        hidden: true,
        role: "region",
        "aria-label": options.displayName,
      },
      make("strong", {}, options.displayName),
      make("span", { class: "note" }, options.channel ?? ""),
      iconButton(look, "x", look.texts.close, () => this.close()),
      make("ol", {}, ...this.#items.map((item) => make("li", {}, item))),
    );
    let isOver = false;
    let wasOver = false;
    scope.listen(this.el, "pointerenter", () => (isOver = wasOver = true));
    scope.listen(this.el, "pointerleave", () => (isOver = false));
    stage.on("useractive", (isActive) => !isActive && wasOver && !isOver && this.close());
    scope.listen(stage.el, "click", ({ target }) => {
      if (!this.el.contains(target as Node) && !this.button.contains(target as Node)) this.close();
    });
    this.update();
  }

  open(): void {
    this.el.hidden = false;
  }

  close(): void {
    this.el.hidden = true;
  }

  update(): void {
    const current = this.#options.getCurrentPosition();
    for (const [index, { position }] of this.#options.elements.entries())
      this.#items[index]?.setAttribute("aria-current", String(position === current));
  }

  #item({ look }: Stage, element: PlaylistElement): HTMLElement {
    const { video, position, startTimestamp, stopTimestamp } = element;
    const item = make(
      "button",
      { type: "button", class: "menu-item" },
      make("span", { class: "number" }, String(position)),
    );
    item.addEventListener("click", () => this.#options.onItemClicked(element));
    if (!video) {
      item.append(look.texts.unavailable);
      item.ariaDisabled = "true";
      return item;
    }
    const start = startTimestamp === undefined ? "" : secondsToTime(startTimestamp);
    const span = stopTimestamp === undefined ? start : `${start} - ${secondsToTime(stopTimestamp)}`;
    const picture = make("img", { src: video.thumbnail, alt: "", loading: "lazy" });
    const words = [video.name, video.channel, span]
      .filter(Boolean)
      .map((text) => make("span", { class: "note" }, text));
    item.append(picture, make("span", {}, ...words));
    return item;
  }
}
