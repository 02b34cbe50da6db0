/** What the settings are called, and what happens when somebody chooses. In browsers this comes with the screen for it. */
import type { Application } from "../../frame/application";
import type { Translate, LabelKey } from "../../localization/texts";
import { askForAutoStart, startWithComputer } from "./auto-start";
import { SETTINGS, STORED, type Choice, type SettingKey, type SettingsOfUser } from "./user-settings";

type App = Pick<Application, "deviceStorage" | "localization" | "sdk" | "shell">;

/** A text of the catalogue, or words that are the same in every language. */
type Label = LabelKey | { readonly words: string };

interface Row {
  readonly id?: string;
  readonly label: Label;
  /** A choice of several instead of a switch. */
  readonly choices?: Readonly<Record<string, LabelKey>>;
  readonly placeholder?: LabelKey;
}

const TABLE: Readonly<Record<SettingKey, Row>> = {
  preview: { label: "disablePreview" },
  sound: { label: "sound" },
  win: { label: "e13268" },
  transactions: { label: "e13269" },
  upvotes: { label: "e13270" },
  downvotes: { label: "e13270d" },
  comments: { label: "e13271" },
  answers: { label: "e13272" },
  followers: { label: "e13273" },
  commentScore: { label: "e13275" },
  embedvideo: { label: "e13276" },
  videoautoplay2: { label: "e13277" },
  videop2p: { label: "videop2psettings" },
  videoTranscoding: { id: "transcoding", label: "settingsTranscoding" },
  autostart: { label: "e13278" },
  vidgetchat: { label: "e13279" },
  vidgettags: { label: "e13280" },
  vidgetlastcomments: { label: "e13281" },
  vidgetstaking: { label: { words: "Staking Zeltcoin vidget" } },
  interfacemobilelayoutmenu: { label: "interfacemobilelayoutmenu" },
  chatenabled: { label: "chatenabled" },
  commentsOrder: {
    label: "commentsOrder",
    placeholder: "commentsOrderPlaceholder",
    choices: { interesting: "comments_interesting", timeup: "comments_timeup", time: "comments_time" },
  },
  enablePeertube: { label: { words: "Use PeerTube for uploading videos" } },
  hierarchicalShares: { label: { words: "Hierarchical Post Feed" } },
  historicalShares: { label: { words: "Historical Post Feed" } },
  openlinksinelectron: { label: "openlinkssettings" },
  sendUserStatistics: { label: "sendUserStatistics" },
  canuseip: { label: "canuseipsetting" },
  useanimations: { label: "useanimations" },
};

export interface SettingMeta {
  readonly name: string;
  readonly id: string;
  readonly type: "BOOLEAN" | "VALUES";
  readonly value: Choice;
  readonly placeholder?: string;
  readonly defaultValue?: string;
  readonly possibleValues?: readonly string[];
  readonly possibleValuesLabels?: readonly string[];
}

/** A setting as its screen shows it, in the present language. */
export function settingMeta({ meta }: Pick<SettingsOfUser, "meta">, key: SettingKey, e: Translate): SettingMeta {
  const text = (label: Label) => (typeof label === "string" ? e(label) : label.words);
  const { id = key, label, choices, placeholder } = TABLE[key];
  const common = { name: text(label), id, value: meta[key].value };
  if (!choices) return { ...common, type: "BOOLEAN" };
  const labels = Object.values(choices).map(text);
  const values = {
    possibleValues: Object.keys(choices),
    possibleValuesLabels: labels,
    defaultValue: labels[0] ?? "",
  };
  return { ...common, type: "VALUES", ...values, ...(placeholder && { placeholder: text(placeholder) }) };
}

export class SettingChoice {
  readonly #app: App;
  readonly #settings: SettingsOfUser;

  constructor(app: App, settings: SettingsOfUser) {
    this.#app = app;
    this.#settings = settings;
  }

  async save(): Promise<void> {
    const { deviceStorage, localization, sdk, shell } = this.#app;
    const record = Object.fromEntries(
      SETTINGS.map((key) => {
        const { name, id, type, value, possibleValues, possibleValuesLabels } = settingMeta(
          this.#settings,
          key,
          localization.e,
        );
        return [key, type === "VALUES" ? { possibleValues, possibleValuesLabels, value } : { name, id, type, value }];
      }),
    );
    deviceStorage.setItem(STORED, JSON.stringify(record));
    // Proxies have to hear which notices are wanted, as they send only those
    if (shell.plugins.push) void sdk.push.settings().catch(reportError);
  }

  /** Settles when it is known whether the desktop application starts with the computer. */
  async askForAutoStart(): Promise<void> {
    const { channels } = this.#app.shell;
    if (channels) await askForAutoStart(channels, this.#settings.meta.autostart, () => void this.save());
  }

  /** The person has chosen. */
  async set(key: SettingKey, value: unknown): Promise<void> {
    const { channels } = this.#app.shell;
    // Another tab may have stored a choice that this one hasn't heard of yet
    const others = this.#settings.takeStored();
    const setting = this.#settings.meta[key];
    setting.value = TABLE[key].choices ? String(value) : Boolean(Number(value));
    void this.save();
    if (key === "autostart" && channels) startWithComputer(channels, setting.value === true);
    for (const changed of new Set([...others, key])) this.#settings.apply(changed);
  }
}
