/** The one way to open anything: what callers of `nav.api.load` and `nav.api.go` fill in, and what they get back. */
import type { Scope } from "../base/scope";
import type { Inner } from "../ui/insert";
import type { Popover, Wnd } from "../ui/widgets";
import type { ElementKey } from "./page-elements";
import type { ScreenId } from "./screen-ids";

/**
 * What a screen's opener hands it as `essenseData`, by screen id. Each screen adds its line, and the compiler checks
 * everybody who opens it by id:
 *
 *     declare module "../../frame/load-record" {
 *       interface ScreenData { anothersite: { link: string } }
 *     }
 *
 * A text under the name `type` also becomes a class of the screen's window.
 */
export interface ScreenData {}

/**
 * What a screen answers to whoever asks with `nav.api.ask`: the solution of a captcha, an amount, a choice.
 *
 *     interface ScreenAnswers { captcha: Solution }
 */
export interface ScreenAnswers {}

/**
 * What whoever opens or embeds a screen can do with that one instance, as `opened.handle`. The screen's class has it as a member
 * of that name.
 *
 *     interface ScreenHandles { comments: { attention(text: string): void } }
 */
export interface ScreenHandles {}

export type HandleOf<Id extends ScreenId> = Id extends keyof ScreenHandles ? ScreenHandles[Id] : undefined;

export type EssenseData<Id extends ScreenId> = Id extends keyof ScreenData
  ? ScreenData[Id]
  : Readonly<Record<string, unknown>>;

/** What opens: a screen by its id, with its data, or whatever an address names. */
export type LoadRecord<Id extends ScreenId = ScreenId> = Options &
  (
    | ({ readonly id: Id; readonly href?: string } & HandedData<Id>)
    | { readonly id?: undefined; readonly href: string; readonly essenseData?: undefined }
  );

type HandedData<Id extends ScreenId> =
  {} extends EssenseData<Id> ? { readonly essenseData?: EssenseData<Id> } : { readonly essenseData: EssenseData<Id> };

/** How it opens. */
export interface Options {
  /** `false` only fetches the screen's code. */
  readonly open?: boolean;
  /** Writes history; outside windows the screen becomes the current page. */
  readonly history?: boolean;
  readonly replaceState?: boolean;
  /** In a window over the page, unless the table of screens gives the screen a fixed place in the page. */
  readonly inWnd?: boolean;
  /** In a popover at `el`. */
  readonly inTooltip?: boolean;
  /** Draws the screen into a part of another one, with which it ends. */
  readonly el?: HTMLElement | ElementKey;
  /** The screen ends when this closes, also before it stands. Without it, with the screen that `el` is a part of. */
  readonly within?: Scope | undefined;
  /** Tells several embedded instances of one screen apart; without it the second takes over the first. */
  readonly eid?: string;
  readonly inner?: Inner;
  /** Milliseconds to wait first. */
  readonly timeout?: number;
  /** Parameters of the current address that the new one keeps. */
  readonly saveparameters?: readonly string[];
  /**
   * If only the parameters differ from those of the current page, that page is told them instead of being opened anew.
   */
  readonly handler?: boolean;
  /** Opens the current href again. */
  readonly force?: boolean;
  /** Opens as a page without writing history. */
  readonly reload?: boolean;
  readonly primary?: boolean;
  /** A window that stays when the page changes. */
  readonly independent?: boolean;
  /** A small window for a video; see `pipwindow`. */
  readonly pip?: boolean;
  /** A step back in the back chain. */
  readonly back?: boolean;
  /** Leaves the back chain alone. */
  readonly removefromback?: boolean;
  readonly noscroll?: boolean;
  /** Dims this element while the page changes. */
  readonly fade?: HTMLElement;
  readonly insertimmediately?: boolean;
  /** Runs before a click on an own link inside the screen navigates. */
  additionalActions?(event: Event): void;
}

/** A screen that stands and has reported ready. */
export interface Opened<Id extends ScreenId = ScreenId> {
  readonly id: ScreenId;
  readonly container: Wnd | Popover | undefined;
  readonly handle: HandleOf<Id>;
  /** Ends this opening: closes its window, or empties its element. */
  close(key?: string): void;
}

/** A `LoadRecord` on its way to its screen, with what navigation has added to it. */
export interface OpeningRecord<Id extends ScreenId = ScreenId> extends Options {
  readonly id?: Id;
  /** The path alone. */
  readonly href?: string;
  readonly essenseData?: EssenseData<Id>;
  /**
   * Path and query, after `saveparameters`. A part or a window that was opened by its id alone has none: it reads the
   * parameters of the page's address.
   */
  readonly completeHref?: string;
  /**
   * The address names this page already: it is the first one, or the person has moved through the browser's history.
   */
  readonly loadDefault?: boolean;
  /** A step back has reached this entry of the back chain. */
  readonly goback?: { readonly href: string; readonly scroll: number } | undefined;
  readonly restartModule?: boolean;
  /** Where the page was scrolled to when it was left. */
  readonly scroll?: number | undefined;
  /** A window that comes back: the parameters that the address got with it. */
  readonly added?: readonly string[];
  /** Called when the screen's markup stands, or when it is clear that it never will. */
  drawn?(): void;
  /** The screen has answered whoever asked, or has ended without an answer. Heard once. */
  answered?(answer?: unknown): void;
  /** The window has closed; the parameters that belonged to it leave the address. */
  closed?(key: string | undefined, parameters: readonly string[]): void;
}

/** Whether a record opens the page itself and not a piece of it or a window over it. */
export function isPage(record: OpeningRecord): boolean {
  if (record.inWnd || record.inTooltip) return false;
  return record.primary === true || record.loadDefault === true || (record.history === true && record.el === undefined);
}

/** Whether it draws into a part of another screen. */
export function isPart(record: OpeningRecord): boolean {
  return !record.inWnd && !record.inTooltip && !isPage(record);
}
