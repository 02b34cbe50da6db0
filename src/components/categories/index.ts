/**
 * Topics with which people choose what their feeds show and what not, and to which they add their own. The home
 * screen's left side has it.
 */
import { makeid } from "../../base/ids";
import { nModule } from "../../frame/module";
import type { OpeningOf, Screen, Started, TemplateData } from "../../frame/screen";
import type { ChosenCategory } from "../../platform/feeds/category-choice";
import { html, icon, nothing, type Content, type Template } from "../../ui/html";
import { ordered } from "./order";
import type { TopicsOptions } from "./options";
import "../../ui/kit/side-blocks.css";
import "../../ui/kit/strip.css";
import "./index.css";

interface Data {
  readonly topics: readonly ChosenCategory[];
  /** How many topics are shown in the folded list. */
  readonly seen: number;
  readonly isWhole: boolean;
  readonly canClear: boolean;
  readonly on: {
    select(topic: ChosenCategory): void;
    exclude(topic: ChosenCategory): void;
    edit(topic?: ChosenCategory): void;
    clear(): void;
    fold(): void;
  };
}

export default nModule("categories", { create: (screen) => new Topics(screen), index });

class Topics {
  readonly #screen: Screen<"categories">;
  #options: TopicsOptions = {};
  #topics: readonly ChosenCategory[] = [];
  #slicer = 0;
  #isWhole = false;
  #started: Started<"categories", Data> | undefined;
  readonly handle = { update: () => this.#later(this.#make()) };

  constructor(screen: Screen<"categories">) {
    this.#screen = screen;
  }

  async getdata({ essenseData, hear }: OpeningOf<"categories">): Promise<Data> {
    this.#options = essenseData;
    this.#isWhole = false;
    const { selected, excluded, tags, added, removed } = this.#screen.sdk.categories.clbks;
    for (const changes of [selected, excluded, tags])
      hear(changes, (id) => this.#later(id ? this.#mark() : this.#make()));
    for (const changes of [added, removed]) hear(changes, () => this.#later(this.#make()));
    await this.#order();
    return this.#data;
  }

  init(started: Started<"categories", Data>): void {
    this.#started = started;
    this.#options.renderclbk?.();
  }

  async #order(): Promise<void> {
    const { cats, slicer } = ordered(await this.#screen.sdk.categories.getwithselected());
    this.#topics = cats;
    this.#slicer = slicer;
  }

  async #make(): Promise<void> {
    await this.#order();
    this.#draw();
  }

  /**
   * Marks what is chosen now. The topics keep their places, so that nothing moves under the finger that presses. They
   * are put in order the next time.
   */
  async #mark(): Promise<void> {
    const present = new Map((await this.#screen.sdk.categories.getwithselected()).map((topic) => [topic.id, topic]));
    this.#topics = this.#topics.map((topic) => present.get(topic.id) ?? topic);
    this.#draw();
  }

  #draw(): void {
    this.#started?.draw(this.#data);
    this.#options.renderclbk?.();
  }

  /** If the work fails, everything stays as it was. */
  #later(work: Promise<unknown>): void {
    void work.catch(() => {});
  }

  get #data(): Data {
    const { categories } = this.#screen.sdk;
    return {
      topics: this.#topics,
      seen: this.#isWhole ? this.#topics.length : this.#slicer + 1,
      isWhole: this.#isWhole,
      canClear: categories.gettags().length > 0 || categories.gettagsexcluded().length > 0,
      on: this.#on,
    };
  }

  readonly #on: Data["on"] = {
    select: ({ id, excluded }) => {
      const { categories } = this.#screen.sdk;
      // Nobody wants to read about a topic that they hide
      this.#later((excluded ? categories.exclude(id) : Promise.resolve()).then(() => categories.select(id)));
    },
    exclude: ({ id }) => this.#later(this.#screen.sdk.categories.exclude(id)),
    edit: (topic) => this.#edit(topic),
    clear: () => this.#later(this.#clear()),
    fold: () => {
      this.#isWhole = !this.#isWhole;
      this.#draw();
    },
  };

  async #clear(): Promise<void> {
    const { widgets, e, sdk } = this.#screen;
    if (await widgets.ask(e("clearcategories"), { btn1text: e("dyes"), btn2text: e("dno") }))
      await sdk.categories.clearfilters();
  }

  /** Opens a topic to change it; without one, a new topic. Nothing changes before the person saves it. */
  #edit(topic?: ChosenCategory): void {
    const { nav, sdk } = this.#screen;
    const { name = "", tags = [], id = makeid(true) } = topic ?? {};
    const essenseData = {
      category: { name, tags, id },
      editing: topic !== undefined,
      save: async (changed: { readonly name: string; readonly tags: readonly string[]; readonly id: string }) => {
        const refusal = await sdk.categories.add(changed);
        // Whoever makes a topic wants to read about it
        if (!refusal && !topic) await sdk.categories.select(id);
        return refusal;
      },
      remove: () => sdk.categories.remove(id),
    };
    void nav.api.load({ id: "addcategory", inWnd: true, essenseData }).catch(() => {});
  }
}

function index({ e, app, topics, seen, isWhole, canClear, on }: TemplateData<Data, "categories">): Template {
  if (topics.length === 0) return html``;
  const hidden = topics.length - seen;
  return html`
    <section class="side-block" aria-label="${e("Categories")}">
      <h2 class="section-title side-title title-tools">
        ${e("Categories")}
        <span class="side-tools">
          ${
            canClear
              ? html`<button class="icon-button" aria-label="${e("clearfilters")}" @click=${on.clear}>
                  ${icon("funnel-x")}
                </button>`
              : nothing
          }
          ${
            app.television
              ? nothing
              : html`<button class="icon-button" aria-label="${e("addcategory")}" @click=${() => on.edit()}>
                  ${icon("plus")}
                </button>`
          }
        </span>
      </h2>
      <ul>
        ${topics.slice(0, seen).map((topic) => row(topic, { e, on }))}
      </ul>
      ${
        hidden > 0 || isWhole
          ? html`<button class="side-link" aria-expanded="${isWhole}" @click=${on.fold}>
              ${icon(isWhole ? "caret-up" : "caret-down")}<span
                >${isWhole ? e("showLess") : e("countMore", hidden)}</span
              >
            </button>`
          : nothing
      }
    </section>
  `;
}

function row(topic: ChosenCategory, { e, on }: Pick<TemplateData<Data, "categories">, "e" | "on">): Template {
  const { name, selected, excluded, added, icon: sign = "fa-cube" } = topic;
  return html`
    <li class="topic">
      <button class="side-link" aria-pressed="${selected}" @click=${() => on.select(topic)}>
        ${icon(sign)}<span dir="auto">${inLines(name)}</span>
      </button>
      ${
        added
          ? html`<button class="icon-button" aria-label="${e("topicEdit", name)}" @click=${() => on.edit(topic)}>
              ${icon("pencil-simple")}
            </button>`
          : nothing
      }
      ${
        selected
          ? html`<button class="icon-button" aria-label="${e("topicTakeOut", name)}" @click=${() => on.select(topic)}>
              ${icon("x")}
            </button>`
          : html`<button
              class="icon-button"
              aria-pressed="${excluded}"
              aria-label="${e("topicHide", name)}"
              @click=${() => on.exclude(topic)}
            >
              ${icon("eye-slash")}
            </button>`
      }
    </li>
  `;
}

/** "Technology/Science" may go on in a second line, but not in the middle of a word. */
function inLines(name: string): Content {
  return name.split("/").map((part, place) => (place === 0 ? part : html`/<wbr />${part}`));
}
