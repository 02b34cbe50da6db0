/** What stands in the player's place while there is none: the video's picture, that it isn't ready yet, or why it can't be seen. */
import { make, type PlayerLook } from "./look";
import { pictureOf, type PlayableVideo } from "./video-records";

export class PageElements {
  readonly #wrapper: HTMLElement;
  readonly #look: PlayerLook;
  #shown: HTMLElement | undefined;

  constructor(wrapper: HTMLElement, look: PlayerLook) {
    this.#wrapper = wrapper;
    this.#look = look;
  }

  /** With a button that somebody presses to see the video. */
  showThumbnail(video: PlayableVideo, press: () => void): void {
    const { texts, icon } = this.#look;
    const button = make("button", { type: "button", class: "video-play", "aria-label": texts.play }, icon("play-fill"));
    button.addEventListener("click", press);
    this.#show(video, button);
  }

  showWaiting(video: PlayableVideo, message: string): void {
    const spinner = make("span", { class: "spinner", "aria-hidden": true });
    const words = make(
      "div",
      { class: "player-error player-veil", role: "status" },
      spinner,
      make("span", {}, message),
    );
    this.#show(video, words);
  }

  /** With a button that tries again. */
  displayError(message: string, again: () => void): void {
    const { texts, icon } = this.#look;
    const button = make("button", { type: "button", class: "button button-small" }, texts.again);
    button.addEventListener("click", again);
    const words = [icon("warning-circle"), make("strong", {}, texts.sorry), make("span", { class: "note" }, message)];
    this.#show(undefined, make("div", { class: "player-error", role: "alert" }, ...words, button));
  }

  clear(): void {
    this.#shown?.remove();
    this.#shown = undefined;
  }

  #show(video: PlayableVideo | undefined, ...parts: readonly HTMLElement[]): void {
    this.clear();
    const src = video && pictureOf(video);
    const picture = src ? [make("img", { src, alt: "" })] : [];
    this.#shown = make("div", { class: "player ink" }, ...picture, ...parts);
    this.#wrapper.append(this.#shown);
  }
}
