/**
 * The long-lived services that screens find as members of their `screen`. Folders above the frame make most of them, and each adds
 * its line beside its class; as declarations hold for the whole program, the frame may use them all the same:
 *
 *     declare module "../../frame/services" {
 *       interface PlatformSdk {
 *         readonly tags: TagsService;
 *       }
 *     }
 *
 * Described here is only what the frame itself asks of services that have no class yet.
 */
import type { User } from "../identity/user";
import type { Localization } from "../localization/localization";
import type { LabelKey } from "../localization/texts";
import type { Api } from "../net/api";
import type { ActionOutcome } from "../payloads/acts";
import type { PageActions, PageEvents } from "../page/events";
import type { Logger } from "../page/logger";
import type { Mobile } from "../page/mobile";
import type { Connection } from "../page/connection";
import type { Widgets } from "../ui/widgets";
import type { AppEmitter } from "./app-events";
import type { EssenseData } from "./load-record";
import type { Nav } from "./nav";
import type { ModuleSettings } from "./module-settings";
import type { PictureInPicture } from "./picture-in-picture";
import type { PullToRefresh } from "./pull-to-refresh";

export type { ActionOutcome };

export interface Services {
  readonly api: Api;
  readonly localization: Localization;
  /** Small pieces of state that screens keep on the device. */
  readonly settings: ModuleSettings;
  readonly nav: Nav;
  /** Who is signed in. */
  readonly user: User;
  readonly sdk: PlatformSdk;
  readonly apps: MiniAppsService;
  readonly Logger: Logger;
  readonly mobile: Mobile & { readonly reload: PullToRefresh };
  readonly actions: PageActions & PictureInPicture;
  readonly events: PageEvents;
  readonly errors: Connection;
  readonly widgets: Widgets;
}

/** The platform's services by domain. */
export interface PlatformSdk {}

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
  /** Whether somebody is in the chat right now. */
  showed?(): boolean;
  /** True when the chat stood over the application and went behind it. */
  backtoapp(): boolean;
  /** Lets the person choose who gets a link, or a card with words and pictures; absent while there is no chat. */
  readonly share?: { url(link: string): Promise<void>; object(card: object): Promise<void> };
  /** Shows a conversation once the chat is there. */
  openRoom?(room: string): Promise<void>;
  /** The device has a new address for push messages, which the chat's servers send, too. */
  changeFcm?(token: string): void;
  /** Shows one of the chat's own pages once the chat is there. */
  readonly gopage?: (address: string) => Promise<void>;
  /** Opens a conversation with somebody, by their address; absent while there is no chat. */
  readonly startchat?: (address: string) => Promise<void>;
  /** Shows what the viewers of a video say, in an element of the page; absent while there is no chat. */
  readonly stream?: (
    el: HTMLElement,
    room: string,
    about: { readonly videoUrl: string; readonly authorId: string },
  ) => Promise<{ destroy(): void } | undefined>;
  /** Makes a room for the viewers of a live stream, and answers its id; absent while there is no chat. */
  readonly createStreamRoom?: (name: string) => Promise<string>;
  connectWith: string | undefined;
  joinRoom: string | undefined;
  connect(): Promise<void>;
  /** Takes the person's account from the chat's server. Fails with "matrixchat.core" when the chat that they use isn't there. */
  deactivateAccount(): Promise<void>;
  /** Starts the chat for somebody who is signed in and wants it. */
  init(): Promise<void>;
  newBlock(): void;
  /** Ends the chat; it starts again with the next account. */
  destroy(): void;
  /** Ends the chat for somebody who doesn't want it: its messages stop coming to this device. */
  turnOff(): void;
}

export interface SecretQuestion {
  /** People can say that they have saved the words, and are never reminded again. */
  readonly showsavelabel: boolean;
  /** What is asked, and the two answers. */
  readonly text?: LabelKey;
  readonly success?: LabelKey;
  readonly cancel?: LabelKey;
  refused?(): void;
}

export interface PlatformUi {
  /** A menu of the interface's languages. */
  changeloc(changed?: () => void): void;
  /** Shows the words that open the account, after a question. */
  showmykey(question: SecretQuestion): void;
  pipvideo(postId: string, options: { startTime: number }): void;
  /**
   * The phone's camera and its pictures, over the whole page. Settles with data URLs, with nothing when the person goes back. Only where
   * `mobile.supportimagegallery` says so.
   */
  uploadImage(options?: EssenseData<"camerapreview">): Promise<readonly string[] | undefined>;
}

/** Mini-apps. Nothing of them is loaded before the first screen stands or somebody asks. */
export interface MiniAppsService extends AppEmitter {
  /** Called when the session of an account begins. */
  init(): void;
  destroy(): void;
  /** The host of the account that is signed in now. */
  host(): Promise<MiniAppsHost>;
}

export interface MiniAppsHost {}
