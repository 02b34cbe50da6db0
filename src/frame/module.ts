/**
 * A screen's module: one per screen for the whole run. It keeps the screen's instances; `Instance` takes each through its
 * life. Navigation decides what opens, this decides how.
 */
import { CodedError } from "../base/coded-error";
import type { Template } from "../ui/html";
import type { Application } from "./application";
import { splitHref } from "./href";
import { exceptClosed, Instance } from "./instance";
import { isPage, type Opened, type OpeningRecord } from "./load-record";
import type { ModuleEntry } from "./module-map";
import type { CommonData, Essense, OwnNames, Screen, ScreenTemplate, WithHandle } from "./screen";
import type { ScreenId } from "./screen-ids";
import type { Services } from "./services";

/** What a screen is made of. */
export interface ScreenParts<Id extends ScreenId, Data extends object> {
  create(screen: Screen<Id>): Essense<Data, Id> & WithHandle<Id>;
  /** The screen's markup. */
  index: ScreenTemplate<Data, Id>;
  /** Stands in on phones while the data is on its way; the table of screens asks for it with `preshell`. */
  preshell?(common: Pick<CommonData<Id>, "e">): Template;
  /** Operations for all other screens. */
  hooks?: Hooks<Id>;
  /**
   * A window of this screen comes back with its place in the history, also after a reload. For that the data that it
   * was opened with is stored in the browser's history, on the disk: never allow it for screens that are handed a
   * secret.
   */
  restorable?: boolean;
  /** Called when somebody signs in or out, if the screen's code is loaded by then. */
  authclbk?(): void;
}

/** What a screen offers to all others, found as `app.module(id)?.hooks`. Each screen adds its line, as with `ScreenData`. */
export interface ScreenHooks {
  comments: {
    /** Loads the code for writing comments. */
    preparewriting(): Promise<unknown>;
  };
  menu: {
    /** Takes the focus from the search box. */
    blursearch(): void;
    /**
     * Shows in the search box what the page has been searched for; an empty text empties it. What somebody is typing
     * stays.
     */
    showsearch(words: string): void;
    /** Called when the page with the search's results has ended. */
    closesearch(): void;
  };
}

type Hooks<Id extends ScreenId> = Id extends keyof ScreenHooks ? ScreenHooks[Id] : undefined;

/** Makes a screen; its `index.ts` exports the result as default. */
export function nModule<const Id extends ScreenId, Data extends object & OwnNames>(
  id: Id,
  parts: ScreenParts<Id, Data>,
): ScreenModule<Id> {
  return new Module(id, parts);
}

/** `getdata` throws this when there is nothing to show. Nobody is told of a failure then. */
export function notShown(): CodedError {
  return new CodedError("notshown");
}

export interface ScreenModule<Id extends ScreenId = ScreenId> {
  readonly id: ScreenId;
  readonly map: ModuleEntry;
  readonly hooks: Hooks<Id> | undefined;
  readonly restorable: boolean;
  /** Run when the connection is back. */
  readonly iclbks: Map<string, (state: Services["errors"]["state"]) => void>;
  /** An instance has passed the access check. */
  readonly inited: boolean;
  /** The page's instance wants to be told of new parameters instead of being opened anew. */
  readonly handlesParameters: boolean;
  bind(app: Application, map: ModuleEntry): void;
  run(record: OpeningRecord): Promise<Opened>;
  /** Asks the page's instance whether it may be left. */
  mayLeave(href: string): Promise<boolean>;
  /** Ends the page's instance; it is kept for the next opening. */
  stop(): void;
  /** Runs the page's instance again, or the always-present one, as it was opened last. */
  restart(): Promise<void>;
  /** Closes the latest window or popover; true when there was one. */
  closeContainer(key?: string): boolean;
  /** Tells all instances that only the address's parameters changed; `returns` when the person went back to these. */
  parametersHandler(returns?: boolean): Promise<void>;
  willreload(): void;
  authclbk(): void;
}

const PRIMARY = "primary";
const SECONDARY = "secondary";

class Module<Id extends ScreenId, Data extends object> implements ScreenModule<Id> {
  readonly iclbks: ScreenModule["iclbks"] = new Map();
  readonly #instances = new Map<string | symbol, Instance<Id, Data>>();
  #binding: { app: Application; map: ModuleEntry } | undefined;
  inited = false;

  constructor(
    readonly id: Id,
    readonly parts: ScreenParts<Id, Data>,
  ) {}

  get hooks(): Hooks<Id> | undefined {
    return this.parts.hooks;
  }

  get restorable(): boolean {
    return this.parts.restorable === true;
  }

  get app(): Application {
    return this.#bound.app;
  }

  get map(): ModuleEntry {
    return this.#bound.map;
  }

  get #bound(): { app: Application; map: ModuleEntry } {
    if (!this.#binding) throw new Error(`The screen ${this.id} was not opened through navigation`);
    return this.#binding;
  }

  bind(app: Application, map: ModuleEntry): void {
    this.#binding = { app, map };
  }

  async run(record: OpeningRecord<Id>): Promise<Opened> {
    return this.#instanceFor(record).open(record);
  }

  /** A page is built once and used again; windows are each their own; embedded ones are told apart by their `eid`. */
  #instanceFor(record: OpeningRecord<Id>): Instance<Id, Data> {
    const page = isPage(record);
    const kept = page ? this.#instances.get(PRIMARY) : undefined;
    if (kept) return kept;
    const made = new Instance(this);
    const floats = record.inWnd === true || record.inTooltip === true;
    const key = page ? PRIMARY : (made.essense.id ?? record.eid ?? (floats ? Symbol("window") : SECONDARY));
    const before = this.#instances.get(key);
    if (before) return before;
    this.#instances.set(key, made);
    if (!page)
      made.dropped = () => {
        if (this.#instances.get(key) === made) this.#instances.delete(key);
      };
    return made;
  }

  async mayLeave(href: string): Promise<boolean> {
    return (await this.#instances.get(PRIMARY)?.essense.leave?.(href)) !== false;
  }

  stop(): void {
    this.#instances.get(PRIMARY)?.end();
  }

  async restart(): Promise<void> {
    await (this.#instances.get(PRIMARY) ?? this.#instances.get(SECONDARY))?.restart();
  }

  closeContainer(key?: string): boolean {
    const open = [...this.#instances.values()].findLast((instance) => instance.floats);
    open?.close(key);
    return open !== undefined;
  }

  get handlesParameters(): boolean {
    return this.#instances.get(PRIMARY)?.essense.parametersHandler !== undefined;
  }

  async parametersHandler(returns = false): Promise<void> {
    const { parameters } = splitHref(this.app.nav.get.href());
    await Promise.all(
      [...this.#instances.values()].map(async ({ essense }) =>
        exceptClosed(essense.parametersHandler?.(parameters, returns)),
      ),
    );
  }

  willreload(): void {
    for (const { essense } of this.#instances.values()) essense.willreload?.();
  }

  authclbk(): void {
    this.parts.authclbk?.();
  }
}
