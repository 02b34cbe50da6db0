/**
 * What screens and services ask of the host of mini-apps: `const host = await app.apps.host()`. An app is other people's program in a frame
 * that the application page has opened for it. Failures that the host finds itself are errors whose message and code are one short word.
 */
import type { Units } from "../base/amounts";
import type { LabelKey } from "../localization/texts";
import type { Permission } from "./action";

/** What an app is installed from: its registration on the chain, an entry of the configuration, or one that its author has added here. */
export interface AppRecord {
  readonly id: string;
  /** Host, perhaps with a port, where it runs; and where its author works on it. */
  readonly scope: string;
  readonly tscope: string;
  readonly name: string;
  readonly description: string;
  readonly tags: readonly string[];
  /** The author's. */
  readonly address: string;
  /** Id of the registration on the chain; missing for apps that the chain doesn't know. */
  readonly hash?: string;
  readonly version?: number;
  readonly develop?: true;
  /** Only the configuration may say these. */
  readonly cantdelete?: true;
  readonly includeinsearch?: true;
  readonly includeminiapps?: true;
  readonly production?: true;
  readonly grantedPermissions?: readonly Permission[];
}

/** The file "b_manifest.json" beside the app's page, as far as it makes sense. */
export interface Manifest {
  readonly id: string;
  readonly name: string;
  readonly version: number;
  readonly versiontxt: string;
  readonly description: string;
  readonly descriptions: ReadonlyMap<string, string>;
  readonly author: string;
  readonly develop: boolean;
  /** May have names that this application doesn't know. */
  readonly permissions: readonly string[];
  /** The address that the app's pages lie under. */
  readonly scope: string;
}

export interface InstalledApp extends AppRecord {
  readonly installed: true;
  /** The same as the manifest's `scope`. */
  readonly path: string;
  /** Missing while its server hasn't answered yet: it is installed all the same. */
  readonly manifest?: Manifest;
  /** A picture's address, or the picture itself. */
  readonly icon: string;
}

/** Known from the chain, and not installed here. */
export interface RegisteredApp extends AppRecord {
  readonly installed: false;
  readonly manifest?: undefined;
  readonly icon: string;
}

export type KnownApp = InstalledApp | RegisteredApp;

export type Decision = "granted" | "forbid";

export interface Decided {
  readonly id: Permission;
  readonly state: Decision;
  /** Decided by the person. Some permissions are granted without a question. */
  readonly asked?: true;
}

/** What this device remembers of an installed app, for the account that is signed in. */
export interface AppData {
  readonly permissions: readonly Decided[];
  readonly data: AppRecord;
}

export interface Found {
  readonly application: KnownApp;
  readonly appdata: AppData | undefined;
}

/** An app that a search has found. */
export interface ListedApp {
  readonly id: string;
  readonly name: string;
  readonly icon: string;
  readonly description: string;
  readonly tags: readonly string[];
  /** "development" while its author tries it on this device. */
  readonly status: "development" | "";
  readonly address: string;
  readonly installed: boolean;
}

export interface AppSearch {
  /** "tags:music" looks into one field alone. */
  readonly search?: string;
  readonly tags?: readonly string[];
  readonly showAll?: boolean;
  /** The person's own: all of them, however many newer apps there are. */
  readonly address?: string;
}

/** An installed app in menus and the grid. */
export interface AppEntry {
  readonly icon: string;
  readonly name: string;
  readonly url: string;
  readonly type: "application";
}

export interface HostEvents {
  readonly installed: { readonly application: AppRecord };
  readonly removed: { readonly application: AppRecord };
  /** Its site is another author's by now: nothing of it may stay open. */
  readonly lost: { readonly application: AppRecord };
  /** The app says that it has loaded. */
  readonly loaded: { readonly application: string; readonly frame: HTMLIFrameElement };
  /** The person has gone elsewhere inside the app. */
  readonly changestate: {
    readonly application: string;
    readonly frame: HTMLIFrameElement;
    readonly data: { readonly value: string; readonly replace: boolean; readonly encoded: string };
  };
  /**
   * It has kept the page busy for too long, or keeps taking the focus from a window above it. Nobody hears it any more: whoever has opened the
   * frame takes it away.
   */
  readonly overloaded: { readonly application: string; readonly frame: HTMLIFrameElement };
  readonly "permissions:changed": {
    readonly application: string;
    readonly permission: Permission;
    readonly state: Decision | "cleared";
  };
}

export interface PermissionEntry {
  readonly name: LabelKey;
  readonly description: LabelKey;
  /** From 1, which can hurt most, to 9. */
  readonly level: number;
  /** Asked for with every use, and never stored. */
  readonly uniq?: true;
  /** Granted without asking. */
  readonly auto?: true;
}

export interface AppsHost {
  /** Settled once the apps of this account have been looked at, whether their servers answered or not. */
  readonly ready: Promise<void>;

  install(record: AppRecord): Promise<InstalledApp>;
  /** Needs no server. */
  remove(id: string): Promise<void>;
  on<Key extends keyof HostEvents>(key: Key, hear: (event: HostEvents[Key]) => void): void;
  off<Key extends keyof HostEvents>(key: Key, hear: (event: HostEvents[Key]) => void): void;
  info(): { readonly permissions: ReadonlyMap<string, PermissionEntry> };

