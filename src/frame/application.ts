/** The one application object, as everybody but its maker sees it. It owns the services and the page's places. */
import type { Configuration } from "../page/configuration";
import type { DeviceStorage } from "../page/device-storage";
import type { PlayingVideo } from "../page/playing-video";
import type { Shell } from "../page/shell";
import type { ModuleMap } from "./module-map";
import type { ScreenModule } from "./module";
import type { PageElements } from "./page-elements";
import type { ScreenId } from "./screen-ids";
import type { Services } from "./services";

export interface Application extends Services {
  readonly meta: Configuration;
  readonly options: Options;
  readonly shell: Shell;
  readonly el: PageElements;
  readonly map: ModuleMap;
  /** The browser's storage for keys and values; without one, memory for as long as the page lives. */
  readonly deviceStorage: DeviceStorage;
  readonly playing: Pick<PlayingVideo, "player" | "changed">;
  /** Screens whose code has been loaded. */
  readonly modules: ReadonlyMap<ScreenId, ScreenModule>;

  /** The touch layout is on. */
  readonly mobileview: boolean;
  readonly test: boolean;
  readonly television: boolean;
  readonly electronview: boolean;
  readonly hasTor: boolean;
  /** Posts can be boosted; coins and paid subscriptions are hidden where a store forbids them. */
  readonly boost: boolean;
  readonly zeltdisable: boolean;
  readonly paidsubscriptiondisable: boolean;

  /** Who brought this person here, and whom a new account follows at once. */
  readonly ref: string | undefined;
  readonly dsubref: string | undefined;
  setref(address: string, onlyIfNone?: boolean): void;

  /** A screen whose code has been loaded, with the operations that it offers as `hooks`. */
  module<Id extends ScreenId>(id: Id): ScreenModule<Id> | undefined;
  isonline(): boolean;
  secure(): boolean;
  savesupported(): boolean;
  savesupportedForBrowser(): boolean;
  /** A time as people say it: "3 hours ago", "14:05", "5 March, 14:05". */
  reltime(date?: Date | string): string;

  /** Settles when links from outside can be opened. */
  readonly appready: Promise<void>;
  /** Settles when the first screen shows its content. Work that nobody needs before that waits for it. */
  readonly appfilled: Promise<void>;
  /** Closes every screen and starts navigation again. */
  reload(options?: ReloadOptions): Promise<void>;
  /** Closes every screen, refreshes the loaded ones for the new sign-in state and opens the always-present ones again. */
  reloadModules(): Promise<void>;
}

export interface ReloadOptions {
  readonly href?: string | (() => string);
  /** Opens the current page again. */
  readonly current?: boolean;
}

export interface Options {
  /** The site's address without its scheme. */
  readonly url: string;
  /** The page's origin. */
  readonly address: string;
  readonly localStoragePrefix: string;
  readonly device: string;
  readonly matrix: string;
  readonly matrixMirrors: readonly string[];
  readonly peertubeCreds: { readonly username: string; readonly password: string };
  peertubeServer: string;
}
