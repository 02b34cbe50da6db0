/**
 * People whom the network recommends for what the reader likes, without those whom they follow. Feeds show them between
 * posts.
 */
import { shuffled } from "../../base/random";
import { authorHref, face, nameOf } from "../../cards/person";
import { personRow } from "../../cards/person-row";
import { relationButtons } from "../../cards/relation";
import { nModule } from "../../frame/module";
import type { OpeningOf, Screen, Started, TemplateData } from "../../frame/screen";
import { html, icon, nothing, type Template } from "../../ui/html";
import type { RecommendedPeopleOptions } from "./options";
import "../../ui/kit/strip.css";
import "./index.css";

interface Data {
  readonly addresses: readonly string[];
  readonly isRow: boolean;
  readonly hide: () => void;
}

const COUNT = 3;

export default nModule("recommendedusers", { create: (screen) => new RecommendedPeople(screen), index });

class RecommendedPeople {
  readonly #screen: Screen<"recommendedusers">;
  #options: RecommendedPeopleOptions = {};
  #addresses: readonly string[] = [];
  #draw = () => {};

  constructor(screen: Screen<"recommendedusers">) {
    this.#screen = screen;
  }

  getdata({ essenseData }: OpeningOf<"recommendedusers">): Data {
    this.#options = essenseData;
    this.#addresses = [];
    return this.#data;
  }

  async init({ draw, scope }: Started<"recommendedusers", Data>): Promise<void> {
    const { platform, sdk } = this.#screen;
    this.#draw = () => draw(this.#data);
    scope.hear(platform.api.changed, (address) => this.#addresses.includes(address) && this.#draw());
    await this.#load();
    const again = () => {
      if (!sdk.activity.allowRequestAfterFive) return;
      this.#show([]);
      void this.#load();
    };
    const { selected, excluded, tags } = sdk.categories.clbks;
    for (const changes of [selected, excluded, tags]) scope.hear(changes, again);
  }

  /** Loads the people. If that fails, nothing is shown and nothing is said. */
  async #load(): Promise<void> {
    const { platform, sdk, user } = this.#screen;
    const found = await sdk.users.getRecommendedAccounts().catch(() => []);
    const strangers = found
      .map(({ address }) => address)
      .filter((address) => !user.isItMe(address) && !platform.api.relation(address));
    const chosen = shuffled(strangers).slice(0, this.#options.recommendedUsersCount ?? COUNT);
    await sdk.users.get(chosen, true).catch(() => {});
    this.#show(chosen);
  }

  #show(addresses: readonly string[]): void {
    this.#addresses = addresses;
    this.#draw();
  }

  get #data(): Data {
    const isRow = this.#options.usersFormat !== "usersVertical";
    return { addresses: this.#addresses, isRow, hide: () => this.#show([]) };
  }
}

function index({ addresses, app, e, hide, isRow, zsdk }: TemplateData<Data, "recommendedusers">): Template {
  if (addresses.length === 0) return html``;
  const people = app.platform.api;
  const one = (address: string) => {
    const form = zsdk.userInfo.getShortForm(address);
    const followers = zsdk.userInfo.get(address)?.subscribers_count ?? 0;
    const note = followers > 0 ? e("followersCount", followers) : nothing;
    const beside = relationButtons(form, { e, people });
    if (!isRow) return personRow(form, { app, e }, note, { beside });
    return html`<div class="strip-card" role="listitem">
      <a class="avatar avatar-large" href="${authorHref(form)}" tabindex="-1" aria-hidden="true">${face(form)}</a>
      <strong><a href="${authorHref(form)}">${nameOf(form)}</a></strong>
      <span class="strip-figures">${note}</span>
      ${beside}
    </div>`;
  };
  return html`
    <section class="card stack recommended-people">
      <h2 class="section-title title-tools">
        ${e("topAuthors")}
        <button class="icon-button" aria-label="${e("close")}" @click=${hide}>${icon("x")}</button>
      </h2>
      <div class="${isRow ? "strip" : "list"}" role="list">${addresses.map(one)}</div>
    </section>
  `;
}
