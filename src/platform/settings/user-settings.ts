/**
 * What people may choose about the application, kept on the device and shared by all accounts there. Theme and size have their own. What
 * each choice is called, and the choosing itself, come with `setting-choice.ts`.
 */
import type { OnDemand } from "../../base/on-demand";
import type { Application } from "../../frame/application";
import type { SettingChoice } from "./setting-choice";

declare module "../../frame/services" {
  interface PlatformSdk {
    readonly usersettings: SettingsOfUser & OnDemand<SettingChoice>;
  }
}

type App = Pick<Application, "deviceStorage" | "module" | "platform" | "sdk" | "shell">;

/** What counts until somebody chooses, in the order in which it is stored. */
const DEFAULTS = {
  preview: false,
  sound: true,
  win: true,
  transactions: true,
  upvotes: true,
  downvotes: false,
  comments: true,
  answers: true,
  followers: true,
  commentScore: true,
  embedvideo: true,
  videoautoplay2: false,
  videop2p: true,
  videoTranscoding: true,
  autostart: undefined,
  vidgetchat: true,
  vidgettags: true,
  vidgetlastcomments: true,
  vidgetstaking: true,
  interfacemobilelayoutmenu: false,
  chatenabled: true,
  commentsOrder: "",
  enablePeertube: false,
  hierarchicalShares: false,
  historicalShares: false,
  openlinksinelectron: false,
  sendUserStatistics: true,
  canuseip: false,
  useanimations: true,
} as const satisfies Readonly<Record<string, Choice>>;

export type Choice = boolean | string | undefined;
export type SettingKey = keyof typeof DEFAULTS;
export const SETTINGS = Object.keys(DEFAULTS) as readonly SettingKey[];
/** What tabs take over from each other. Only the desktop's shell knows whether `autostart` is on. */
const SHARED = SETTINGS.filter((key) => key !== "autostart");

export const STORED = "usersettings";

export class SettingsOfUser {
  readonly #app: App;
  meta = defaults();

  constructor(app: App) {
    this.#app = app;
    // Visitors have none of the account's services, which call `init`
    this.takeStored(SETTINGS);
  }

  /** Reads what is stored, and from then on what other tabs store. */
  async init(): Promise<void> {
    this.meta = defaults();
    this.takeStored(SETTINGS);
    const { sdk, shell } = this.#app;
    for (const change of ["create", "change"] as const)
      sdk.syncStorage.on(change, STORED, () => this.takeStored().forEach((key) => this.apply(key)));
    if (shell.channels) await sdk.usersettings.askForAutoStart();
  }

  load(): Readonly<Record<string, unknown>> {
    try {
      const stored: unknown = JSON.parse(this.#app.deviceStorage.getItem(STORED) ?? "{}");
      return typeof stored === "object" && stored !== null ? (stored as Readonly<Record<string, unknown>>) : {};
    } catch {
      return {};
    }
  }

  /** Takes over what is stored. Answers which settings have changed by that. */
  takeStored(keys: readonly SettingKey[] = SHARED): readonly SettingKey[] {
    const stored = this.load();
    return keys.filter((key) => {
      if (!Object.hasOwn(stored, key)) return false;
      const setting = this.meta[key];
      const record = stored[key];
      const old = setting.value;
      // Very old records hold the bare value
      const isRecord = typeof record === "object" && record !== null;
      setting.value = (isRecord ? (record as { readonly value?: unknown }).value : record) as Choice;
      return setting.value !== old;
    });
  }

  /** Restarts what follows a setting, whichever tab it was chosen in. */
  apply(key: SettingKey): void {
    const { platform, shell } = this.#app;
    const restart = (...ids: readonly ("menu" | "bnavigation" | "miniapps")[]) => {
      for (const id of ids) void this.#app.module(id)?.restart();
    };
    if (key === "interfacemobilelayoutmenu") restart("bnavigation", "menu");
    if (key !== "chatenabled") return;
    if (this.meta.chatenabled.value === true) void platform.matrixchat.init().catch(reportError);
    else {
      shell.channels?.send("electron-notification-close", "all");
      platform.matrixchat.turnOff();
    }
    restart("bnavigation", "menu", "miniapps");
  }
}

function defaults(): Readonly<Record<SettingKey, { value: Choice }>> {
  return Object.fromEntries(SETTINGS.map((key) => [key, { value: DEFAULTS[key] }])) as ReturnType<typeof defaults>;
}
