/** People whose names match what somebody looks for, each with their reputation and followers. */
import { authorHref, face, nameOf } from "../../cards/person";
import { nModule } from "../../frame/module";
import type { OpeningOf, Screen, TemplateData } from "../../frame/screen";
import type { pUserInfo } from "../../payloads/shown-profile";
import { html, icon, type Template } from "../../ui/html";
import type { IconName } from "../../ui/icon-names";
import "../../ui/kit/strip.css";
import "./index.css";

interface Data {
  readonly people: readonly pUserInfo[];
  readonly isRow: boolean;
}

const COUNT = 20;

export default nModule("searchusers", { create: (screen) => new FoundPeople(screen), index });

class FoundPeople {
  readonly #screen: Screen<"searchusers">;

  constructor(screen: Screen<"searchusers">) {
    this.#screen = screen;
  }

  async getdata({ essenseData, parameters }: OpeningOf<"searchusers">): Promise<Data> {
    const { value = parameters["ss"] ?? "", count = COUNT, horizontal = false, loaded } = essenseData;
    const found = await this.#screen.sdk.search
      .get(value, "users", { count, block: 0, cached: true })
      .catch(() => ({ data: [] }));
    loaded?.(found.data);
    return { people: found.data, isRow: horizontal };
  }
}

function index({ app, people, isRow, zsdk, e }: TemplateData<Data, "searchusers">): Template {
  const figure = (sign: IconName, label: string, count: number) => html`
    <span
      >${icon(sign)}<span class="visually-hidden">${label}</span
      >${Math.round(count).toLocaleString(app.localization.tag)}</span
    >
  `;
  const card = ({ address, reputation, subscribers_count }: pUserInfo) => {
    const form = zsdk.userInfo.getShortForm(address);
    return html`<a class="strip-card" href="${authorHref(form)}">
      <span class="avatar avatar-large">${face(form)}</span>
      <strong>${nameOf(form)}</strong>
      <span class="strip-figures">
        ${figure("star", e("reputation"), reputation || 0)}${figure("users", e("followers2"), subscribers_count || 0)}
      </span>
    </a>`;
  };
  return html`<div class="found-people ${isRow ? "found-people-row" : ""}">${people.map(card)}</div>`;
}
