/**
 * What a person wants to read about, and what not, chosen anew in each language. Feeds and cards ask for the tags at once, so this small
 * part belongs to the start. Topics have their names and are chosen in `category-choice.ts`, which comes with the first call.
 */
import type { OnDemand } from "../../base/on-demand";
import type { Application } from "../../frame/application";
import { available } from "../../localization/choice";
import { DeviceRecord } from "../../page/device-record";
import type { BuiltInCategory } from "./built-in-categories";
import type { CategoryChoice } from "./category-choice";

declare module "../../frame/services" {
  interface PlatformSdk {
    readonly categories: Categories & OnDemand<CategoryChoice>;
  }
}

type App = Pick<Application, "deviceStorage" | "localization" | "meta" | "sdk">;

/** A topic that the person has put together. */
export interface OwnCategory {
  readonly name: string;
  readonly id: string;
  readonly tags: readonly string[];
}

/** By id or tag, in the order in which they were chosen. */
export type Marks = Readonly<Record<string, true>>;

/** Everything that was chosen in one language. */
export interface Choices {
  /** Single tags. */
  readonly tags: Marks;
  readonly selected: Marks;
  readonly added: Readonly<Record<string, OwnCategory>>;
  readonly excluded: Marks;
}

/** Without an id anything may have changed. */
export type ChoiceListener = (id?: string | null, isOn?: boolean, language?: string) => void;
export type OwnCategoryListener = (id: string, language: string) => void;

type Settings = Readonly<Record<string, unknown>>;

export const KINDS = ["tags", "selected", "added", "excluded"] as const;

export class Categories {
  readonly #app: App;
  /** Where all choices are stored, the same for all accounts of this device. */
  readonly record: DeviceRecord;
  readonly #builtIn = new Map<string, readonly BuiltInCategory[]>();
  #isFollowing = false;
  readonly clbks = {
    selected: new Map<string, ChoiceListener>(),
    excluded: new Map<string, ChoiceListener>(),
    tags: new Map<string, ChoiceListener>(),
    added: new Map<string, OwnCategoryListener>(),
    removed: new Map<string, OwnCategoryListener>(),
  };

  constructor(app: App) {
    this.#app = app;
    this.record = new DeviceRecord("categoriessettings", app.deviceStorage);
  }

  /** Settles when `gettags` can answer in full. Only the tags of chosen topics have to be loaded for that. */
  async load(): Promise<void> {
    this.#follow();
    const { selected, excluded } = this.choices();
    // Without them the feed shows everything, which is better than nothing. Its next page tries again
    if (Object.keys({ ...selected, ...excluded }).length > 0) await this.getbuiltin().catch(() => {});
  }

  /** Tags of chosen topics, then single ones. `mode` asks for the former (true) or the latter ("onlytags") alone. */
  gettags(language?: string, mode: boolean | "onlytags" = false): readonly string[] {
    const { selected, tags } = this.choices(language);
    return [
      ...(mode === "onlytags" ? [] : this.#tagsOf(selected, language)),
      ...(mode === true ? [] : Object.keys(tags)),
    ];
  }

  /** Topics that have one of the `wanted` tags don't count: somebody is looking for them just now. */
  gettagsexcluded(language?: string, wanted: readonly string[] = []): readonly string[] {
    const { excluded } = this.choices(language);
    const isWanted = new Set(wanted.map((tag) => tag.toLowerCase()));
    return this.#known(language).flatMap(({ id, tags }) =>
      Object.hasOwn(excluded, id) && !tags.some((tag) => isWanted.has(tag)) ? tags : [],
    );
  }

  /**
   * Counts the topics that have all their tags in the list, as a post may only have a few topics. Built-in ones count
   * only once they have been loaded.
   */
  countcompleted(tags: readonly string[], language?: string): number {
    return completedBy(tags, this.#known(language)).length;
  }

  /** The topics that everybody can choose. */
  async getbuiltin(language?: string): Promise<readonly BuiltInCategory[]> {
    const key = this.language(language);
    const known = this.#builtIn.get(key) ?? (await (await import("./built-in-categories")).builtInCategories(key));
    this.#builtIn.set(key, known);
    return known;
  }

  /**
   * The language whose topics count: the interface's if none is given, English for one that the interface doesn't have.
   */
  language(language: string = this.#app.localization.key): string {
    return Object.hasOwn(available, language) ? language : "en";
  }

  choices(language?: string): Choices {
    return choicesOf(this.settings, this.language(language));
  }

  /** All tags of some topics. */
  tagsOf(ids: readonly string[], language?: string): readonly string[] {
    return this.#tagsOf(Object.fromEntries(ids.map((id) => [id, true])), language);
  }

  #known(language?: string): readonly (BuiltInCategory | OwnCategory)[] {
    return [...(this.#builtIn.get(this.language(language)) ?? []), ...Object.values(this.choices(language).added)];
  }

  #tagsOf(ids: Marks, language?: string): readonly string[] {
    return this.#known(language).flatMap(({ id, tags }) => (Object.hasOwn(ids, id) ? tags : []));
  }

  /** Everything that was chosen, by kind and then by language. */
  get settings(): Settings {
    return settingsOf(this.record.read()) ?? this.#first;
  }

  /** Who has never chosen anything begins with what the site prefers. */
  get #first(): Settings {
    const { preferredtags = [] } = this.#app.meta;
    const selected = Object.fromEntries(preferredtags.map((id) => [id, true]));
    return preferredtags.length > 0
      ? { selected: Object.fromEntries(Object.keys(available).map((key) => [key, selected])) }
      : {};
  }

  /** Takes over what is chosen in other tabs. */
  #follow(): void {
    if (this.#isFollowing) return;
    this.#isFollowing = true;
    const { syncStorage, categories } = this.#app.sdk;
    for (const change of ["create", "change", "delete"] as const)
      syncStorage.on(change, this.record.key, ({ oldValue, newValue }) => {
        void categories.changedelsewhere(oldValue, newValue).catch((error: unknown) => reportError(error));
      });
  }
}

export function settingsOf({ settings }: Readonly<Record<string, unknown>>): Settings | undefined {
  return typeof settings === "object" && settings !== null ? (settings as Settings) : undefined;
}

export function choicesOf(settings: Settings, language: string): Choices {
  const [tags, selected, added, excluded] = KINDS.map(
    (kind) => (settings[kind] as Readonly<Record<string, object>> | null | undefined)?.[language] ?? {},
  );
  const own = Object.entries(added as Partial<Choices["added"]>).filter(([, category]) =>
    Array.isArray(category?.tags),
  );
  return { tags, selected, added: Object.fromEntries(own), excluded } as Choices;
}

/** The topics that have all their tags in the list. */
export function completedBy<Category extends OwnCategory>(
  tags: readonly string[],
  categories: readonly Category[],
): readonly Category[] {
  const given = new Set(tags.map((tag) => tag.toLowerCase()));
  return categories.filter((category) => category.tags.every((tag) => given.has(tag)));
}
