/**
 * A list of posts: home, author pages, search results, strips. Its options make the difference; `OpenFeed` does the
 * work.
 */
import type { Parameters } from "../../frame/href";
import { nModule } from "../../frame/module";
import type { OpeningOf, Screen, Started } from "../../frame/screen";
import { OpenFeed } from "./open-feed";
import { modeOf, type FeedOptions } from "./options";
import { index, type Data } from "./templates";
import "./index.css";

export default nModule("lenta", { create: (screen) => new Feed(screen), index });

class Feed {
  readonly #screen: Screen<"lenta">;
  #options: FeedOptions = {};
  #address: Parameters = {};
  /** Each opening has its own, so that answers to an earlier one never reach the next. */
  #open: OpenFeed | undefined;

  constructor(screen: Screen<"lenta">) {
    this.#screen = screen;
  }

  getdata({ essenseData, parameters }: OpeningOf<"lenta">): Data {
    this.#options = essenseData;
    this.#address = essenseData.second ? {} : parameters;
    return { options: essenseData, isGrid: isGrid(essenseData) };
  }

  async init({ el, scope }: Started<"lenta">): Promise<void> {
    this.#open = new OpenFeed(this.#screen, {
      el: el.querySelector<HTMLElement>(".feed") ?? el,
      scope,
      options: this.#options,
      address: this.#address,
      mode: modeOf(this.#options, this.#address),
      isGrid: isGrid(this.#options),
    });
    await this.#open.start();
  }

  destroy(): void {
    this.#open?.leave();
  }

  willreload(): void {
    this.#open?.observe();
  }
}

/** Videos stand side by side. */
function isGrid({ video, horizontal }: FeedOptions): boolean {
  return video === true && !horizontal;
}
