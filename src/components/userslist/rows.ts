/** The people of one opened list. They come page by page, and each row follows what becomes of the reader's acts. */
import { personRow } from "../../cards/person-row";
import { relationButtons } from "../../cards/relation";
import type { Screen } from "../../frame/screen";
import type { Scope } from "../../base/scope";
import { html, nothing, type Template } from "../../ui/html";
import { draw } from "../../ui/insert";
import { watchListEnd } from "../../ui/list-end";
import { LongList } from "../../ui/long-list";
import type { UsersListOptions } from "./options";

export const PREVIEW = 10;
const PAGE = 50;
/** Pixels: how long before its place can be seen the next page is asked for, and how tall a row is. */
const AHEAD = "1000px";
const ROW = 58;

export interface Place {
  readonly rows: HTMLElement;
  /** Stands below the rows, and says that more are coming. */
  readonly end: HTMLElement;
  readonly scope: Scope;
}

export class Rows {
  readonly #screen: Screen<"userslist">;
  readonly #options: UsersListOptions;
  readonly #addresses: readonly string[];
  readonly #place: Place;
  readonly #numbers = new Map<string, number>();
  readonly #list: LongList<string>;
  readonly #scroller: Element | undefined;
  #isLoading = false;

  constructor(
    screen: Screen<"userslist">,
    { options, addresses }: { readonly options: UsersListOptions; readonly addresses: readonly string[] },
    place: Place,
  ) {
    this.#screen = screen;
    this.#options = options;
    this.#addresses = options.preview ? addresses.slice(0, PREVIEW) : addresses;
    this.#place = place;
    const { rows: el, scope } = place;
    this.#scroller = el.closest(".customscroll") ?? undefined;
    this.#list = new LongList({
      el,
      scope,
      key: (address) => address,
      draw: (address) => this.#row(address),
      short: options.preview === true,
      guess: ROW,
      scroller: this.#scroller,
    });
  }

  async start(): Promise<void> {
    const { scope, end } = this.#place;
    const { platform, iclbks } = this.#screen;
    scope.hear(platform.api.changed, (address) => this.#list.redraw([address]));
    scope.hear(iclbks, () => void this.#learnNames());
    await this.#more();
    if (this.#isWhole) return;
    const more = async () => {
      if (this.#isLoading || this.#isWhole) return false;
      await this.#more();
      return true;
    };
    watchListEnd(end, { ahead: AHEAD, more }, scope);
  }

  get #isWhole(): boolean {
    return this.#list.length >= this.#addresses.length;
  }

  async #more(): Promise<void> {
    const { rows, end, scope } = this.#place;
    const from = this.#list.length;
    const page = this.#addresses.slice(from, from + PAGE);
    this.#isLoading = true;
    rows.ariaBusy = "true";
    draw(end, html`${page.slice(0, from === 0 ? PREVIEW : 1).map(() => shape)}`);
    // People can be followed without their names, too
    await this.#screen.sdk.users.get(page, true).catch(() => {});
    if (scope.closed) return;
    for (const [index, address] of page.entries()) this.#numbers.set(address, from + index + 1);
    this.#list.append(page);
    draw(end, html``);
    rows.ariaBusy = "false";
    this.#isLoading = false;
  }

  /** Once the connection is back, people who came without a name get theirs. */
  async #learnNames(): Promise<void> {
    const { sdk, zsdk } = this.#screen;
    const nameless = this.#list.entries.filter((address) => !zsdk.userInfo.get(address)).slice(0, PAGE);
    if (nameless.length === 0) return;
    await sdk.users.get(nameless, true).catch(() => {});
    if (!this.#place.scope.closed) this.#list.redraw(nameless);
  }

  #row(address: string): Template {
    const { e, platform, zsdk } = this.#screen;
    const form = zsdk.userInfo.getShortForm(address);
    const followers = zsdk.userInfo.get(address)?.subscribers_count ?? 0;
    const extra = this.#options.extra?.(address) ?? nothing;
    return personRow(form, this.#screen, followers > 0 ? e("followersCount", followers) : nothing, {
      beside: html`${extra}${relationButtons(form, { e, people: platform.api })}`,
      number: this.#numbers.get(address) ?? 0,
      of: this.#addresses.length,
    });
  }
}

const shape = html`
  <div class="list-row" aria-hidden="true">
    <span class="avatar skeleton"></span>
    <span class="person-text stack" style="--gap: var(--space-2)">
      <span class="skeleton" style="width: 40%"></span><span class="skeleton" style="width: 24%"></span>
    </span>
  </div>
`;
