/** The field in which people write posts: on the home page, in a window, as a page of its own. */
import { nModule } from "../../frame/module";
import type { OpeningOf, Screen, Started } from "../../frame/screen";
import { rifticker } from "../../page/ticker";
import { guardPresses } from "../../ui/deliberate";
import { keepFocusIn } from "../../ui/kept-focus";
import type { WindowDescriptor } from "../../ui/widgets";
import { Composer } from "./composer";
import { index, type Data } from "./templates";
import "../../ui/kit/choices.css";
import "../../ui/kit/fields.css";
import "../../ui/kit/sort-list.css";
import "./index.css";

/** How many composers stand in the page. While there is one, buttons at the page's foot make room for its bar. */
let standing = 0;

export default nModule("share", { create: (screen) => new Write(screen), index });

class Write {
  readonly #screen: Screen<"share">;
  #composer: Composer | undefined;
  #close: (() => void) | undefined;
  #draw = () => {};
  readonly clearparameters = ["ext", "repost"];

  constructor(screen: Screen<"share">) {
    this.#screen = screen;
  }

  get wnd(): WindowDescriptor {
    return {
      class: "normalizedmobile maxheight by-content",
      header: this.#screen.e(this.#composer?.name ?? "newShare"),
      noButtons: true,
      // A finger that moves a part must not take the window with it
      parallaxselector: ".wndheader",
      onclose: () => this.#close?.(),
    };
  }

  async getdata({ essenseData, parameters, scope, stands }: OpeningOf<"share">): Promise<Data> {
    const repost = essenseData.repost ?? parameters["repost"] ?? "";
    this.#close = essenseData.close;
    const composer = new Composer(this.#screen, essenseData, { repost, draw: () => this.#draw(), scope, stands });
    this.#composer = composer;
    await composer.start();
    return { composer };
  }

  init({ draw, el, scope, stands }: Started<"share", Data>): void {
    const composer = this.#composer;
    if (!composer) return;
    const count = (by: number) => {
      standing += by;
      document.documentElement.classList.toggle("has-composer", standing > 0);
    };
    count(1);
    scope.own(() => count(-1));
    // The widgets would do so, but people can write before those have come
    guardPresses();
    keepFocusIn(el, scope);
    this.#draw = () => {
      draw({ composer });
      rifticker.add(() => composer.drawn(el));
    };
    composer.drawn(el);
    // Draws what came while the window was opening
    this.#draw();
    if (stands !== "part") rifticker.add(() => composer.content.control()?.focus());
  }
}
