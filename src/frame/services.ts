/**
 * The long-lived services that screens find as members of their `screen`, and what the frame itself asks of them. A folder
 * that brings a new service, or more of one named here, adds its own lines:
 *
 *     declare module "../../frame/services" {
 *       interface PlatformSdk { readonly tags: TagsService }
 *       interface UsersService { page(from: number): Promise<Person[]> }
 *     }
 */
import type { Localization } from "../localization/localization";
import type { Api } from "../net/api";
import type { ActionOutcome } from "../payloads/acts";
import type { PageActions, PageEvents } from "../page/events";
import type { Logger } from "../page/logger";
import type { Mobile } from "../page/mobile";
import type { Connection } from "../page/connection";
import type { Widgets } from "../ui/widgets";
import type { Nav } from "./nav";
import type { ModuleSettings } from "./module-settings";
import type { PictureInPicture } from "./picture-in-picture";
import type { PullToRefresh } from "./pull-to-refresh";
import type { UserState } from "./screen";

export type { ActionOutcome };

export interface Services {
  readonly api: Api;
  readonly localization: Localization;
  readonly Actions: QueueService;
  readonly zsdk: RecordStoreService;
  /** Small pieces of state that screens keep on the device. */
  readonly settings: ModuleSettings;
  readonly nav: Nav;
  readonly user: UserService;
  readonly platform: PlatformService;
  readonly sdk: PlatformSdk;
  readonly apps: MiniAppsService;
  readonly Logger: Logger;
  readonly mobile: Mobile & { readonly reload: PullToRefresh };
  readonly actions: PageActions & PictureInPicture;
  readonly events: PageEvents;
  readonly errors: Connection;
  readonly widgets: Widgets;
}

/** The queue that turns acts into transactions. It and its accounts add what they offer. */
export interface QueueService {
  getCurrentAccount(): QueueAccount | undefined;
}

export interface QueueAccount {
  updateUnspents(age?: number): Promise<unknown>;
  releaseCheckInAnotherSession(): void;
}

/** Records of the chain, with a cache. The record store adds all its parts. */
export interface RecordStoreService {
  clearStorageAndObjects(): void;
  clearIdCacheAll(): void;
}

/** Who is signed in. */
export interface UserService {
  isState(): Promise<UserState>;
  /** The signed-in account may act. */
  validate(): boolean;
  readonly address: { readonly value: string };
  signout(): Promise<void>;
}

export interface PlatformService {
  /** Prepares everything for the present account; settles once, also when parts of it failed. */
  prepare(): Promise<void>;
  readonly preparingUser: boolean;
  /** The window has the focus. */
  readonly focus: boolean;
  /** The last start ended with a broken connection. */
  loadingWithErrors: boolean;
  /** Tells the person what went wrong. Answers a text only where a screen has to show it itself. */
  errorHandler(error: unknown, detail?: string): string;
  /** Starts again for the present account. */
  appstate(): Promise<void>;
  clearlocal(): void;
  /** A time of the chain, as people read it. */
  convertUTCSSrel(date: string): string;
  readonly actionListeners: Map<string, (outcome: ActionOutcome) => void>;
  readonly ws: { getMissed(initial?: boolean): Promise<void> };
  readonly matrixchat: ChatBridge;
  /** The list of notifications, as far as others count it. */
  readonly notices: Counter;
  readonly ui: PlatformUi;
  readonly external: { getFromHash(value: string): OutsideRequest };
}

/** Things that wait for the person. */
export interface Counter {
  count(): number;
  readonly clbks: Map<string, () => void>;
}

export interface ChatBridge {
  /** Shows the chat over the application; absent while there is none. */
  readonly apptochat?: () => void;
  readonly unread: Counter;
  changeMobile(): void;
  initevents(): void;
  changePip(): void;
  changeLocalization(): void;
  changeTheme(theme: string): void;
  /** True when the chat stood over the application and went behind it. */
  backtoapp(): boolean;
  connectWith: string | undefined;
  joinRoom: string | undefined;
  connect(): Promise<void>;
  /** Ends it; it starts again with the next account. */
  destroy(): void;
}

/** A payment, a sign-in or a share that another site asks for. */
export interface OutsideRequest {
  readonly hash: string;
}

export interface PlatformUi {
  /** A menu of the interface's languages. */
  changeloc(changed?: () => void): void;
  external(request: OutsideRequest): void;
  showmykey(options: { showsavelabel: boolean }): void;
  pipvideo(postId: string, options: { startTime: number }): void;
}

/** The platform's services by domain. */
export interface PlatformSdk {
  readonly users: UsersService;
  readonly registrations: RegistrationsService;
  readonly usersettings: UserSettingsService;
  readonly ustate: UserStateService;
  readonly user: OwnProfileService;
  readonly node: NodeService;
  readonly recommendations: RecommendationsService;
  readonly videos: VideosService;
  readonly theme: ThemeService;
}

export interface UsersService {
  /** Finds the account behind a name; an address is passed through. */
  addressByName(nameOrAddress: string): Promise<string | undefined>;
}
export interface RegistrationsService {
  /** The secret phrase still has to be shown after sign-up. */
  showprivate(): boolean;
}
export interface UserSettingsService {
  readonly meta: UserSettings;
  init(): Promise<void>;
}
/** The platform's settings add the others. */
export interface UserSettings {
  readonly enablePeertube: { readonly value: unknown };
  readonly openlinksinelectron: { readonly value: unknown };
  readonly sendUserStatistics: { readonly value: unknown };
}
export interface UserStateService {
  me(update?: boolean): Promise<unknown>;
}
export interface OwnProfileService {
  get(update?: boolean): Promise<unknown>;
}
export interface NodeService {
  readonly get: NodeInformation;
}
export interface NodeInformation {
  time(): Promise<void>;
}
export interface RecommendationsService {
  init(): Promise<void>;
}
export interface VideosService {
  /** 0 is muted. */
  readonly volume: number;
}
export interface ThemeService {
  readonly current: "white" | "black" | "gray";
}

/** The host of mini-apps. */
export interface MiniAppsService {
  init(): void;
  destroy(): void;
  emit(
    event: "balance" | "action" | "accountStatus" | "locale" | "keyboard" | "state" | "theme",
    data: unknown,
    application?: string,
  ): void;
  readonly get: {
    /** Installed mini-apps that claim an address. */
    applicationsSearchOld(text: string): Promise<readonly MiniApp[]>;
    applicationExternalLink(scope: string): string | undefined;
  };
  readonly set: { applicationExternalLink(scope: string, id: string): void };
}

export interface MiniApp {
  readonly manifest: { readonly id: string; readonly name: string; readonly scope: string };
}
