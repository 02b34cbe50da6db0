/** Navigation as everybody sees it: the one way from screen to screen, and to the address and its history. */
import type { OwnLinks } from "../base/own-links";
import type { Scope } from "../base/scope";
import type { BackEntry } from "./back-chain";
import type { Parameters } from "./href";
import type { EssenseData, LoadRecord, Opened, Options, ScreenAnswers } from "./load-record";
import type { ModuleEntry } from "./module-map";
import type { ScreenId } from "./screen-ids";

export interface Nav {
  readonly api: NavApi;
  readonly get: { href(): string; pathname(): string; hostname(): string };
  /** The page that stands; absent until the first one opens. */
  readonly current: CurrentPage | undefined;
  /** Run with the new href on every change of page and when a person closes a window. */
  readonly clbks: { readonly history: Map<string, (href: string) => void> };
  /** Changes every href before it is written into the history. */
  addParameters: ((href: string) => string) | undefined;
  /** Whether windows stand over the page. */
  readonly hasWindows: boolean;
  /** The in-app href of an address of our own site; others come back unchanged. */
  thisSiteLink(href: string): string;
  /** For texts in which such addresses stand. */
  readonly ownLinks: OwnLinks;
}

export interface CurrentPage {
  readonly href: string;
  readonly completeHref: string;
  readonly map: ModuleEntry;
}

export interface NavApi {
  /** Opens a screen. Fails with a code when it can't; whoever doesn't wait for it need not catch that. */
  load<Id extends ScreenId>(record: LoadRecord<Id>): Promise<Opened<Id>>;
  /**
   * Opens a window that asks something and settles with the answer; `undefined` when the person closed it. With `el` the
   * question stands there, as part of another screen, or in a popover. Fails with a code when it could not be shown.
   */
  ask<Id extends keyof ScreenAnswers & ScreenId>(
    id: Id,
    essenseData: EssenseData<Id>,
    options?: Pick<Options, "el" | "inTooltip" | "within">,
  ): Promise<ScreenAnswers[Id] | undefined>;
  /** As `load`, but an href that begins with "?" only changes the parameters of the current page. */
  go<Id extends ScreenId>(record: LoadRecord<Id> & { readonly exclude?: readonly string[] }): Promise<Opened<Id>>;
  /** Makes the links inside an element navigate, also those drawn later, until the scope closes. */
  links(el: HTMLElement, scope: Scope, additionalActions?: (event: Event) => void): void;
  readonly history: HistoryApi;
  /** Where the application's own back control leads. */
  backChainGet(): BackEntry | undefined;
  backChainClear(): void;
}

/** Screens keep their state in the address: the open post, the chosen tab. */
export interface HistoryApi {
  /** Gives a page an entry of its own in the history, before the application starts over with that page. */
  add(href: string): unknown;
  addParameters(parameters: Parameters, options?: HistoryOptions): void;
  removeParameters(names: string | readonly string[], options?: HistoryOptions): void;
  addRemoveParameters(remove: string | readonly string[], add: Parameters, options?: HistoryOptions): void;
}

export interface HistoryOptions {
  readonly replaceState?: boolean;
  /** Leaves the back chain alone. Changes of parameters do so unless they are told otherwise. */
  readonly removefromback?: boolean;
  /**
   * The parameters belong to this screen's window and leave the address with it. If the address names no such window,
   * nothing is written.
   */
  readonly window?: ScreenId;
}
