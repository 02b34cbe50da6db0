/** Finds which of some elements the person sees: the video that may play, the section to highlight. */

export interface InViewOptions {
  /** The page's last scroll position and size. */
  readonly app?: { readonly lastScrollTop: number; readonly height: number; readonly width: number };
  /** A part that scrolls by itself, in place of the page. */
  readonly inel?: HTMLElement;
  /**
   * `part`: an end of it is in view. `all`: both are. `partall`: either; the whole ones come first, and each carries
   * its own answer in `data-in-view`. `line`: it spans the band between `offsetTop` and `offsetBottom`.
   */
  readonly mode?: "part" | "all" | "partall" | "line";
  /** Pixels by which the view is taken as larger at both ends; negative ones make it smaller. */
  readonly offset?: number;
  readonly offsetTop?: number;
  readonly offsetBottom?: number;
  /** Where tops are measured from: the page, or the nearest positioned parent. */
  readonly f?: "offset" | "position";
  /** Takes what was measured before at the same width. */
  readonly cache?: boolean;
}

interface Extent {
  readonly top: number;
  readonly height: number;
}

/** What was measured of each element, by the layout's width and the kind of top. */
const measured = new WeakMap<HTMLElement, Map<string, Extent>>();

export function inView(elements: Iterable<HTMLElement>, options: InViewOptions = {}): HTMLElement[] {
  const { mode = "part", offset = 0, offsetTop, offsetBottom } = options;
  const view = viewOf(options);
  const start = view.top - offset;
  const end = view.top + view.height + offset;

  const found = { all: [] as HTMLElement[], part: [] as HTMLElement[], line: [] as HTMLElement[] };
  const inOrder: HTMLElement[] = [];
  for (const element of elements) {
    const { top, height } = extentOf(element, view.width, options);
    const bottom = top + height;
    const all = top >= start && bottom <= end;
    const part = (top >= start && top < end) || (bottom <= end && bottom > start);
    if (all) found.all.push(element);
    else if (part) found.part.push(element);
    if (part) inOrder.push(element);
    if (offsetTop === undefined || offsetBottom === undefined) continue;
    if (top < view.top + offsetTop && bottom > view.top + view.height - offsetBottom) found.line.push(element);
  }
  if (mode === "part") return inOrder;
  if (mode !== "partall") return found[mode];
  for (const whole of found.all) whole.dataset["inView"] = "all";
  for (const some of found.part) some.dataset["inView"] = "part";
  return [...found.all, ...found.part];
}

function viewOf({ app, inel }: InViewOptions): Extent & { readonly width: number } {
  if (inel) return { top: inel.scrollTop, height: inel.clientHeight, width: inel.clientWidth };
  if (app) return { top: app.lastScrollTop, height: app.height, width: app.width };
  return { top: scrollY, height: innerHeight, width: innerWidth };
}

function extentOf(element: HTMLElement, width: number, { f = "offset", cache }: InViewOptions): Extent {
  const key = `${f} ${width}`;
  const known = measured.get(element) ?? new Map<string, Extent>();
  const before = cache ? known.get(key) : undefined;
  // 0 is no measure: the element may not have been laid out yet
  if (before?.top && before.height) return before;
  const { top, height } = element.getBoundingClientRect();
  const extent = { top: f === "offset" ? top + scrollY : element.offsetTop, height };
  measured.set(element, known.set(key, extent));
  return extent;
}
