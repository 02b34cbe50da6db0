/** Names one of the reader's own topics and gives it its tags. */
import { clearTagString } from "../../base/tag-text";
import { nModule, notShown } from "../../frame/module";
import type { OpeningOf, Screen, Started, TemplateData } from "../../frame/screen";
import type { Opened } from "../../frame/load-record";
import { rifticker } from "../../page/ticker";
import type { OwnCategory } from "../../platform/feeds/categories";
import { html, icon, nothing, type Content, type Template } from "../../ui/html";
import type { WindowDescriptor } from "../../ui/widgets";
import { working } from "../../ui/working";
import { topicName } from "./name";
import type { TopicEditorOptions } from "./options";
import "../../ui/kit/fields.css";

type Lack = "name" | "doublename" | "tags";
const WORDS = { name: "emptycategoryname", doublename: "doublename", tags: "emptytags" } as const;

interface Data {
  readonly name: string;
  readonly editing: boolean;
  readonly lack: Lack | undefined;
  readonly on: {
    rename(event: Event): void;
    save(event: Event): void;
    remove(): void;
  };
}

export default nModule("addcategory", { create: (screen) => new TopicEditor(screen), index });

class TopicEditor {
  readonly #screen: Screen<"addcategory">;
  #options: Partial<TopicEditorOptions> = {};
  #category: OwnCategory = { name: "", id: "", tags: [] };
  #lack: Lack | undefined;
  #tags: Opened<"taginput"> | undefined;
  #started: Started<"addcategory", Data> | undefined;

  constructor(screen: Screen<"addcategory">) {
    this.#screen = screen;
  }

  get wnd(): WindowDescriptor {
    const header = this.#screen.e(this.#options.editing ? "topicOwn" : "addcategory");
    return { class: "normalizedmobile", header, noButtons: true };
  }

  getdata({ essenseData }: OpeningOf<"addcategory">): Data {
    if (!essenseData.category) throw notShown();
    this.#options = essenseData;
    this.#category = essenseData.category;
    this.#lack = undefined;
    return this.#data;
  }

  async init(started: Started<"addcategory", Data>): Promise<void> {
    this.#started = started;
    // Whoever makes a topic begins with its name
    if (!this.#options.editing) rifticker.add(() => started.el.querySelector("input")?.focus());
    const place = started.el.querySelector<HTMLElement>(".topic-tags");
    if (!place) return;
    const add = (added: readonly string[]) => {
      const tags = [...this.#category.tags, ...added.map(clearTagString).filter(Boolean)];
      this.#change({ tags: [...new Set(tags)] });
    };
    const remove = (removed: readonly string[]) =>
      this.#change({ tags: this.#category.tags.filter((tag) => !removed.includes(tag)) });
    this.#tags = await this.#screen.embed("taginput", place, {
      tags: () => this.#category.tags,
      addTag: (tag) => add([tag]),
      addTags: add,
      removeTag: (tag) => remove([tag]),
      removeTags: remove,
      addonlytags: true,
      placeholder: this.#screen.e("addtags"),
    });
  }

  get #data(): Data {
    const { editing = false } = this.#options;
    // The field itself keeps what was typed into it
    return { name: this.#options.category?.name ?? "", editing, lack: this.#lack, on: this.#on };
  }

  #change(change: Partial<OwnCategory>): void {
    this.#category = { ...this.#category, ...change };
    this.#say(undefined);
  }

  #say(lack: Lack | undefined): void {
    this.#lack = lack;
    this.#started?.draw(this.#data);
  }

  readonly #on: Data["on"] = {
    rename: ({ target }) => this.#change({ name: topicName((target as HTMLInputElement).value) }),
    save: (event) => {
      event.preventDefault();
      const button = (event as SubmitEvent).submitter ?? (event.currentTarget as Element);
      void working(button, this.#save()).catch((error: unknown) => this.#screen.platform.errorHandler(error));
    },
    remove: () => void this.#remove().catch((error: unknown) => this.#screen.platform.errorHandler(error)),
  };

  async #save(): Promise<void> {
    // Takes the tag that still stands in the field
    if (this.#tags?.handle.finish() === false) return;
    const refusal = await this.#options.save?.(this.#category);
    if (!refusal) return this.#screen.close();
    if (refusal === "id") return;
    this.#say(refusal);
    await rifticker.frame();
    if (refusal === "tags") this.#tags?.handle.focus();
    else this.#started?.el.querySelector("input")?.focus();
  }

  async #remove(): Promise<void> {
    const { widgets, e } = this.#screen;
    if (!(await widgets.ask(e("removecategoryQestion"), { btn1text: e("dyes"), btn2text: e("dno") }))) return;
    await this.#options.remove?.(this.#category);
    this.#screen.close();
  }
}

function index({ e, name, editing, lack, on }: TemplateData<Data, "addcategory">): Template {
  const wrong = (isWrong: boolean): Content =>
    isWrong && lack
      ? html`<span class="field-error" id="topic-error" role="alert">${icon("warning-circle")}${e(WORDS[lack])}</span>`
      : nothing;
  const isNamed = lack === undefined || lack === "tags";
  return html`
    <form class="stack" style="--gap: var(--space-5)" novalidate @submit=${on.save}>
      <label class="field">
        <span class="field-label">${e("categoryname")}</span>
        <input
          class="input"
          .defaultValue=${name}
          placeholder="${e("entercategoryname")}"
          autocomplete="off"
          aria-invalid="${isNamed ? nothing : "true"}"
          aria-describedby="${isNamed ? nothing : "topic-error"}"
          @input=${on.rename}
        />
        ${wrong(!isNamed)}
      </label>
      <div class="field" role="group" aria-label="${e("categoryTags")}">
        <span class="field-label">${e("categoryTags")}</span>
        <div class="topic-tags"></div>
        ${wrong(lack === "tags")}<span class="field-hint">${e("topicTagsHint")}</span>
      </div>
      <div class="row">
        ${
          editing
            ? html`<button class="button button-danger" type="button" @click=${on.remove}>
                ${e("removecategory")}
              </button>`
            : nothing
        }
        <button class="button button-strong push">${e("save")}</button>
      </div>
    </form>
  `;
}
