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
import type { EssenseData, Inner, OpeningRecord } from "./load-record";
import type { ModuleEntry } from "./module-map";
import type { Services } from "./services";

/** 1: signed in, 0: a visitor. */
export type UserState = 0 | 1;

/** One instance of a screen. Only `getdata` is required; what `init` acquires belongs to its scope and goes by itself. */
export interface Essense<Data extends object> {
  /**
   * The data for the template, from stored records where there are some. A failure (a `CodedError`) draws nothing and is
   * told to the opener; `notShown()` does so without a word.
   */
  getdata(query: { state: UserState }): Data | Promise<Data>;
  /** Binds the drawn element. The opener is told that the screen is ready when this has settled. */
  init?(started: Started): void | Promise<void>;
  /** Once per opening, for what the scope cannot give back. Answering true keeps the instance for the next opening. */
  destroy?(key?: string): boolean | void;
  /** Only the parameters of the address changed while the screen stays. */
  parametersHandler?(): void | Promise<void>;
  /** The person pulled the page down; the screen is opened anew right after. */
  willreload?(): void;
  /** Key of this instance, when the opener gives none. */
  readonly id?: string;
  /** The window around the screen, when it opens in one. */
  readonly wnd?: WindowDescriptor;
  /** The popover around the screen, when it opens in one. */
  readonly tooltip?: Partial<PopoverOptions>;
  /** Parameters that leave the address when the person closes the window. */
  readonly clearparameters?: readonly string[];
}

/** The drawn screen, handed to `init`. */
export interface Started {
  readonly el: HTMLElement;
  /** Closes when this opening ends. */
  readonly scope: Scope;
  readonly container: Wnd | Popover | undefined;
  /** A placeholder was shown first, or the screen restarts: nothing should fade in. */
  readonly fast: boolean;
}

/** What an instance is made with: all services, and what belongs to the present opening. */
export interface Screen<Id extends string = string> extends Services {
  readonly id: Id;
  readonly app: Application;
  readonly map: ModuleEntry;
  /** A text of the catalogue in the current language. */
  readonly e: Translate;
  /** What the opener handed over; a kept instance finds it anew at each opening. */
  readonly essenseData: EssenseData<Id>;
  /** The whole record that opened the screen. */
  readonly record: Readonly<OpeningRecord<Id>>;
  /** Closes when this opening ends. */
  readonly scope: Scope;
  /** Draws a template with the common data into a part of the screen and binds its links. */
  shell<Data extends object>(
    template: ScreenTemplate<Data, Id>,
    data: Data,
    target: { el: HTMLElement; inner?: Inner },
  ): Promise<HTMLElement>;
  /** Ends this opening: closes its window or popover, or empties its element. */
  close(key?: string): void;
  /** Opens another page in place of this one. */
  redirect(href: string): Promise<void>;
  /** Runs the screen again with fresh data, in the same place. */
  restart(): Promise<void>;
}

/** What every template gets beside its own data. */
export interface CommonData<Id extends string = string> {
  readonly app: Application;
  readonly e: Translate;
  readonly state: UserState;
  readonly module: ModuleEntry;
  readonly user: Services["user"];
  readonly essenseData: EssenseData<Id>;
  readonly zsdk: Services["zsdk"];
}

export type TemplateData<Data extends object, Id extends string = string> = Data & CommonData<Id>;

export type ScreenTemplate<Data extends object, Id extends string = string> = (
  data: TemplateData<Data, Id>,
) => Template;
