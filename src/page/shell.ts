/**
 * What the page runs in: a browser, the phone's shell or the desktop's. One interface, three adapters, chosen once at
 * start. What a shell lacks is absent, and whoever uses it goes on quietly without it.
 */
import type { DesktopChannels } from "./desktop-channels";

export type ShellKind = "web" | "phone" | "desktop";

export interface Shell {
  readonly kind: ShellKind;
  /** The phone's system; browsers tell theirs through `isios`. */
  readonly ios: boolean;
  readonly television: boolean;
  /** Settles when the shell's plugins can be used; at once in a browser. */
  readonly ready: Promise<void>;
  readonly plugins: ShellPlugins;
  /** The desktop's privileged process, reached by named channels. */
  readonly channels?: DesktopChannels;
}

/** Every facility is used only through these operations, so any plugin that can do them serves. */
export interface ShellPlugins {
  readonly statusBar?: {
    hide(): void;
    show(): void;
    /** Lets the page extend under the bar, with a see-through ground. */
    overlay(background: string): void;
    icons(colour: "dark" | "light"): void;
    /** Follows the sizes of the system's bars; what arrives is not trusted to be a record. */
    insets?(listener: (insets: unknown) => void): void;
  };
  readonly navigationBar?: {
    hide(): void;
    show(): void;
    background(colour: string, light: boolean): void;
  };
  readonly keyboard?: {
    /** "pan" moves the page up instead of making it smaller. */
    panAdjust(): void;
    style(style: "light" | "dark"): void;
    disableScroll(disabled: boolean): void;
    onShow(listener: (height: number) => void): void;
    onHide(listener: () => void): void;
  };
  readonly pictureInPicture?: {
    supported(): Promise<string>;
    isHere(): Promise<string>;
    enter?(width: number, height: number): Promise<unknown>;
    leave?(): Promise<void>;
    onChange(listener: (mode: string) => void): void;
  };
  readonly actionSheet?: {
    /** Answers the position of the tapped button, counted from 1; the cancel button comes last. */
    show(options: { labels: readonly string[]; cancel: string; theme: "light" | "dark" }): Promise<number>;
  };
  /** Keeps secrets where the page's own storage can't reach. */
  readonly protectedStore?: {
    get(name: string): Promise<string | undefined>;
    set(name: string, secret: string): Promise<void>;
  };
  /** Sets how large the desktop's window draws everything; 1 is the usual size. */
  readonly zoom?: (factor: number) => void;
  readonly haptics?: { impact(strength: "medium"): void };
  readonly vibrate?: (milliseconds: number) => void;
  readonly keepAwake?: { on(): void; off(): void };
  readonly background?: {
    defaults(options: { type: string; title?: string; text?: string }): void;
    enable(): void;
    disable(): void;
    onActivate(listener: () => void): void;
    keepWebViewRunning(): void;
    /** Shows what was on the phone before. */
    moveToBackground?(): void;
  };
  /** Links to the network's own sites with which the phone opens the app. */
  readonly ownLinks?: { onOpen(listener: (event: { readonly url?: string }) => void): void };
  readonly sharedIn?: SharedIn;
  readonly orientation?: {
    lock(orientation: Orientation): void;
    unlock(): void;
    onChange(listener: (type: string) => void): void;
  };
  readonly audioRoute?: { set(route: string): void };
  /** iOS: whether the app may use microphone and camera. */
  readonly heldPermissions?: Readonly<Record<MediaKind, () => Promise<boolean>>>;
  /** Android: the same, and the system's question to the person. */
  readonly permissions?: Readonly<Record<"check" | "request", (kind: MediaKind) => Promise<boolean>>>;
  readonly photoLibrary?: PhotoLibrary;
  readonly camera?: CameraPreview;
  readonly files?: PhoneFiles;
  readonly ownFiles?: OwnFiles;
  readonly browser?: { open(address: string, target: string): void };
  readonly network?: { type(): string };
  readonly http?: NativeHttp;
  readonly tor?: {
    settings(): { torMode?: string; torState?: string; bridgeType?: string } | undefined;
    /** Changes only what is named. */
    configure?(settings: { torMode?: string; bridgeType?: string }): Promise<void>;
    /** Whether the address has to be reached through Tor. */
    isUseWithTor?(address: string): Promise<{ readonly redirect?: boolean }>;
  };
  /** Hands things to other apps: in the system's own sheet, or to one app at once. */
  readonly sharing?: {
    sheet?(things: SharedThings): Promise<void>;
    readonly apps?: Readonly<Record<"sms" | "instagram" | "whatsapp", (things: SharedThings) => Promise<void>>>;
  };
  /** The number on the application's icon. */
  readonly badge?: { set(count: number): void };
  readonly push?: PushPlugin;
  readonly splash?: { hide(): void };
  readonly webView?: { describe(): Promise<unknown>; onLowMemory(listener: () => void): void };
  readonly packages?: PackageInstaller;
  /** Ends the app. */
  readonly exit?: () => void;
  /** The app returned to the foreground. */
  readonly onResume?: (listener: () => void) => void;
}

/**
 * The phone's own pictures. "full" and "limited" let the application read them, "blocked" is final: the system asks nobody again. Questions to the
 * person fail, or answer nothing, where the system doesn't say what came of them.
 */
