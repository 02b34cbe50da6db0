/**
 * Wallets from which the watched server gives coins away. Everybody may give them some; their keys are the
 * administrators'.
 */
import { repeat } from "lit-html/directives/repeat.js";
import { ECPair } from "../../../chain/ecpair";
import { words, type GivingWallet } from "../../../net/server-report";
import { isAddress } from "../../../platform/money/receivers";
import { secret } from "../../../ui/forms/text-fields";
import { html, icon, nothing, type Content, type Template } from "../../../ui/html";
import { WALLETS } from "../captions";
import type { MakePanel, PanelHost } from "../panel";
import { about } from "./about";
import { giveTo } from "./gift";
import { written } from "./written";
import "../../../ui/kit/money.css";
import "../../../ui/kit/figures.css";
import "./wallets.css";

export const walletsPanel: MakePanel = (host) => new Wallets(host);

class Wallets {
  readonly #host: PanelHost;
  /** Addresses to which somebody is just giving something: from the press until they know what has become of it. */
  readonly #given = new Set<string>();

  constructor(host: PanelHost) {
    this.#host = host;
  }

  draw(): Content {
    if (this.#host.orders.server.kind === "gateway") return nothing;
    const { isAdmin, report } = this.#host.record();
    const { isCut, items } = report.wallets;
    return html`
      <section class="card stack server-wallets" aria-label="${WALLETS.wallets}">
        <div class="desk-head">
          <h3>${WALLETS.wallets}</h3>
          ${
            isAdmin
              ? html`<button class="button button-small push" @click=${() => void this.#refresh()}>
                  ${WALLETS.refresh}
                </button>`
              : nothing
          }
        </div>
        ${
          items.length > 0
            ? html`<ul class="server-wallet-list">
                ${repeat(
                  items,
                  ({ key }) => key,
                  (wallet) => this.#wallet(wallet, isAdmin),
                )}
              </ul>`
            : html`<p class="note">${WALLETS.none}</p>`
        }
        ${isCut ? html`<p class="note">${WALLETS.more}</p>` : nothing} ${this.#host.chart("wallets")}
      </section>
    `;
  }

  #wallet({ address, balance, key, queue, unspents }: GivingWallet, isAdmin: boolean): Template {
    const { user } = this.#host.screen;
    const canTake = isAddress(address);
    const act = (name: string, press: () => Promise<void>) =>
      html`<button class="button button-small" aria-label="${WALLETS.named(name, key)}" @click=${() => void press()}>
        ${name}
      </button>`;
    const isGiven = this.#given.has(address);
    return html`
      <li class="server-wallet">
        <div class="person-text">
          <strong><bdi>${words(key)}</bdi></strong>
          <span class="note code">${address || WALLETS.noAddress}</span>
        </div>
        <dl class="server-figures">
          ${figure(WALLETS.balance, `${written(balance)} ZELT`)} ${figure(WALLETS.unspents, written(unspents))}
          ${figure(WALLETS.queue, written(queue))}
        </dl>
        <div class="row">
          ${
            canTake && user.address.value
              ? html`<button
                  class="button button-small"
                  aria-label="${WALLETS.named(WALLETS.send, key)}"
                  aria-busy=${isGiven ? "true" : nothing}
                  @click=${() => void this.#give(address)}
                >
                  ${icon("arrow-up-right", "small")}${WALLETS.send}
                </button>`
              : nothing
          }
          ${
            isAdmin
              ? html`${act(WALLETS.setKey, () => this.#setKey(key))} ${act(WALLETS.applyKey, () => this.#applyKey(key))}
                ${act(WALLETS.removeKey, () => this.#removeKey(key))}`
              : nothing
          }
        </div>
      </li>
    `;
  }

  async #give(address: string): Promise<void> {
    if (this.#given.has(address)) return;
    this.#given.add(address);
    this.#host.draw();
    await giveTo(address, this.#host);
    this.#given.delete(address);
    this.#host.draw();
  }

  async #setKey(key: string): Promise<void> {
    const { orders } = this.#host;
    const filled = await orders.fill({
      header: WALLETS.addKey,
      fields: () => ({
        privatekey: secret({
          label: WALLETS.privateKey,
          placeholder: WALLETS.keyForm,
          hint: html`<bdi>${words(key)}</bdi>`,
          autocomplete: "new-password",
          required: true,
          check: (typed) => (isWif(typed.trim()) ? undefined : WALLETS.wrongKey),
        }),
      }),
    });
    if (!filled) return;
    const privatekey = filled.privatekey.trim();
    await this.#run(() => orders.server.command("set.wallet.setkey", { key, privatekey }));
  }

  async #applyKey(key: string): Promise<void> {
    const { orders } = this.#host;
    await this.#run(() => orders.server.command("set.wallet.apply", { key }), { isLong: true });
  }

  async #removeKey(key: string): Promise<void> {
    const { orders } = this.#host;
    if (!(await orders.ask(about(WALLETS.removingKey, words(key))))) return;
    await this.#run(() => orders.server.command("set.wallet.removeKey", { key }));
  }

  async #refresh(): Promise<void> {
    const { orders } = this.#host;
    if (!(await orders.ask(WALLETS.refreshing))) return;
    await this.#run(() => orders.server.order("wallet/clearexecuting", {}), { inItsWords: true });
  }

  /** Gives a command, and says that it is done: nothing on the page shows whether a server has a key. */
  async #run(...order: Parameters<PanelHost["orders"]["run"]>): Promise<void> {
    const { orders, screen } = this.#host;
    if (await orders.run(...order)) screen.widgets.successCheck();
  }
}

function figure(name: string, value: string): Template {
  return html`<div>
    <dt class="note">${name}</dt>
    <dd class="number">${value}</dd>
  </div>`;
}

/** Whether this is a wallet's key. Anything else may be the words that open somebody's account. */
function isWif(text: string): boolean {
  try {
    ECPair.fromWIF(text);
    return true;
  } catch {
    return false;
  }
}