  /**
   * From now on this frame speaks for the app, and nobody else does, at the origin of the address that it is opened with. Call before the frame
   * gets its address; answers how to end it.
   */
  attach(id: string, frame: HTMLIFrameElement, address: string): () => void;
  /** Where the app's pages lie, with a path inside. Fails for a scope that leads anywhere else. */
  addressOf(scope: string, path?: string): string;
  /** Tells the app in this frame that the page's address now leads elsewhere inside it. */
  go(frame: HTMLIFrameElement, route: string): void;

  /**
   * What the frame itself may use, as its attribute `allow` has it; ask again after "permissions:changed". The camera takes a yes of the
   * person: what is granted without asking is for our own camera screen.
   */
  allowOf(id: string): string;
  checkPermission(id: string, permission: Permission, state?: Decision): boolean;
  /** One after the other. `noonce`: "Allow once" makes no sense there. `isBeforehand`: for the frame itself, as `allowOf` has it. */
  requestPermissions(
    application: InstalledApp,
    list: readonly Permission[],
    shown?: Shown,
    settings?: { readonly noonce?: true; readonly isBeforehand?: true },
  ): Promise<void>;
  givePermission(application: InstalledApp, permission: Permission): boolean;
  removePermission(application: InstalledApp, permission: Permission): boolean;
  clearPermission(application: InstalledApp, permission: Permission): boolean;

  readonly get: {
    /** Installed here or registered on the chain. */
    application(id: string): Promise<Found>;
    /** Those of the configuration, too. */
    applicationall(id: string): Promise<Found>;
    applicationsSearch(query: AppSearch | string): Promise<readonly ListedApp[]>;
    /** Installed apps that an address of another site belongs to. */
    applicationsSearchOld(address: string): readonly InstalledApp[];
    applicationExternalLink(scope: string): string | undefined;
    forsearch(): readonly AppEntry[];
    forminiapps(): readonly AppEntry[];
    appStatusById(id: string): ListedApp["status"];
  };
  readonly set: { applicationExternalLink(scope: string, id: string): void };
  /** What cards show of such a link, when the app is installed. */
  preview(
    link: string,
  ): Promise<{ readonly meta: object; readonly application: object; readonly url: string } | undefined>;
  isApplicationLink(link: string): { readonly id: string; readonly path: string; readonly url: string } | undefined;
  /** The path as people read it. */
  openInWndById(id: string, path?: string): Promise<void>;

  // For authors
  addAppToConfig(record: AppRecord): Promise<InstalledApp>;
  editAppInConfig(record: AppRecord): Promise<InstalledApp>;
  /** Looks at its files afresh each time. */
  validateResources(record: AppRecord): Promise<Manifest>;
  /** `manifest`: what its server has just said. */
  syncInstalledAppData(record: AppRecord, manifest?: Manifest): void;
  removeAppFromLocalhost(id: string): void;
  /** With a registration that is taken back, too; settles once that is accepted. */
  deleteApp(app: { readonly id: string; readonly hash?: string }): Promise<void>;
}

/** What the pieces of the host share. Tabs with the same account share it, too. */
export interface AppsHere {
  readonly installed: ReadonlyMap<string, InstalledApp>;
  data(id: string): AppData | undefined;
  /** Reads what is stored before it changes that: another tab may have stored something since. */
  setPermissions(id: string, permissions: AppData["permissions"]): void;
  tell<Key extends keyof HostEvents>(key: Key, event: HostEvents[Key]): void;
  on: AppsHost["on"];
}

/** What an action may ask of the host while it runs. */
export interface Asking {
  /** Windows that apps open stand in one queue with questions about permissions, one at a time. */
  inTurn<Answer>(open: () => Promise<Answer>): Promise<Answer>;
  /** Shows a message at the page's edge, once nothing covers the app. The one before it goes. */
  say(message: string): Promise<void>;
  checkPermission(permission: Permission): boolean;
  /** One after the other, because the app wants them beforehand. */
  requestPermissions(list: readonly Permission[]): Promise<void>;
  /**
   * Asks the person each time, whatever was granted before, and fails as a refused permission does. The window has the question in place of a
   * permission's name, and "Allow" and "Forbid" alone.
   */
  ask(question: Shown & { readonly label: LabelKey }): Promise<void>;
}

/** What a question says beyond a permission's name. Nothing but that is done with the answer. */
export interface Shown {
  /** What happens, in the person's language. */
  readonly label?: LabelKey;
  /** Text to be signed, a comment, the name of what is deleted: letter by letter as it is used, with line breaks and marks of direction. */
  readonly words?: string;
  readonly payment?: {
    readonly receivers: readonly { readonly address: string; readonly amount: Units }[];
    /** Whether the fee comes on top of the amounts or out of them. */
    readonly feemode: "exclude" | "include";
    readonly message: string;
  };
}

declare module "../frame/services" {
  interface MiniAppsHost extends AppsHost {}
}
