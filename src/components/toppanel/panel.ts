/**
 * A choice of feeds that needs little room: one list, with the posts that have come to each, and a button for topics
 * and tags. No address leads here, and nothing shows it by itself: a screen that wants it, for instance at the page's
 * top, gives it a place.
 */
import type { Scope } from "../../base/scope";
import type { Application } from "../../frame/application";
import { splitHref } from "../../frame/href";
import type { LabelKey } from "../../localization/texts";
import type { Counter } from "../../platform/feeds/new-materials";
import { choice } from "../../ui/forms/choice-fields";
import { Form } from "../../ui/forms/form";
import { html, icon } from "../../ui/html";
import { draw } from "../../ui/insert";
import "./index.css";

interface Feed {
  readonly label: LabelKey;
  readonly counter?: Counter;
  readonly if?: (app: Application) => boolean;
}

const FEEDS: Readonly<Record<string, Feed>> = {
  index: { label: "e13136", counter: "common" },
  "index?r=sub": { label: "e13137", counter: "sub" },
  "index?r=recommended": { label: "discussed" },
  "index?video=1": { label: "video", counter: "video" },
  "index?r=saved": {
    label: "downloaded",
    if: (app) => app.savesupported() || app.savesupportedForBrowser(),
  },
  "index?r=jury": { label: "jury", counter: "jury", if: ({ sdk }) => sdk.user.isjury() },
};
/** Parameters of searches, and of feeds that the list doesn't have. */
const OTHERS = ["read", "audio", "ss", "sst"] as const;
/** Numbers of new posts above this one say nothing more. */
const MOST = 99;

export class TopPanel {
  readonly #app: Application;
  readonly #el: HTMLElement;
  readonly #form;

  constructor(app: Application, el: HTMLElement, scope: Scope) {
    this.#app = app;
    this.#el = el;
    const { e } = app.localization;
    const fields = () => ({
      contents: choice({ label: e("feeds"), choices: this.#choices, value: this.#present, placeholder: "" }),
    });
    this.#form = new Form(e, fields, { draw: () => this.show(), changed: () => this.#open() });
    const { categories, newmaterials } = app.sdk;
    scope.hear(app.nav.clbks.history, () => this.#form.clear());
    scope.hear(newmaterials.clbks.update, () => this.show());
    for (const changes of [categories.clbks.tags, categories.clbks.selected]) scope.hear(changes, () => this.show());
    scope.own(() => draw(el, html``));
  }

  get #choices(): Readonly<Record<string, string>> {
    const { localization, sdk } = this.#app;
    const counts = sdk.newmaterials.storage;
    const feeds = Object.entries(FEEDS).filter(([, feed]) => feed.if?.(this.#app) !== false);
    return Object.fromEntries(
      feeds.map(([link, { label, counter }]) => {
        const count = Math.min((counter && counts[counter]) ?? 0, MOST);
        const name = localization.e(label);
        return [link, count > 0 ? `${name} (${count})` : name];
      }),
    );
  }

  /** The feed that is open; empty if the list doesn't have it. */
  get #present(): string {
    const { path, parameters } = splitHref(this.#app.nav.get.href());
    const { r, video } = parameters;
    const link = video ? "index?video=1" : r ? `index?r=${r}` : "index";
    const isOther = path !== "index" || OTHERS.some((name) => parameters[name]);
    return !isOther && Object.hasOwn(this.#choices, link) ? link : "";
  }

  #open(): void {
    const { contents } = this.#form.values;
    // If the feed can't be opened, the list mustn't show it as the present one
    if (contents) void this.#app.nav.api.load({ href: contents, history: true }).catch(() => this.#form.clear());
  }

  /** Opens topics and tags, which belong to the home screen. */
  readonly #openTopics = (): void => {
    if (!this.#app.module("main")) return;
    void this.#app.nav.api.load({ id: "leftpanel", inWnd: true, essenseData: {} }).catch(() => {});
  };

  show(): void {
    const { localization, sdk } = this.#app;
    const isFiltered = Object.keys(sdk.categories.choices().tags).length > 0;
    draw(
      this.#el,
      html`
        <div class="top-panel">
          ${this.#form.draw()}
          <button
            class="icon-button"
            aria-label="${localization.e("topicsAndTags")}"
            aria-pressed="${isFiltered}"
            @click=${this.#openTopics}
          >
            ${icon("funnel")}
          </button>
        </div>
      `,
    );
  }
}
