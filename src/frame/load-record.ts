/** The one way to open anything: what callers of `nav.api.load` and `nav.api.go` fill in, and what they get back. */
import type { ElementKey } from "./page-elements";
import type { Essense } from "./screen";
import type { Popover, Wnd } from "../ui/widgets";

/**
 * What a screen's opener hands it as `essenseData`, by screen id. Each screen adds its line, so that everybody who opens
 * it by id is checked by the compiler:
 *
 *     declare module "../../frame/load-record" {
 *       interface ScreenData { anothersite: { link: string } }
 *     }
 */
export interface ScreenData {}

export type EssenseData<Id extends string> = Id extends keyof ScreenData
  ? ScreenData[Id]
  : Readonly<Record<string, unknown>>;

export interface LoadRecord<Id extends string = string> {
  /** Path and query as in the address: `post?s=…`. */
  href?: string;
  /** The screen's id; it wins over the path. */
  id?: Id;
  /** Without it only the screen's code is fetched. */
  open?: boolean;
  /** Writes history; outside windows the screen becomes the current page. */
  history?: boolean;
  replaceState?: boolean;
  inWnd?: boolean;
  /** In a popover at `el`. */
  inTooltip?: boolean;
  /** Draws the screen into a part of another one. */
  el?: HTMLElement | ElementKey;
  /** Tells several instances of one screen apart. */
  eid?: string;
  essenseData?: EssenseData<Id>;
  /** Where `el` gets the new content; `html` replaces what is there. */
  inner?: Inner;
  /** Milliseconds to wait first. */
  timeout?: number;
  /** Parameters of the current address that the new one keeps. */
  saveparameters?: readonly string[];
  /** If only the parameters differ from the current page, it is told instead of opened anew. */
  handler?: boolean;
  /** Opens the current href again. */
  force?: boolean;
  restart?: boolean;
  /** Opens as a page without writing history. */
  reload?: boolean;
  primary?: boolean;
  /** A window that stays when the page changes. */
  independent?: boolean;
  /** A small window for a video; see `pipwindow`. */
  pip?: boolean;
  /** A step back in the back chain. */
  back?: boolean;
  /** Leaves the back chain alone. */
  removefromback?: boolean;
  noscroll?: boolean;
  /** Fades this element while the page changes. */
  fade?: HTMLElement;
  insertimmediately?: boolean;
  /** Runs before a click on an own link inside the screen navigates. */
  additionalActions?(event: Event): void;
}

/** The frame's own marks on a record that is being opened. */
export interface OpeningRecord<Id extends string = string> extends LoadRecord<Id> {
  /** Path and query, after `saveparameters`. */
  completeHref?: string;
  /** First page and moves through the browser's history. */
  loadDefault?: boolean;
  lastScroll?: number;
  /** The entry of the back chain that a step back has reached. */
  goback?: { readonly href: string; readonly scroll: number } | undefined;
  restartModule?: boolean;
}

/** A screen that stands and has reported ready. */
export interface Opened {
  readonly id: string;
  readonly essense: Essense<object> | undefined;
  readonly container: Wnd | Popover | undefined;
  /** Ends this opening: closes its window, or empties its element. */
  close(key?: string): void;
}

/** How content enters an element. */
export type Inner = "html" | "append" | "prepend" | "before" | "after" | "replaceWith";