export interface PhotoLibrary {
  access(): Promise<string | undefined>;
  /** Asks the person. */
  request(): Promise<string | undefined>;
  /** The system's settings of this application. */
  openSettings(): void;
  /** Lets the person change which pictures may be read. */
  choose(): Promise<string | undefined>;
  /** Tells of all pictures, so many at a time; settles after the last ones. */
  read(size: number, chunk: (photos: readonly LibraryPhoto[], isLast: boolean) => void): Promise<void>;
  thumbnail(id: string, size: PhotoSize): Promise<Blob>;
  photo(id: string, size: PhotoSize): Promise<Blob>;
  /** Takes a data URL. Answers nothing where the system doesn't say which picture it has become. */
  save(picture: string): Promise<LibraryPhoto | undefined>;
}

export interface LibraryPhoto {
  readonly id: string;
  readonly fileName?: string;
}

interface PhotoSize {
  readonly width: number;
  readonly height: number;
  /** 0 to 1. */
  readonly quality: number;
}

/** What the camera sees, behind the page: the page has to let it shine through. A tap on it focuses. */
export interface CameraPreview {
  start(options: {
    readonly width: number;
    readonly height: number;
    readonly direction: "BACK" | "FRONT";
  }): Promise<void>;
  stop(): Promise<void>;
  sizes(): Promise<readonly { readonly width: number; readonly height: number }[]>;
  /** Answers a JPEG in base64. `quality` goes up to 100. */
  take(options: { readonly width?: number; readonly height?: number; readonly quality: number }): Promise<string>;
}

/** Android: with it the application brings its own updates. */
export interface PackageInstaller {
  /** Name of the application that has installed this one: a store's, or the empty text. */
  installer(): Promise<string>;
  /** `progress` hears percents. */
  download(address: string, progress: (percent: number) => void): Promise<void>;
  /** Installs what was downloaded last. */
  install(): Promise<void>;
}

/** What other apps share with this one. */
export interface SharedIn {
  onIntent(listener: (intent: SharedIntent) => void): void;
  /** Content of an item, in base64. */
  load(item: SharedItem): Promise<string>;
  /** Back to the app that has shared it. */
  leave(): void;
}

export interface SharedIntent {
  readonly action?: string;
  readonly items?: readonly (SharedItem | null)[];
  /** The person wants to go on where they came from. */
  readonly exit?: boolean;
}

export interface SharedItem {
  readonly type?: string;
  readonly text?: string;
  /** iOS hands over the content at once. */
  readonly base64?: string;
}

/** The push service's client: the phone's own, or the web's, which the deployment adds to the page. */
export interface PushPlugin {
  /** The name of the phone's build. On the web it is the site's. */
  readonly application?: string;
  /** The web's client has to know the service first. */
  configure?(settings: unknown): Promise<void>;
  /** Nothing as long as the person has not been asked. */
  allowed(): Promise<boolean | undefined>;
  ask(): Promise<boolean>;
  token(): Promise<string>;
  /** Also hands over the message that has opened the app. */
  onMessage(listener: (message: unknown) => void): void;
  onToken(listener: (token: string) => void): void;
}

export interface SharedThings {
  readonly message?: string;
  readonly subject?: string;
  /** Pictures as data URLs, or an address. */
  readonly files?: readonly string[];
  readonly url?: string;
}

export type MediaKind = "microphone" | "camera";

export type Orientation = "portrait" | "landscape";

/**
 * Requests from outside the page, free of its rules about other servers; certificates are checked as everywhere. Data is
 * sent as JSON and answers are read as JSON. Fails with a `status` and an `error`: those of the server's answer, or a negative
 * status when there was none (-8 aborted, -4 too late).
 */
export interface NativeHttp {
  send(
    url: string,
    request: {
      /** In lower case. */
      readonly method: string;
      readonly headers: Readonly<Record<string, string>>;
      readonly data: object;
      /** Whole seconds, for this request alone. */
      readonly timeout: number;
      readonly signal: AbortSignal;
    },
  ): Promise<{ readonly status?: number; readonly data?: unknown }>;
}

/** Writes into the folder "Download"; fails with a `CodedError` when the system refuses. */
export interface PhoneFiles {
  /** `persistent`: the phone's own storage for files; `shared`: where every app may read. */
  write(place: "persistent" | "shared", name: string, data: Blob): Promise<{ readonly url: string }>;
  refreshGallery?(url: string): void;
}

/** The application's own folder, which nobody else can read. Folders above a file are made with it. */
export interface OwnFiles {
  /** Empty when there is no such folder. */
  list(folder: string): Promise<readonly OwnFile[]>;
  read(path: string): Promise<string>;
  load(path: string): Promise<Blob>;
  /** Replaces what was there. */
  write(path: string, content: string | Blob): Promise<void>;
  /** Answers where the page finds the file. `progress` gets the part that has come, 0 to 1. */
  download(address: string, path: string, progress?: (done: number) => void): Promise<string>;
  /** A file, or a folder with all that is in it. */
  remove(path: string): Promise<void>;
}

export interface OwnFile {
  readonly name: string;
  readonly isFolder: boolean;
  /** When it was written last, in milliseconds since 1970. */
  readonly changed?: number;
  /** Where the page finds it. */
  readonly url?: string;
}

/**
 * The phone's and the desktop's shell announce themselves on the page before its scripts run, with the plugins that they
 * have; without an announcement the page is in a browser.
 */
export function detectShell(page: { readonly corvellaShell?: Partial<Shell> }): Shell {
  const browser: Shell = { kind: "web", ios: false, television: false, ready: Promise.resolve(), plugins: {} };
  return { ...browser, ...page.corvellaShell };
}
