/** Who administers the watched server. Everybody may see them, and administrators change the list. */
import { fromBase58Check } from "../../../chain/address";
import { nameOf } from "../../../cards/person";
import { personRow } from "../../../cards/person-row";
import { words } from "../../../net/server-report";
import { line } from "../../../ui/forms/text-fields";
import { html, icon, nothing, type Content, type Template } from "../../../ui/html";
import { SERVER } from "../captions";
import type { PanelHost } from "../panel";
import { about } from "./about";
import { ServerRows } from "./rows";

const LONGEST = 100;

export class Administrators {
  readonly #host: PanelHost;
  readonly #rows: ServerRows;

  constructor(host: PanelHost) {
    this.#host = host;
    this.#rows = peopleRows(host, (address) => (host.record().isAdmin ? this.#removal(address) : nothing));
  }

  draw(): Content {
    const { isAdmin, report } = this.#host.record();
    return html`
      <section class="card stack server-admins" aria-label="${SERVER.admins}">
        <h3 class="section-title">
          ${SERVER.admins}
          ${
            isAdmin
              ? html`<button
                  class="button button-small"
                  aria-label="${SERVER.addAdmin}"
                  @click=${() => void this.#add()}
                >
                  ${SERVER.add}
                </button>`
              : nothing
          }
        </h3>
        ${
          report.admins.length > 0
            ? this.#rows.draw(SERVER.admins, report.admins)
            : html`<p class="note">${SERVER.noAdmins}</p>`
        }
      </section>
    `;
  }

  #removal(address: string): Template {
    const label = SERVER.remove(this.#nameOf(address));
    return html`<button class="icon-button" aria-label="${label}" @click=${() => void this.#remove(address)}>
      ${icon("x")}
    </button>`;
  }

  #nameOf(address: string): string {
    return nameOf(this.#host.screen.zsdk.userInfo.getShortForm(address));
  }

  async #add(): Promise<void> {
    const { orders, screen } = this.#host;
    const filled = await orders.fill({
      header: SERVER.addAdmin,
      fields: () => ({
        address: line({
          label: SERVER.adminAddress,
          placeholder: SERVER.address(screen.app.meta.displayName),
          required: true,
        }),
      }),
      check: ({ address }) => (isAnyAddress(address) ? undefined : SERVER.wrongAddress),
    });
    if (filled) await orders.run(() => orders.server.command("set.admins.add", filled));
  }

  async #remove(address: string): Promise<void> {
    const { orders, screen } = this.#host;
    const isYou = address === screen.user.address.value;
    const question = isYou ? SERVER.removingYou : about(SERVER.removingAdmin, this.#nameOf(address));
    if (await orders.ask(question)) await orders.run(() => orders.server.command("set.admins.remove", { address }));
  }
}

/** People by their addresses, with a control at the end of each row. */
export function peopleRows({ scope, screen }: PanelHost, beside: (address: string) => Content): ServerRows {
  const { sdk, zsdk } = screen;
  return new ServerRows({
    scope,
    load: (addresses) => sdk.users.get(addresses.filter(isAnyAddress), true),
    draw(address, number, of) {
      const form = zsdk.userInfo.getShortForm(address);
      const shown = words(address);
      const note = html`<bdi title="${shown}">${form.itisme ? `${SERVER.you} · ${shown}` : shown}</bdi>`;
      return personRow(form, screen, note, { beside: beside(address), number, of });
    },
  });
}

/** Whether this is an address of any network: servers know accounts of several. */
export function isAnyAddress(text: string): boolean {
  // Long texts would take ages to read
  if (text.length > LONGEST) return false;
  try {
    fromBase58Check(text);
    return true;
  } catch {
    return false;
  }
}
