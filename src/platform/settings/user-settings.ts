/** What people may choose about the application, kept on the device and shared by all accounts there. Theme and size have their own. */
import type { Application } from "../../frame/application";
import type { LabelKey } from "../../localization/texts";

declare module "../../frame/services" {
  interface PlatformSdk {
    readonly usersettings: SettingsOfUser;
  }
}

type App = Pick<Application, "deviceStorage" | "localization" | "module" | "sdk" | "shell">;

/** A text of the catalogue, or words that are the same in every language. */
type Label = LabelKey | { readonly words: string };

interface Row {
  readonly id?: string;
  readonly label: Label;
  readonly value: boolean | string | undefined;
  /** A choice of several instead of a switch. */
  readonly choices?: Readonly<Record<string, LabelKey>>;
  readonly placeholder?: LabelKey;
}

/** In the order in which they are stored. */
const TABLE = {
  preview: { label: "disablePreview", value: false },
  sound: { label: "sound", value: true },
  win: { label: "e13268", value: true },
  transactions: { label: "e13269", value: true },
  upvotes: { label: "e13270", value: true },
  downvotes: { label: "e13270d", value: false },
  comments: { label: "e13271", value: true },
  answers: { label: "e13272", value: true },
  followers: { label: "e13273", value: true },
  commentScore: { label: "e13275", value: true },
  embedvideo: { label: "e13276", value: true },
  videoautoplay2: { label: "e13277", value: false },
  videop2p: { label: "videop2psettings", value: true },
  videoTranscoding: { id: "transcoding", label: "settingsTranscoding", value: true },
  autostart: { label: "e13278", value: undefined },
  vidgetchat: { label: "e13279", value: true },
  vidgettags: { label: "e13280", value: true },
  vidgetlastcomments: { label: "e13281", value: true },
  vidgetstaking: { label: { words: "Staking Zeltcoin vidget" }, value: true },
  interfacemobilelayoutmenu: { label: "interfacemobilelayoutmenu", value: false },
  chatenabled: { label: "chatenabled", value: true },
  commentsOrder: {
    label: "commentsOrder",
    value: "",
    placeholder: "commentsOrderPlaceholder",
    choices: { interesting: "comments_interesting", timeup: "comments_timeup", time: "comments_time" },
  },
  enablePeertube: { label: { words: "Use PeerTube for uploading videos" }, value: false },
  hierarchicalShares: { label: { words: "Hierarchical Post Feed" }, value: false },
  historicalShares: { label: { words: "Historical Post Feed" }, value: false },
  openlinksinelectron: { label: "openlinkssettings", value: false },
  sendUserStatistics: { label: "sendUserStatistics", value: true },
  canuseip: { label: "canuseipsetting", value: false },
  useanimations: { label: "useanimations", value: true },
} as const satisfies Readonly<Record<string, Row>>;

export type SettingKey = keyof typeof TABLE;
const KEYS = Object.keys(TABLE) as readonly SettingKey[];
/** What tabs take over from each other. Only the desktop's shell knows whether `autostart` is on. */
const SHARED = KEYS.filter((key) => key !== "autostart");

export interface Setting {
  readonly name: string;
  readonly id: string;
  readonly type: "BOOLEAN" | "VALUES";
  value: boolean | string | undefined;
  readonly placeholder?: string;
  readonly defaultValue?: string;
  readonly possibleValues?: readonly string[];
  readonly possibleValuesLabels?: readonly string[];
}

const STORED = "usersettings";
/** Milliseconds to wait for the desktop's shell, which may never answer. */
const SHELL_PATIENCE = 3000;

export interface UserSettingsHost {
  /** Whether the desktop starts the application with the computer. */
  readonly autoStart: { isEnabled(): Promise<boolean>; set(on: boolean): void } | undefined;
  /** Proxies have to hear which notices are wanted, as they send only those. */
  notificationsChanged(): void;
  chatEnabled(on: boolean): void;
}

export class SettingsOfUser {
  readonly #app: App;
  readonly #host: UserSettingsHost;
  meta: Readonly<Record<SettingKey, Setting>>;

  constructor(app: App, host: UserSettingsHost) {
    this.#app = app;
    this.#host = host;
    this.meta = this.#defaults();
  }

