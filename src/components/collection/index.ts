/** One collection with its posts: as a page, in a window, inside another screen, or only its card. */
import type { Parameters } from "../../frame/href";
import { nModule } from "../../frame/module";
import type { OpeningOf, Screen, Started } from "../../frame/screen";
import type { WindowDescriptor } from "../../ui/widgets";
import { OpenCollection } from "./open-collection";
import { index, type Data } from "./templates";
import "./index.css";

export default nModule("collection", { create: (screen) => new CollectionScreen(screen), index });

class CollectionScreen {
  readonly #screen: Screen<"collection">;
  readonly clearparameters = ["c"];
  /** Each opening has its own, so that answers to an earlier one never reach the next. */
  #open: OpenCollection | undefined;

  constructor(screen: Screen<"collection">) {
    this.#screen = screen;
  }

  get wnd(): WindowDescriptor {
    return { class: "normalizedmobile maxheight", header: this.#screen.e("collectionLabel"), noButtons: true };
  }

  getdata(opening: OpeningOf<"collection">): Data {
    this.#open = new OpenCollection(this.#screen, opening);
    return this.#open.data;
  }

  async init(started: Started<"collection", Data>): Promise<void> {
    await this.#open?.start(started);
  }

  async parametersHandler(parameters: Parameters): Promise<void> {
    await this.#open?.follow(parameters);
  }
}
