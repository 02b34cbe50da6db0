/**
 * What the chat element and the application offer each other. The element is a package of its own,
 * `chat/zudoro-zazerev.min.js` beside the application; it finds `link` and `unlink` among its own properties and calls
 * them when it is ready and when it goes. Where the package for calls has been loaded, `chat/corvellaCalls.min.js`, it
 * also finds `getCallsOptions` there, and starts calls with what that answers. For payments it calls `wallet` of the
 * object that `externalLink` hands it.
 */
import type { PushingServer } from "../../notify/pushers";

declare module "../../frame/services" {
  interface ChatBridge {
    /** The chat once it is there; nothing where there is none after a while. Never fails. */
    waitFor(): Promise<ChatCore | undefined>;
  }
}

export interface SharedThings {
  readonly messages?: readonly string[];
  readonly urls?: readonly string[];
  /** Data URLs. */
  readonly images?: readonly string[];
  readonly files?: readonly string[];
}

export interface ChatCore {
  update(state: { readonly block: { readonly height: number } }): void;
  hideInParent(hides: boolean): void;
  hideOptimization(hides: boolean): void;
  readonly hiddenInParent?: boolean;
  isactive(): boolean;
  /** Whether a swipe may leave the chat now. If the element lacks this, a swipe always may. */
  canback?(): boolean;
  externalLink(application: object): void;
  destroyExternalLink(): void;
  connect(address: string): Promise<void>;
  joinRoom(room: string): Promise<void>;
  gotoRoute(link: string): void;
  /** Opens a room in which the person already is. */
  goto(room: string): void;
  gopage(link: string): void;
  /** The same for its newer pages. */
  gopagev2(link: string): void;
  /** For mini-apps, whose ids tell their rooms and messages apart. */
  getOrCreateRoom(room: {
    readonly users: readonly string[];
    readonly parameters: object;
    readonly alliasSuffix: string;
  }): Promise<unknown>;
  sendMessage(message: {
    readonly roomid: string;
    readonly content: unknown;
    readonly alliasSuffix: string;
  }): Promise<unknown>;
  /** Shows one room's chat inside an element of the page. */
  renderChatToElement?(
    el: HTMLElement,
    room: string,
    options: { readonly style: "stream"; readonly videoUrl: string; readonly authorId: string },
  ): Promise<{ destroy(): void }>;
  /** For the viewers of a live stream. Answers the room's id. */
  createStreamRoom?(name: string): Promise<string>;
  share(things: SharedThings): Promise<void>;
  cancelshare?(): void;
  getNotificationsCount(): number;
  updateUser(): void;
  readonly mtrx?: PushingServer & {
    shareInChat(room: string, things: SharedThings): Promise<void>;
    deactivateAccount(): Promise<void>;
    transaction(room: string, txid: string): void;
    fastsync?(): void;
  };
  // The application adds these
  apptochat?: (link?: string) => void;
  backtoapp?: (link?: string) => void;
  activeChange?: (isShown: boolean) => void;
}

export interface ChatEvent {
  readonly ctype?: "encrypted" | "message" | "invite";
  readonly icon?: string;
  readonly title?: string;
  readonly roomId?: string;
  readonly event?: {
    readonly event?: {
      readonly type?: string;
      readonly content?: { readonly msgtype?: string; readonly message?: string };
      readonly decrypted?: { readonly body?: string };
    };
  };
}
