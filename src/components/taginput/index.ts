/**
 * The tags of what somebody writes, and a field that adds tags and whole topics. Other screens embed it; see
 * `options.ts`.
 */
import { latestOnly, type LatestOnly } from "../../base/latest";
import { clearTagString } from "../../base/tag-text";
import { nModule } from "../../frame/module";
import type { OpeningOf, Screen, Started, TemplateData } from "../../frame/screen";
import { rifticker } from "../../page/ticker";
import { html, icon, nothing, type Template } from "../../ui/html";
import { focused } from "../../ui/focus";
import { SearchBox, type Search, type SearchOptions } from "../../ui/search-box";
import { searchInWindow } from "../../ui/search-window";
import { first, matching } from "./offers";
import type { TagEntry, TagInputHandle, TagInputOptions } from "./options";
import "../../ui/kit/tag-fields.css";
import "./index.css";

interface Data {
  readonly content: Template;
}

/** A tag, or a topic that stands for all of its tags. */
interface Chip {
  readonly name: string;
  readonly tags: readonly string[];
  readonly isTopic: boolean;
}

/** A tag is finished when somebody types one of these. Wide brackets aren't among them, since tags may have them. */
const SEPARATORS = new Set(" ,.!?;:()\u3000，。！？；：、");

export default nModule("taginput", {
  create: (screen) => new TagInput(screen),
  index: ({ content }: TemplateData<Data, "taginput">) => html`<div class="tag-input">${content}</div>`,
});

