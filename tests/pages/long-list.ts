/** A page that is loaded again and shows its long list as it was kept, for `long-list.test.ts`. */
import { Scope } from "../../src/base/scope";
import { html } from "../../src/ui/html";
import { LongList } from "../../src/ui/long-list";

/** Pixels. When they are drawn again, entries are less tall than they were: something in them comes later. */
const HEIGHT = { kept: 300, drawn: 290 };

const el = document.querySelector("main") as HTMLElement;
let come = () => {};
/** What entries are drawn with comes when the browser has seen which of them are near, and hasn't told yet. */
let loading: Promise<void> | undefined = new Promise((resolve) => (come = resolve));
void loading.then(() => (loading = undefined));

/** Of entries a busy browser tells late. */
const Observer = window.IntersectionObserver;
window.IntersectionObserver = class extends Observer {
  readonly #untold: IntersectionObserverEntry[] = [];

  constructor(tell: IntersectionObserverCallback, options?: IntersectionObserverInit) {
    super((seen) => {
      if (!el.querySelector(".feed-chunk")) return tell(seen, this);
      this.#untold.push(...seen);
      come();
      setTimeout(() => this.#untold.length > 0 && tell(this.#untold.splice(0), this), 100);
    }, options);
  }

  override takeRecords() {
    return [...this.#untold.splice(0), ...super.takeRecords()];
  }
};

const list = new LongList<string>({
  el,
  scope: new Scope(),
  key: (entry) => entry,
  draw: (entry) => html`<article id=${entry} style="height: ${HEIGHT.drawn}px">${entry}</article>`,
  prepare: () => loading,
});

/** Shows the reader at an entry, and tells where it stands then and a moment later. */
async function restore(key: string, top: number): Promise<readonly (number | undefined)[]> {
  const entries = Array.from({ length: 60 }, (_, index) => `entry${index}`);
  const chunks = Array.from({ length: 10 }, (_, index) => ({
    entries: entries.slice(index * 6, index * 6 + 6),
    height: 6 * HEIGHT.kept,
  }));
  await list.restore({ sections: [{ height: 60 * HEIGHT.kept, chunks }], place: { key, top } });
  const shown = list.elementOf(key);
  const place = () => shown?.getBoundingClientRect().top;
  const first = place();
  await new Promise((resolve) => setTimeout(resolve, 500));
  return [first, place()];
}

export type LongListPage = typeof page;
const page = { restore };
Object.assign(window, { page });
