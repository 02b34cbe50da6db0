/**
 * The most used tags of the reader's language, and those that their feeds are filtered by; each is chosen and left with
 * a press.
 */
import { latestOnly, type LatestOnly } from "../../base/latest";
import { shownTag } from "../../base/tag-text";
import { nModule } from "../../frame/module";
import type { OpeningOf, Screen, Started, TemplateData } from "../../frame/screen";
import type { CloudTag } from "../../platform/feeds/tags.service";
import { html, icon, nothing, type Template } from "../../ui/html";
import type { TagCloudOptions } from "./options";
import { ordered, type ChosenTags } from "./order";
import "../../ui/kit/side-blocks.css";
import "../../ui/kit/strip.css";

interface Data {
  readonly tags: readonly string[];
  readonly chosen: ChosenTags;
  readonly seen: number;
  readonly isWhole: boolean;
  /** The network's tags couldn't be loaded. */
  readonly isPart: boolean;
  readonly canClear: boolean;
  readonly on: { choose(tag: string): void; clear(): void; fold(): void };
}

const FOLDED = 9;

export default nModule("tagcloud", { create: (screen) => new TagCloud(screen), index });

class TagCloud {
  readonly #screen: Screen<"tagcloud">;
  #options: TagCloudOptions = {};
  #tags: readonly string[] = [];
  #chosen: ChosenTags = new Map();
  #isWhole = false;
  #isPart = false;
  #started: Started<"tagcloud", Data> | undefined;
  #making: LatestOnly<readonly CloudTag[]> | undefined;
  readonly handle = { update: () => this.#make() };

  constructor(screen: Screen<"tagcloud">) {
    this.#screen = screen;
  }

  async getdata({ essenseData, scope }: OpeningOf<"tagcloud">): Promise<Data> {
    this.#options = essenseData;
    this.#isWhole = false;
    this.#isPart = false;
    this.#making = latestOnly(scope);
    // The person's own tags are there at once; the network's may take as long as they like
    await this.#take([]);
    return this.#data;
  }

  init(started: Started<"tagcloud", Data>): void {
    const { scope } = started;
    const { selected, tags } = this.#screen.sdk.categories.clbks;
    this.#started = started;
    scope.hear(selected, () => this.#make());
    scope.hear(tags, () => void this.#mark().catch(() => {}));
    scope.register(this.#screen.iclbks, "maintag", () => this.#make());
    this.#make();
  }

  #make(): void {
    const { tags } = this.#screen.sdk;
    const load = async () => {
      try {
        const cloud = await tags.cloud();
        this.#isPart = false;
        return await tags.filterEx(await tags.filterCats(cloud));
      } catch {
        this.#isPart = true;
        return [];
      }
    };
    void this.#making?.(load, (cloud) => void this.#take(cloud).then(() => this.#draw())).catch(() => {});
  }

  async #take(cloud: readonly CloudTag[]): Promise<void> {
    this.#chosen = await this.#screen.sdk.categories.gettagsmap();
    this.#tags = ordered(cloud, this.#chosen);
  }

  /** Marks the tags that are chosen now. Each stays in its place until the next time. */
  async #mark(): Promise<void> {
    this.#chosen = await this.#screen.sdk.categories.gettagsmap();
    this.#tags = [...new Set([...this.#tags, ...this.#chosen.keys()])];
    this.#draw();
  }

  #draw(): void {
    this.#started?.draw(this.#data);
    this.#options.renderclbk?.();
  }

  get #data(): Data {
    const own = this.#screen.sdk.categories.gettags(undefined, "onlytags").length;
    return {
      tags: this.#tags,
      chosen: this.#chosen,
      seen: this.#isWhole ? this.#tags.length : Math.max(FOLDED, own),
      isWhole: this.#isWhole,
      isPart: this.#isPart,
      canClear: own > 0,
      on: this.#on,
    };
  }

  readonly #on: Data["on"] = {
    choose: (tag) => void this.#screen.sdk.categories.tag(tag).catch(() => {}),
    clear: () => void this.#clear().catch(() => {}),
    fold: () => {
      this.#isWhole = !this.#isWhole;
      this.#draw();
    },
  };

  async #clear(): Promise<void> {
    const { widgets, e, sdk } = this.#screen;
    if (await widgets.ask(e("cleartags"), { btn1text: e("dyes"), btn2text: e("dno") }))
      await sdk.categories.clearfilters(undefined, true);
  }
}

function index({ e, tags, chosen, seen, isWhole, isPart, canClear, on }: TemplateData<Data, "tagcloud">): Template {
  if (tags.length === 0) return html``;
  const one = (tag: string) => {
    const choice = chosen.get(tag);
    return choice?.fixed
      ? html`<span class="tag fixed">${icon("check", "small")}<bdi>${shownTag(tag)}</bdi></span>`
      : html`<button class="tag" aria-pressed="${choice !== undefined}" @click=${() => on.choose(tag)}>
          <bdi>${shownTag(tag)}</bdi>
        </button>`;
  };
  // Tags that somebody has chosen elsewhere are never folded away
  const shown = tags.filter((tag, place) => place < seen || chosen.get(tag)?.fixed === false);
  const hidden = tags.length - shown.length;
  return html`
    <section class="side-block" aria-label="${e("categoryTags")}">
      <h2 class="section-title side-title title-tools">
        ${e("categoryTags")}
        <span class="side-tools">
          ${
            canClear
              ? html`<button class="icon-button" aria-label="${e("tagsClear")}" @click=${on.clear}>
                  ${icon("funnel-x")}
                </button>`
              : nothing
          }
        </span>
      </h2>
      <div class="tag-cloud">
        ${shown.map(one)}
        ${
          hidden > 0 || isWhole
            ? html`<button class="tag" aria-expanded="${isWhole}" @click=${on.fold}>
                ${isWhole ? e("showLess") : e("countMore", hidden)}${icon(isWhole ? "caret-up" : "caret-down", "small")}
              </button>`
            : nothing
        }
      </div>
      ${isPart ? html`<p class="note side-title">${e("tagsLater")}</p>` : nothing}
    </section>
  `;
}