class TagInput {
  readonly #screen: Screen<"taginput">;
  #options: TagInputOptions = {};
  #chips: readonly Chip[] = [];
  #reading: LatestOnly<readonly Chip[]> | undefined;
  #box: SearchBox | undefined;
  /** The search box in the window that phones open. */
  #boxInWindow: SearchBox | undefined;
  #started: Started<"taginput", Data> | undefined;
  readonly handle: TagInputHandle = {
    focus: () => {
      if (!this.#screen.app.mobileview) return this.#box?.focusQuietly();
      this.#started?.el.querySelector<HTMLElement>(".tag-input-add")?.focus();
    },
    finish: () => this.#finish(),
    refresh: () => void this.#refresh(),
  };

  constructor(screen: Screen<"taginput">) {
    this.#screen = screen;
  }

  async getdata({ essenseData, scope }: OpeningOf<"taginput">): Promise<Data> {
    this.#options = essenseData;
    this.#reading = latestOnly(scope);
    const { next } = essenseData;
    const options = { ...this.#search, start: () => this.#drawChips(), ...(next && { next }) };
    this.#box = new SearchBox(this.#screen.e, options, scope);
    this.#chips = await this.#read();
    return this.#data();
  }

  init(started: Started<"taginput", Data>): void {
    this.#started = started;
  }

  #data(): Data {
    if (!this.#screen.app.mobileview) {
      this.#box?.refresh();
      return { content: html`${this.#box?.el}` };
    }
    this.#boxInWindow?.refresh();
    const open = async () => {
      // The last tags stand above what is offered: people see that they were taken. More than a few would cover the
      // offers
      const start = () =>
        html`${this.#chips.slice(-3).map(({ name }) => html`<span class="tag"><bdi>${name}</bdi></span>`)}`;
      if (this.#started)
        this.#boxInWindow = await searchInWindow(
          this.#screen,
          { ...this.#search, start },
          {
            scope: this.#started.scope,
            // A word that still stands there when somebody goes back was meant
            left: (words) => this.#add(words),
          },
        );
    };
    const add = html`<button class="tag-input-add" type="button" @click=${() => void open().catch(() => {})}>
      ${this.#search.label}
    </button>`;
    return { content: html`<div class="input input-tags">${this.#drawChips()}${add}</div>` };
  }

  async #read(): Promise<readonly Chip[]> {
    const { addonlytags, language, tags } = this.#options;
    const all = tags?.() ?? [];
    const alone = { categories: [], tags: all };
    // Tags that can't be grouped into topics just now are shown by themselves
    const found = addonlytags
      ? alone
      : await this.#screen.sdk.categories.fromTags(all, language?.()).catch(() => alone);
    return [
      ...found.categories.map((topic) => ({ name: topic.name, tags: topic.tags, isTopic: true })),
      ...found.tags.map((tag) => ({ name: `#${tag}`, tags: [tag], isTopic: false })),
    ];
  }

  async #refresh(): Promise<void> {
    await this.#reading?.(
      () => this.#read(),
      (chips) => {
        this.#chips = chips;
        this.#started?.draw(this.#data());
      },
    );
  }

  get #search(): SearchOptions {
    return {
      label: this.#options.placeholder ?? this.#screen.e("addtagsCategories"),
      pause: 0,
      find: async (words, search) => {
        const entries = await matching(this.#screen, this.#options, words);
        const tag = clearTagString(words.replaceAll("#", " "));
        const isOffered = entries.some((entry) => entry.tag === tag);
        const own = this.#row(html`<bdi>${this.#screen.e("tagAdd", tag)}</bdi>`, "plus", search, () => this.#add(tag));
        return this.#list(entries, search, tag && !isOffered ? own : nothing);
      },
      recent: async (search) => {
        const entries = await first(this.#screen, this.#options);
        return entries.length > 0 ? this.#list(entries, search) : undefined;
      },
      search: (words, { done }) => {
        done();
        this.#add(words);
      },
      take: (words, letter) => {
        if (!SEPARATORS.has(letter)) return false;
        this.#add(words.replaceAll("#", ""));
        return true;
      },
    };
  }

  #add(words: string): void {
    const tag = clearTagString(words.replaceAll("#", " "));
    if (tag) void this.#change(() => this.#options.addTag?.(tag));
  }

  async #choose({ id, tag }: TagEntry): Promise<void> {
    const { addTag, addTags, language } = this.#options;
    if (id === undefined) return this.#change(() => addTag?.(clearTagString(tag)));
    const topic = await this.#screen.sdk.categories.getbyid(id, language?.());
    if (topic) await this.#change(() => addTags?.(topic.tags.map(clearTagString)));
  }

  #finish(): boolean {
    const tag = clearTagString((this.#box?.words ?? "").replaceAll("#", " "));
    if (!tag) return true;
    let isRefused = false;
    void this.#change(() => (isRefused = this.#options.addTag?.(tag) === false));
    if (this.#box && !isRefused) {
      this.#box.words = "";
      this.#box.close();
    }
    return !isRefused;
  }

  async #change(change: () => unknown): Promise<void> {
    const before = this.#chips.map(({ name }) => name);
    try {
      await change();
    } finally {
      await this.#refresh();
      const added = this.#chips.flatMap(({ name }) => (before.includes(name) ? [] : name));
      const news = added.length > 0 ? this.#screen.e("tagsAdded", added.join(", ")) : "";
      for (const box of [this.#box, this.#boxInWindow]) box?.say(news);
    }
  }

  async #remove({ isTopic, tags }: Chip, index: number): Promise<void> {
    const { removeTag, removeTags } = this.#options;
    const pressed = focused();
    this.#chips = this.#chips.filter((_, place) => place !== index);
    this.#started?.draw(this.#data());
    await this.#change(() => (isTopic ? removeTags?.(tags) : tags.map((tag) => removeTag?.(tag))));
    await rifticker.frame();
    // The pressed button is gone: the focus goes to another tag's button, or to the field if none is left
    const stops = this.#started?.el.querySelectorAll<HTMLElement>(".tag > button, .tag-input-add") ?? [];
    if (pressed?.isConnected) return;
    const next = [...stops].at(-1);
    if (next) next.focus();
    else this.handle.focus();
  }

  #drawChips(): Template {
    const { e } = this.#screen;
    return html`${this.#chips.map(
      (chip, index) =>
        html`<span class="tag"
          ><bdi>${chip.name}</bdi
          ><button
            class="icon-button"
            type="button"
            aria-label=${e("tagRemove", chip.name)}
            @click=${() => void this.#remove(chip, index)}
          >
            ${icon("x", "small")}
          </button></span
        >`,
    )}`;
  }

  #list(entries: readonly TagEntry[], search: Search, own: Template | typeof nothing = nothing): Template {
    const rows = entries.map((entry) =>
      this.#row(
        html`<bdi>${entry.name}</bdi>`,
        entry.id === undefined ? "hash" : "squares-four",
        search,
        () => void this.#choose(entry),
      ),
    );
    return html`<div class="list" role="listbox" aria-label=${this.#search.label}>${own}${rows}</div>`;
  }

  #row(content: Template, sign: Parameters<typeof icon>[0], { done }: Search, choose: () => void): Template {
    const press = () => {
      done();
      choose();
    };
    // Behind a plain button screen readers would take the letters of the next tag for commands
    return html`<button class="list-row tag-offer" type="button" role="option" tabindex="-1" @click=${press}>
      ${icon(sign)}${content}
    </button>`;
  }
}
