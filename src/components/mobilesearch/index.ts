/** The bar's search on phones, which has the whole screen for what it finds. */
import { nModule } from "../../frame/module";
import type { OpeningOf, Screen, Started, TemplateData } from "../../frame/screen";
import { siteSearch } from "../../platform/feeds/site-search";
import { SearchBox } from "../../ui/search-box";
import { searchHead, searchWindow } from "../../ui/search-window";
import type { WindowDescriptor } from "../../ui/widgets";

interface Data {
  readonly box: SearchBox;
  readonly leave: () => void;
}

export default nModule("mobilesearch", {
  create: (screen) => new SearchScreen(screen),
  index: ({ e, box, leave }: TemplateData<Data, "mobilesearch">) => searchHead(e, box, leave),
});

class SearchScreen {
  readonly #screen: Screen<"mobilesearch">;
  #box: SearchBox | undefined;

  constructor(screen: Screen<"mobilesearch">) {
    this.#screen = screen;
  }

  get wnd(): WindowDescriptor {
    return { ...searchWindow, label: this.#screen.e("e13139") };
  }

  getdata({ scope, stands }: OpeningOf<"mobilesearch">): Data {
    const { app, close, e, nav } = this.#screen;
    const isPage = stands === "page";
    const box = new SearchBox(e, siteSearch(app, e), scope, isPage ? undefined : () => close());
    this.#box = box;
    return { box, leave: () => (isPage ? void nav.api.load({ href: "index", history: true }) : close()) };
  }

  init(_: Started<"mobilesearch", Data>): void {
    this.#box?.focus();
  }
}
