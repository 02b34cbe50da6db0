/**
 * The part of `sdk.categories` that is loaded with its first call: what there is to choose, choosing it, topics of
 * one's own, and which topics a list of tags makes up.
 */
import { stringEqTrig } from "../../base/search";
import type { Application } from "../../frame/application";
import { available } from "../../localization/choice";
import { fieldsOf } from "../../page/device-record";
import { tell } from "../../page/listeners";
import { exclusively } from "../../page/taking-turns";
import type { IconName } from "../../ui/icon-names";
import {
  choicesOf,
  completedBy,
  KINDS,
  settingsOf,
  type Categories,
  type Choices,
  type Marks,
  type OwnCategory,
} from "./categories";

type App = Pick<Application, "Logger" | "zeltdisable">;

export interface FeedCategory {
  readonly id: string;
  readonly name: string;
  readonly tags: readonly string[];
  /** Only built-in ones have one. */
  readonly icon?: IconName;
  /** To be pointed out as new. */
  readonly new?: boolean;
  /** The person's own. */
  readonly added?: true;
}

export interface ChosenCategory extends FeedCategory {
  readonly selected: boolean;
  readonly excluded: boolean;
}

/** `false` is success. */
export type ChoiceRefusal = false | "emptyid" | "cantonfound";
export type OwnCategoryRefusal = false | "id" | "name" | "tags" | "doublename";

const MARKET = "c63";
const ALIKE = 0.7;

export class CategoryChoice {
  readonly #app: App;
  readonly #chosen: Categories;

  constructor(app: App, chosen: Categories) {
    this.#app = app;
    this.#chosen = chosen;
  }

  /** Built-in ones first, then the person's own. */
  async get(language?: string): Promise<readonly FeedCategory[]> {
    const builtIn = await this.#chosen.getbuiltin(language);
    const own = Object.values(this.#chosen.choices(language).added);
    return [
      ...builtIn.map((category) =>
        category.id === MARKET ? { ...category, new: !this.#app.zeltdisable } : { ...category },
      ),
      ...own.map((category) => ({ ...category, added: true as const })),
    ];
  }

  async getwithselected(): Promise<readonly ChosenCategory[]> {
    const categories = await this.get();
    const { selected, excluded } = this.#chosen.choices();
    return categories.map((category) => ({
      ...category,
      selected: Object.hasOwn(selected, category.id),
      excluded: Object.hasOwn(excluded, category.id),
    }));
  }

  async getbyid(id: string, language?: string): Promise<FeedCategory | undefined> {
    return (await this.get(language)).find((category) => category.id === id);
  }

  /** Topics by their ids, in the order of the whole list. */
  async getbyids(ids: readonly string[] = [], language?: string): Promise<readonly FeedCategory[]> {
    return (await this.get(language)).filter(({ id }) => ids.includes(id));
  }

  /** Finds topics by a part of the name, in lower case, or by a name that is nearly the same. */
  async search(text: string, language?: string): Promise<readonly FeedCategory[]> {
    const fits = ({ name }: FeedCategory) => name.toLowerCase().includes(text) || stringEqTrig(name, text) > ALIKE;
    return (await this.get(language)).filter(fits);
  }

  /** The topics that a list of tags makes up, and the tags that are left. */
  async fromTags(
    tags: readonly string[],
    language?: string,
  ): Promise<{ readonly categories: readonly FeedCategory[]; readonly tags: readonly string[] }> {
    const categories = completedBy(tags, await this.get(language));
    const used = new Set(categories.flatMap((category) => category.tags));
    return { categories, tags: tags.filter((tag) => !used.has(tag.toLowerCase())) };
  }

  /** Single tags that the person has chosen. */
  async getaddedtags(language?: string): Promise<readonly string[]> {
    return this.#chosen.gettags(language, "onlytags");
  }

  /** All chosen tags; those of chosen topics are fixed. */
  async gettagsmap(
    language = this.#chosen.language(),
  ): Promise<ReadonlyMap<string, { readonly selected: true; readonly fixed: boolean }>> {
    await this.#chosen.getbuiltin(language);
    const fixed = new Set(this.#chosen.gettags(language, true));
    return new Map(this.#chosen.gettags(language).map((tag) => [tag, { selected: true, fixed: fixed.has(tag) }]));
  }

  /** Tags of the built-in topics in all languages. */
  async getalltagsmap(): Promise<ReadonlyMap<string, true>> {
    const all = await Promise.all(Object.keys(available).map((key) => this.#chosen.getbuiltin(key)));
    return new Map(all.flat().flatMap(({ tags }) => tags.map((tag) => [tag, true] as const)));
  }

  /** Chooses a topic, or takes that back. */
  async select(id: string, language = this.#chosen.language()): Promise<ChoiceRefusal> {
    const refusal = await this.#refusal(id, language);
    if (refusal) return refusal;
    return this.#inTurn(() => {
      const { selected } = this.#chosen.choices(language);
      const isOn = !Object.hasOwn(selected, id);
      void this.#report(id, isOn);
      this.#change({ selected: marked(selected, id, isOn) }, language);
      this.#tell("selected", id, isOn, language);
      return false;
    });
  }

  /** Keeps a topic out of feeds, or takes that back. It can't be chosen at the same time. */
  async exclude(id: string, language = this.#chosen.language()): Promise<ChoiceRefusal> {
    const refusal = await this.#refusal(id, language);
    if (refusal) return refusal;
    return this.#inTurn(() => {
      const { selected, excluded } = this.#chosen.choices(language);
      const isOn = !Object.hasOwn(excluded, id);
      const wasSelected = isOn && Object.hasOwn(selected, id);
      const changes = {
        excluded: marked(excluded, id, isOn),
        ...(wasSelected && { selected: marked(selected, id, false) }),
      };
      this.#change(changes, language);
      if (wasSelected) this.#tell("selected", id, false, language);
      this.#tell("excluded", id, isOn, language);
      return false;
    });
  }

  /** Chooses a single tag, or takes that back. */
  async tag(tag: string, language?: string): Promise<false | "emptyid"> {
    if (!tag) return "emptyid";
    return this.#inTurn(() => {
      const { tags } = this.#chosen.choices(language);
      const isOn = !Object.hasOwn(tags, tag);
      this.#app.Logger.info({ actionId: "SELECT_FEED_TAG", actionValue: tag, actionSubType: nameOf(isOn) });
      this.#change({ tags: marked(tags, tag, isOn) }, language);
      this.#tell("tags", tag, isOn, language);
      return false;
    });
  }

