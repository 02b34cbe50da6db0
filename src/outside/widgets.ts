/**
 * The script with which other sites show posts, people and collections in their own pages, as `js/widgets.js` of the application's site. The share
 * window writes the codes that call it, and those stand in people's pages for years:
 *
 *     <div id="tessarine_12345"></div>
 *     <script src="https://corvella.example/js/widgets.js"></script>
 *     <script>new window.TSWIDGETS().make(12345, "lenta", "<id of a post>", "<settings>")</script>
 */
import { hexDecode, hexEncode } from "../base/hex-text";
import { shownLink } from "../base/shown-links";

type Resized = (isBefore?: true) => void;
type Additional = Readonly<Record<string, unknown>>;
type Renderer = (id: string, el: Element, done: undefined, settings: object, additional?: Additional) => unknown;

interface Page {
  /** Host of the site; without it the script shows what the site has from which it came. */
  readonly tessarinedomain?: string;
  /** A page that runs the application itself. */
  readonly TESSARINEINSTANCE?: { readonly platform: { readonly papi: Readonly<Record<string, Renderer | undefined>> } };
}

/** The account that brings people to the site. A plain link names none. */
const REFERRER = "";
const USUAL = hexEncode(JSON.stringify({ black: false, comments: "no", ref: REFERRER }));
const NONE = "7B7D";
/** Titles of frames, for people who have the page read to them. */
const NAMES: Readonly<Record<string, string>> = {
  lenta: "Post",
  post: "Post",
  comment: "Comment",
  collection: "Collection",
  collectionpreview: "Collection",
  channel: "Channel",
  connect: "Channel",
  transaction: "Payment",
};
/** Pixels. Nothing that people read is taller. */
const TALLEST = 500_000;

// The browser tells it only while the script runs for the first time
const script = document.currentScript;
const origin = script instanceof HTMLScriptElement && script.src ? new URL("..", script.src).href : location.href;
const page = window as unknown as Page;
const site = () => (page.tessarinedomain ? `https://${page.tessarinedomain}/` : origin);

function frameOf(seed: number, action: string, id: string, p = NONE): HTMLIFrameElement {
  const frame = document.createElement("iframe");
  const query = Object.entries({ action, id, embeddingSettigns: p });
  const attributes = {
    id: `tessarine_iframe_${seed}`,
    title: [NAMES[action], new URL(site()).hostname].filter(Boolean).join(" – "),
    width: "100%",
    scrolling: "no",
    style: "border: none;",
    frameborder: "0",
    marginheight: "0",
    marginwidth: "0",
    loading: "lazy",
    allowfullscreen: "",
    allowautoplay: "",
    src: `${site()}openapi.html?${query.map(([name, value]) => `${name}=${encodeURIComponent(value)}`).join("&")}`,
  };
  for (const [name, value] of Object.entries(attributes)) frame.setAttribute(name, value);
  return frame;
}

/** Makes the frame as tall as what is in it. That height is all that the frame says. */
function follow(frame: HTMLIFrameElement, resized: Resized = () => {}): void {
  const { origin: sender } = new URL(site());
  const hear = ({ source, origin: from, data }: MessageEvent<unknown>) => {
    if (!frame.isConnected) return removeEventListener("message", hear);
    if (!source || source !== frame.contentWindow || from !== sender) return;
    if (typeof data !== "number" || !(data > 0 && data <= TALLEST)) return;
    resized(true);
    frame.style.height = `${data}px`;
    resized();
  };
  addEventListener("message", hear);
}

function settingsIn(hex: string): object {
  try {
    const settings: unknown = JSON.parse(hexDecode(hex));
    return typeof settings === "object" && settings !== null ? settings : {};
  } catch {
    return {};
  }
}

class Widgets {
  renders = { iframe: frameOf };

  make(
    seed: number,
    action: string,
    id: string,
    p = NONE,
    fast = false,
    el?: Element,
    resized?: Resized,
    additional?: Additional,
  ): void {
    const name = `tessarine_${seed}`;
    const { platform } = (fast && page.TESSARINEINSTANCE) || {};
    if (platform) {
      const place = el?.querySelector(`#${name}`);
      if (!place) return;
      place.classList.add("openapitsrn");
      const settings = { ...settingsIn(p), openapi: true, ...additional };
      platform.papi[action]?.(id, place, undefined, settings, additional);
      return;
    }
    // Some pages show the same code twice
    const places = [...document.querySelectorAll(`[id="${name}"]`)];
    const place = places.find((one) => !one.firstElementChild) ?? places[0];
    if (!place) return;
    const frame = frameOf(seed, action, id, p);
    // The same colour scheme as the page in the frame. Otherwise browsers would paint a ground below its cards
    frame.style.colorScheme = "light";
    place.replaceChildren(frame);
    follow(frame, resized);
  }

  /** What a link to the site shows; fails for what is no whole address. */
  url(link: string) {
    const { pathname, searchParams } = new URL(link);
    const { pathname: base } = new URL(site());
    const path = pathname.startsWith(base) ? pathname.slice(base.length) : pathname;
    return { ...shownLink(path, searchParams), p: USUAL };
  }

  /** Shows a link in place of what stands in an element. */
  makefromurl(el: Element, link: string, resized?: unknown, additional?: Additional): void {
    const shown = this.url(link);
    const seed = Math.floor(Math.random() * 100_000);
    const place = document.createElement("div");
    place.id = `tessarine_${seed}`;
    el.replaceChildren(place);
    // Some sites hand over something that is no function
    const tell = typeof resized === "function" ? (resized as Resized) : undefined;
    this.make(seed, shown.action, shown.id, shown.p, true, el, tell, { ...shown.additional, ...additional });
  }
}

Object.assign(window, { TSWIDGETS: Widgets });
