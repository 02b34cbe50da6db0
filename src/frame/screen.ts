/**
 * The life of a screen, as its author sees it. A screen is made by `nModule`; its instances are called essenses:
 *
 *     export default nModule("userslist", { create: (screen) => new UsersList(screen), index, preshell });
 *
 * An opening runs `getdata`, draws the template `index` with the data, runs `init`, and ends with `destroy`.
 */
import type { Scope } from "../base/scope";
import type { Translate } from "../localization/texts";
import type { Template } from "../ui/html";
import type { Popover, PopoverOptions, WindowDescriptor, Wnd } from "../ui/widgets";
import type { Application } from "./application";
import type { Parameters } from "./href";
import type { EssenseData, Opened, ScreenAnswers, ScreenHandles } from "./load-record";
import type { ModuleEntry } from "./module-map";
import type { ScreenId } from "./screen-ids";
import type { Services } from "./services";

/** 1: signed in, 0: a visitor. */
export type UserState = 0 | 1;

/**
 * One instance of a screen. Only `getdata` is required; what `init` acquires belongs to its scope and goes by itself.
 * The instance of a page is made once and kept for later openings: reset its fields in `getdata`.
 */
export interface Essense<Data extends object, Id extends ScreenId = ScreenId> {
  /**
   * The data for the template, from stored records where there are some. A failure (a `CodedError`) draws nothing and is
   * told to the opener; `throw notShown()` ends the opening without a word.
   */
  getdata(opening: OpeningOf<Id>): Data | Promise<Data>;
  /** Binds the drawn element. The opener is told that the screen is ready when this has settled. */
  init?(started: Started<Id, Data>): void | Promise<void>;
  /** Once per opening, for what the scope cannot give back. Answering true keeps the instance for the next opening. */
  destroy?(key?: string): boolean | void;
  /** Pages only: another one is about to replace this. Answering false keeps it, so ask here about unsaved work. */
  leave?(href: string): boolean | void | Promise<boolean | void>;
  /** Only the parameters of the address changed while the screen stays; `returns` as in `OpeningOf`. */
  parametersHandler?(parameters: Parameters, returns: boolean): void | Promise<void>;
  /** The person pulled the page down; the screen is opened anew right after. */
  willreload?(): void;
  /** Always one instance under this name, whatever the opener's `eid` says. */
  readonly id?: string;
  /** The window around the screen, when it opens in one. Read after `getdata`. */
  readonly wnd?: WindowDescriptor;
  /** The popover around the screen, when it opens in one. */
  readonly tooltip?: Partial<PopoverOptions>;
  /** Parameters that leave the address when the person closes the window. */
  readonly clearparameters?: readonly string[];
  /** Pages only: the screen itself brings people who return back to where they were. */
  readonly keepsPlace?: boolean;
}

/** What belongs to one opening. */
export interface OpeningOf<Id extends ScreenId = ScreenId> {
  readonly state: UserState;
  /** What the opener handed over; nothing when the screen was opened by its address. */
  readonly essenseData: Partial<EssenseData<Id>>;
  /** The address's parameters. */
  readonly parameters: Parameters;
  /** The page itself, over it, or a part of another screen. */
  readonly stands: "page" | "window" | "part";
  /** The person has been on this page, or in this window, before: they went back to it, or have loaded it again. */
  readonly returns: boolean;
  /** Closes when this opening ends. */
  readonly scope: Scope;
  /**
   * Adds a listener to one of the services' maps, as `scope.hear` does. Call it in `getdata`, before you read what it tells of:
   * changes that come before the screen stands reach it right after `init` was called, and none is missed.
   */
  hear<Words extends readonly unknown[]>(
    listeners: Map<string, (...words: Words) => void>,
    listener: (...words: Words) => void,
  ): void;
}

/** What the screen itself has to offer to whoever opens it, if `ScreenHandles` says so. */
export type WithHandle<Id extends ScreenId> = Id extends keyof ScreenHandles
  ? { readonly handle: ScreenHandles[Id] }
  : unknown;

/** The drawn screen. */
export interface Started<Id extends ScreenId = ScreenId, Data extends object = object> extends OpeningOf<Id> {
  /**
   * Shows the screen with other data in the next frame; of several only the last. Words that are being typed and the focus
   * stay. After the end nothing happens. What has to be measured afterwards is added to `rifticker`.
   */
  draw(data: Data): void;
  /** Holds the markup of `index`. In a window it scrolls by itself, and `events.scroll` is silent. */
  readonly el: HTMLElement;
  readonly wnd: Wnd | undefined;
  readonly popover: Popover | undefined;
  /** A placeholder was shown first, or the screen restarts: so nothing should fade in. */
  readonly fast: boolean;
}

/** What an instance is made with: all services, and the operations of its own screen. */
export interface Screen<Id extends ScreenId = ScreenId> extends Services {
  readonly id: Id;
  readonly app: Application;
  /** A text of the catalogue in the current language. */
  readonly e: Translate;
  /** Listeners for "the connection is back"; add yours with `scope.hear`. */
  readonly iclbks: Map<string, (state: Services["errors"]["state"]) => void>;
  /** Draws another screen into a part of this one. It ends with this one, and when that part leaves the page. */
  embed<Other extends ScreenId>(id: Other, el: HTMLElement, essenseData: EssenseData<Other>): Promise<Opened<Other>>;
  /**
   * Answers whoever opened this screen with `nav.api.ask`, and closes it. With a promise they go on waiting: for
   * another screen that answers in place of this one, or for what has to happen first.
   */
  answer(value: AnswerOf<Id> | Promise<AnswerOf<Id> | undefined>): void;
  /** Ends this opening: closes its window or popover, or empties its element. */
  close(key?: string): void;
  /** Opens another page in place of this one. */
  redirect(href: string): Promise<void>;
  /** Runs the screen again with fresh data, in the same place. */
  restart(): Promise<void>;
}

export type AnswerOf<Id extends ScreenId> = Id extends keyof ScreenAnswers ? ScreenAnswers[Id] : never;

/** What every template gets beside its own data. */
export interface CommonData<Id extends ScreenId = ScreenId> {
  readonly app: Application;
  readonly e: Translate;
  readonly state: UserState;
  readonly module: ModuleEntry;
  readonly user: Services["user"];
  readonly essenseData: Partial<EssenseData<Id>>;
  readonly zsdk: Services["zsdk"];
}

/** Keeps a screen's data from using a name that is taken. */
export type OwnNames = { readonly [Name in keyof CommonData]?: never };

export type TemplateData<Data extends object, Id extends ScreenId = ScreenId> = Data & CommonData<Id>;

export type ScreenTemplate<Data extends object, Id extends ScreenId = ScreenId> = (
  data: TemplateData<Data, Id>,
) => Template;