  /**
   * Reads what is stored, and from then on what other tabs store. The settings' names are in the present language then.
   */
  async init(): Promise<void> {
    const meta = this.#defaults();
    this.meta = meta;
    this.#takeStored(KEYS);
    for (const change of ["create", "change"] as const)
      this.#app.sdk.syncStorage.on(change, STORED, () => this.#takeStored(SHARED).forEach((key) => this.#apply(key)));
    const { autoStart } = this.#host;
    if (!autoStart) return;
    if (meta.autostart.value === undefined) {
      meta.autostart.value = true;
      autoStart.set(true);
      this.save();
    }
    const unanswered = new Promise<boolean>((resolve) =>
      setTimeout(() => resolve(meta.autostart.value === true), SHELL_PATIENCE),
    );
    meta.autostart.value = await Promise.race([autoStart.isEnabled(), unanswered]).catch(() => unanswered);
  }

  load(): Readonly<Record<string, unknown>> {
    try {
      const stored: unknown = JSON.parse(this.#app.deviceStorage.getItem(STORED) ?? "{}");
      return typeof stored === "object" && stored !== null ? (stored as Readonly<Record<string, unknown>>) : {};
    } catch {
      return {};
    }
  }

  save(): void {
    const record = Object.fromEntries(
      KEYS.map((key) => {
        const { name, id, type, value, possibleValues, possibleValuesLabels } = this.meta[key];
        return [key, type === "VALUES" ? { possibleValues, possibleValuesLabels, value } : { name, id, type, value }];
      }),
    );
    this.#app.deviceStorage.setItem(STORED, JSON.stringify(record));
    this.#host.notificationsChanged();
  }

  /** The person has chosen. */
  set(key: SettingKey, value: unknown): void {
    // Another tab may have stored a choice that this one hasn't heard of yet
    const others = this.#takeStored(SHARED);
    const setting = this.meta[key];
    setting.value = setting.type === "VALUES" ? String(value) : Boolean(Number(value));
    this.save();
    if (key === "autostart") this.#host.autoStart?.set(setting.value === true);
    for (const changed of new Set([...others, key])) this.#apply(changed);
  }

  /** Takes over what is stored. Answers which settings have changed by that. */
  #takeStored(keys: readonly SettingKey[]): readonly SettingKey[] {
    const stored = this.load();
    return keys.filter((key) => {
      if (!Object.hasOwn(stored, key)) return false;
      const setting = this.meta[key];
      const record = stored[key];
      const old = setting.value;
      // Very old records hold the bare value
      const isRecord = typeof record === "object" && record !== null;
      setting.value = (isRecord ? (record as Partial<Setting>).value : record) as Setting["value"];
      return setting.value !== old;
    });
  }

  /** Restarts the screens that show a setting, whichever tab it was chosen in. */
  #apply(key: SettingKey): void {
    const restart = (...ids: readonly ("menu" | "bnavigation" | "miniapps")[]) => {
      for (const id of ids) void this.#app.module(id)?.restart();
    };
    if (key === "interfacemobilelayoutmenu") restart("bnavigation", "menu");
    if (key === "chatenabled") {
      this.#host.chatEnabled(this.meta.chatenabled.value === true);
      restart("bnavigation", "menu", "miniapps");
    }
  }

  #defaults(): Record<SettingKey, Setting> {
    const { e } = this.#app.localization;
    const text = (label: Label) => (typeof label === "string" ? e(label) : label.words);
    const settings = KEYS.map((key): [SettingKey, Setting] => {
      const { id = key, label, value, choices, placeholder }: Row = TABLE[key];
      const common = { name: text(label), id, value };
      if (!choices) return [key, { ...common, type: "BOOLEAN" }];
      const labels = Object.values(choices).map(text);
      const values = {
        possibleValues: Object.keys(choices),
        possibleValuesLabels: labels,
        defaultValue: labels[0] ?? "",
      };
      return [key, { ...common, type: "VALUES", ...values, ...(placeholder && { placeholder: text(placeholder) }) }];
    });
    return Object.fromEntries(settings) as Record<SettingKey, Setting>;
  }
}
