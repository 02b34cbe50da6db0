/** A screen's module: one per screen for the whole run. It keeps the screen's instances and takes each through its life. */
import type { ModuleEntry } from "./module-map";
import type { Opened, OpeningRecord } from "./load-record";
import type { CommonData, Essense, Screen, ScreenTemplate } from "./screen";
import type { Template } from "../ui/html";
import type { Application } from "./application";

/** What a screen is made of. */
export interface ScreenParts<Id extends string, Data extends object> {
  create(screen: Screen<Id>): Essense<Data>;
  /** The screen's markup. */
  index: ScreenTemplate<Data, Id>;
  /** Stands in on phones while the data is on its way; the table of screens asks for it with `preshell`. */
  preshell?(common: Pick<CommonData<Id>, "e">): Template;
  /** Somebody signed in or out while the screen's code is loaded. */
  authclbk?(): void;
}

/** Operations that a screen offers to all others, found as `app.module(id)?.hooks`. Each screen adds its line. */
export interface ScreenHooks {
  readonly menu: { blursearch(): void };
}

export interface ScreenModule {
  readonly id: string;
  /** Run when the connection is back. */
  readonly iclbks: Map<string, () => void>;
  /** An instance has passed the access check. */
  readonly inited: boolean;
  run(record: OpeningRecord): Promise<Opened>;
  /** Another page replaces this one. A promise answering false keeps it. */
  stop(nextHref?: string): Promise<boolean>;
  restart(record?: OpeningRecord): Promise<Opened>;
  /** Closes the latest window or popover; true when there was one. */
  closeContainer(key?: string): boolean;
  parametersHandler(): Promise<void>;
  authclbk?(): void;
}
export type Bound = { app: Application; map: ModuleEntry };
