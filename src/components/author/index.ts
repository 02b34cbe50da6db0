/**
 * The older author page: the same as `authorn`, with lists of people beside the posts, and addresses that were shared
 * years ago.
 */
import type { Parameters } from "../../frame/href";
import type { Opened } from "../../frame/load-record";
import { nModule } from "../../frame/module";
import type { OpeningOf, Screen, Started } from "../../frame/screen";
import type { WindowDescriptor } from "../../ui/widgets";
import { html } from "../../ui/html";

export default nModule("author", {
  create: (screen) => new OlderAuthorPage(screen),
  index: () => html`<div class="contents"></div>`,
});

class OlderAuthorPage {
  readonly #screen: Screen<"author">;
  readonly keepsPlace = true;
  #page: Opened<"authorn"> | undefined;
  #inWindow = false;

  constructor(screen: Screen<"author">) {
    this.#screen = screen;
  }

  get wnd(): WindowDescriptor {
    return { class: "authorwindow normalizedmobile maxheight", label: this.#screen.e("profile"), noButtons: true };
  }

  getdata(): object {
    this.#page = undefined;
    return {};
  }

  async init({ el, essenseData, stands, returns }: Started<"author">): Promise<void> {
    const place = el.querySelector<HTMLElement>(".contents") ?? el;
    this.#inWindow = stands === "window";
    const options = { ...essenseData, frame: "reports", inWindow: this.#inWindow, returns } as const;
    this.#page = await this.#screen.embed("authorn", place, options);
  }

  async parametersHandler(parameters: Parameters, returns: OpeningOf["returns"]): Promise<void> {
    // In a window these are the parameters of the page under it
    if (!this.#inWindow) await this.#page?.handle.follow(parameters, returns);
  }
}