  /** Chooses and excludes nothing any more; with `onlytags` chosen topics stay. (`clear` is what all services do at a sign-out.) */
  async clearfilters(language?: string, onlytags = false): Promise<void> {
    await this.#inTurn(() => this.#change({ ...(!onlytags && { selected: {} }), excluded: {}, tags: {} }, language));
    this.#tell("selected", null, false, language);
    this.#tell("excluded", null, false, language);
  }

  /** Keeps a topic of the person's own, a new one or a changed one. */
  async add({ id, name, tags }: Partial<OwnCategory>, language?: string): Promise<OwnCategoryRefusal> {
    if (!id) return "id";
    if (!name?.trim()) return "name";
    if (!tags || tags.length === 0) return "tags";
    return this.#inTurn(() => {
      const { added } = this.#chosen.choices(language);
      if (Object.values(added).some((other) => other.name === name && other.id !== id)) return "doublename";
      const category = { name, id, tags: tags.map((tag) => tag.replace("#", "").toLowerCase()) };
      this.#change({ added: { ...added, [id]: category } }, language);
      tell(this.#chosen.clbks.added, id, this.#chosen.language(language));
      return false;
    });
  }

  async remove(id: string, language?: string): Promise<void> {
    await this.#inTurn(() => {
      const { added, selected } = this.#chosen.choices(language);
      const { [id]: _, ...others } = added;
      this.#change({ added: others, selected: marked(selected, id, false) }, language);
      if (Object.hasOwn(selected, id)) this.#tell("selected", id, false, language);
      tell(this.#chosen.clbks.removed, id, this.#chosen.language(language));
    });
  }

  /** Tells screens here what was chosen in another tab, as if it had been chosen here. */
  async changedelsewhere(before: string | null, after: string | null): Promise<void> {
    await this.#chosen.load();
    const [old, present] = [before, after].map((text) => settingsOf(fieldsOf(text) ?? {}) ?? {});
    const { clbks } = this.#chosen;
    for (const language of Object.keys(available)) {
      const [had, has] = [choicesOf(old ?? {}, language), choicesOf(present ?? {}, language)];
      for (const id of changedIn(had.added, has.added))
        tell(Object.hasOwn(has.added, id) ? clbks.added : clbks.removed, id, language);
      for (const kind of ["selected", "excluded", "tags"] as const)
        for (const id of changedIn(had[kind], has[kind])) this.#tell(kind, id, Object.hasOwn(has[kind], id), language);
    }
  }

  /** Reads, changes and writes while no other tab does: otherwise one of the two choices would be lost. */
  #inTurn<Result>(change: () => Result): Promise<Result> {
    return exclusively(this.#chosen.record.key, change);
  }

  /** Stores what has changed in one language. The others stay as they are stored by now. */
  #change(changes: Partial<Choices>, language?: string): void {
    const { record, settings } = this.#chosen;
    const key = this.#chosen.language(language);
    const changed = KINDS.map((kind) => [
      kind,
      { ...(settings[kind] as object | undefined), ...(changes[kind] && { [key]: changes[kind] }) },
    ]);
    record.write({ settings: Object.fromEntries(changed) });
  }

  async #refusal(id: string, language?: string): Promise<ChoiceRefusal> {
    if (!id) return "emptyid";
    return (await this.getbyid(id, language)) ? false : "cantonfound";
  }

  #tell(kind: "selected" | "excluded" | "tags", id: string | null, isOn: boolean, language?: string): void {
    tell(this.#chosen.clbks[kind], id, isOn, this.#chosen.language(language));
  }

  /** Logs a choice under the topic's English name. Names that people give to topics of their own aren't logged. */
  async #report(id: string, isOn: boolean): Promise<void> {
    const english = await this.#chosen.getbuiltin("en").catch(() => []);
    const actionValue = english.find((category) => category.id === id)?.name ?? "";
    this.#app.Logger.info({ actionId: "SELECT_FEED_CATEGORY", actionValue, actionSubType: nameOf(isOn) });
  }
}

const nameOf = (isOn: boolean) => (isOn ? "SELECT" : "DESELECT");

function marked(marks: Marks, id: string, isOn: boolean): Marks {
  const { [id]: _, ...others } = marks;
  return isOn ? { ...others, [id]: true } : others;
}

function changedIn<Kind extends keyof Choices>(before: Choices[Kind], after: Choices[Kind]): readonly string[] {
  const textOf = (values: object, id: string) => JSON.stringify(Object.getOwnPropertyDescriptor(values, id)?.value);
  return [...new Set([...Object.keys(before), ...Object.keys(after)])].filter(
    (id) => textOf(before, id) !== textOf(after, id),
  );
}
