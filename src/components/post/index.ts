/** A post by itself: as a page, in a window, inside another screen. */
import { nModule } from "../../frame/module";
import type { OpeningOf, Screen, Started } from "../../frame/screen";
import type { WindowDescriptor } from "../../ui/widgets";
import { OpenPost } from "./open-post";
import { index, type Data } from "./templates";
import "../../ui/kit/article.css";
import "./index.css";

export default nModule("post", { create: (screen) => new PostScreen(screen), index, restorable: true });

class PostScreen {
  readonly #screen: Screen<"post">;
  readonly clearparameters = ["s", "v", "commentid", "parentid"];
  /** Each opening has its own, so that answers to an earlier one never reach the next. */
  #open: OpenPost | undefined;
  #options: OpeningOf<"post">["essenseData"] = {};

  constructor(screen: Screen<"post">) {
    this.#screen = screen;
  }

  get wnd(): WindowDescriptor {
    const { pip, expand } = this.#options;
    if (pip) {
      const label = this.#screen.e("playerSmallWindow");
      return { class: "withoutButtons", label, expand: () => expand?.({ startTime: this.#open?.filmPlace ?? 0 }) };
    }
    return {
      class: "postwindow withoutButtons normalizedmobile maxheight",
      header: this.#screen.e("postHeading"),
      showbetter: true,
    };
  }

  getdata(opening: OpeningOf<"post">): Data {
    this.#open = new OpenPost(this.#screen, opening);
    this.#options = opening.essenseData;
    return this.#open.data;
  }

  async init(started: Started<"post", Data>): Promise<void> {
    await this.#open?.start(started);
  }

  destroy(): void {
    this.#options.close?.();
  }
}
