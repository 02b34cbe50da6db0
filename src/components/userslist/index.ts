/** A list of people: followers, who has rated a post, whom somebody blocks. Each row has the way to follow. */
import type { Scope } from "../../base/scope";
import { commonuserpoints } from "../../cards/closeness";
import { nModule, notShown } from "../../frame/module";
import type { OpeningOf, Screen, Started, TemplateData } from "../../frame/screen";
import { html, icon, nothing, type Template } from "../../ui/html";
import type { WindowDescriptor } from "../../ui/widgets";
import type { UsersListOptions } from "./options";
import { inOrder } from "./order";
import { PREVIEW, Rows } from "./rows";
import "./index.css";

interface Data {
  readonly options: UsersListOptions;
  readonly addresses: readonly string[];
  readonly showAll: () => void;
}

export default nModule("userslist", { create: (screen) => new UsersList(screen), index });

class UsersList {
  readonly #screen: Screen<"userslist">;
  #data: Pick<Data, "options" | "addresses"> = { options: {}, addresses: [] };

  constructor(screen: Screen<"userslist">) {
    this.#screen = screen;
  }

  get wnd(): WindowDescriptor {
    const { options } = this.#data;
    return {
      class: "userlistwindow normalizedmobile maxheight",
      showbetter: true,
      noButtons: true,
      ...(options.caption
        ? { header: title(options, this.#screen.localization.tag) }
        : { label: this.#screen.e("users") }),
    };
  }

  async getdata({ essenseData: options, scope, stands }: OpeningOf<"userslist">): Promise<Data> {
    const { redirect, zsdk } = this.#screen;
    if (!options.addresses && options.empty === undefined) {
      // The screen's address alone names nobody
      if (stands === "page") await redirect("index");
      throw notShown();
    }
    const points = commonuserpoints(this.#screen, zsdk.userInfo.getmy());
    this.#data = { options, addresses: inOrder(options.addresses ?? [], options.sort, points) };
    return { ...this.#data, showAll: () => this.#showAll(options, scope) };
  }

  async init({ el, scope }: Started<"userslist">): Promise<void> {
    const rows = el.querySelector<HTMLElement>(".people-rows");
    const end = el.querySelector<HTMLElement>(".people-end");
    if (rows && end) await new Rows(this.#screen, this.#data, { rows, end, scope }).start();
  }

  /** Shows everybody, in a window that ends with this list. */
  #showAll(options: UsersListOptions, within: Scope): void {
    const essenseData = { ...options, preview: false };
    const opening = { id: "userslist", essenseData, inWnd: true, history: true, within } as const;
    void this.#screen.nav.api.load(opening).catch(() => {});
  }
}

function title({ caption = "", count = 0 }: UsersListOptions, language: string): Template {
  const amount = html`<span class="people-count">${count.toLocaleString(language)}</span>`;
  return html`<span>${caption} ${count > 0 ? amount : nothing}</span>`;
}

function index({ app, options, addresses, showAll, e }: TemplateData<Data, "userslist">): Template {
  const { caption, empty, preview } = options;
  const rows = html`
    <div class="list people-rows" role="list" aria-label="${caption || e("users")}"></div>
    <div class="list people-end"></div>
  `;
  const more = html`<button class="button button-wide" @click=${showAll}>${e("showmoreusers")}</button>`;
  return html`
    <section class="people">
      ${caption ? html`<h2 class="people-title">${title(options, app.localization.tag)}</h2>` : nothing}
      ${
        addresses.length > 0
          ? rows
          : html`<div class="empty">
              ${icon("users")}
              <p>${empty ?? nothing}</p>
            </div>`
      }
      ${preview && addresses.length > PREVIEW ? more : nothing}
    </section>
  `;
}
