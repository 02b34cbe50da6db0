/**
 * Lists that the watched server keeps: addresses of bots, and posts that its feeds make use of. Only the makers' own
 * tools show them.
 */
import { nameOf } from "../../../cards/person";
import type { Administration } from "../../../net/administration";
import { words } from "../../../net/server-report";
import { copycleartext } from "../../../page/clipboard";
import { line, text } from "../../../ui/forms/text-fields";
import { html, icon, nothing, type Content, type Template } from "../../../ui/html";
import { WALLETS } from "../captions";
import type { MakePanel, PanelHost } from "../panel";
import { about } from "./about";
import { isAnyAddress, peopleRows } from "./administrators";
import { ServerRows } from "./rows";
import { txidIn } from "./txids";
import { written } from "./written";
import "../../../ui/kit/money.css";

interface Form {
  readonly header: string;
  readonly label: string;
  readonly placeholder: (product: string) => string;
  readonly wrong: string;
}

interface Kind {
  readonly id: "bots" | "transactions";
  readonly caption: string;
  readonly none: string;
  readonly one: Form;
  readonly many: Form;
  readonly removing: string;
  /** The entry that somebody means by these words; nothing if they mean none. */
  read(typed: string): string | undefined;
  rows(host: PanelHost, beside: (entry: string) => Content): ServerRows;
  nameOf(host: PanelHost, entry: string): string;
  add(server: Administration, entry: string): Promise<void>;
  addAll(server: Administration, entries: readonly string[]): Promise<void>;
  remove(server: Administration, entry: string): Promise<void>;
}

const BOTS: Kind = {
  id: "bots",
  caption: WALLETS.bots,
  none: WALLETS.noBots,
  one: {
    header: WALLETS.addBot,
    label: WALLETS.botAddress,
    placeholder: WALLETS.address,
    wrong: WALLETS.wrongAddress,
  },
  many: {
    header: WALLETS.addBot,
    label: WALLETS.botAddresses,
    placeholder: WALLETS.addresses,
    wrong: WALLETS.wrongAddresses,
  },
  removing: WALLETS.removingBot,
  read: (address) => (isAnyAddress(address) ? address : undefined),
  rows: peopleRows,
  nameOf: ({ screen }, address) => nameOf(screen.zsdk.userInfo.getShortForm(address)),
  add: (server, address) => server.command("bots.add", { address }),
  addAll: (server, addresses) => server.command("bots.addlist", { addresses }),
  remove: (server, address) => server.command("bots.remove", { address }),
};

const TRANSACTIONS: Kind = {
  id: "transactions",
  caption: WALLETS.transactions,
  none: WALLETS.noTransactions,
  one: {
    header: WALLETS.addTransaction,
    label: WALLETS.transaction,
    placeholder: WALLETS.txid,
    wrong: WALLETS.wrongTxid,
  },
  many: {
    header: WALLETS.addTransactions,
    label: WALLETS.manyTransactions,
    placeholder: WALLETS.txids,
    wrong: WALLETS.wrongTxid,
  },
  removing: WALLETS.removingTransaction,
  read: txidIn,
  rows: ({ scope }, beside) =>
    new ServerRows({
      scope,
      draw: (txid, place, count) => html`
        <div class="list-row" role="listitem" aria-posinset="${place}" aria-setsize="${count}">
          <bdi class="person-text code server-txid">${words(txid)}</bdi>${beside(txid)}
        </div>
      `,
    }),
  nameOf: (_, txid) => txid.slice(0, 8),
  add: (server, txid) => server.command("atransactions.add", { txid }),
  addAll: (server, txids) => server.command("atransactions.addlist", { txids }),
  remove: (server, txid) => server.command("atransactions.remove", { txid }),
};

export const botsPanel: MakePanel = (host) => new ServerList(host, BOTS);
export const transactionsPanel: MakePanel = (host) => new ServerList(host, TRANSACTIONS);

class ServerList {
  readonly #host: PanelHost;
  readonly #kind: Kind;
  readonly #rows: ServerRows;

  constructor(host: PanelHost, kind: Kind) {
    this.#host = host;
    this.#kind = kind;
    this.#rows = kind.rows(host, (entry) => this.#removal(entry));
  }

  get #entries(): readonly string[] {
    return this.#host.record()[this.#kind.id];
  }

  draw(): Content {
    const host = this.#host;
    if (!host.record().isAdmin || !host.screen.app.meta.adminTools) return nothing;
    const { caption, id } = this.#kind;
    return host.folding(id, html`${caption} <span class="note">${written(this.#entries.length)}</span>`, () =>
      this.#body(),
    );
  }

  #body(): Template {
    const { caption, none } = this.#kind;
    const entries = this.#entries;
    return html`
      <div class="stack">
        ${entries.length > 0 ? this.#rows.draw(caption, entries) : html`<p class="note">${none}</p>`}
        <div class="row">
          <button class="button button-small" @click=${() => void this.#add()}>${WALLETS.add}</button>
          <button class="button button-small" @click=${() => void this.#addMany()}>${WALLETS.addMany}</button>
          <button class="button button-small" @click=${() => void this.#copy()}>${WALLETS.copyAll}</button>
        </div>
      </div>
    `;
  }

  #removal(entry: string): Template {
    const label = WALLETS.remove(this.#kind.nameOf(this.#host, entry));
    return html`<button class="icon-button" aria-label="${label}" @click=${() => void this.#remove(entry)}>
      ${icon("x")}
    </button>`;
  }

  async #add(): Promise<void> {
    const { one, read } = this.#kind;
    const filled = await this.#host.orders.fill({
      header: one.header,
      fields: () => ({ entry: line({ ...this.#field(one), required: true }) }),
      check: ({ entry }) => (read(entry) ? undefined : one.wrong),
    });
    const added = filled && read(filled.entry);
    if (added) await this.#run((server) => this.#kind.add(server, added), [added]);
  }

  async #addMany(): Promise<void> {
    const { many, read } = this.#kind;
    const all = (typed: string) => typed.split(/\s+/).flatMap((piece) => read(piece) ?? []);
    const filled = await this.#host.orders.fill({
      header: many.header,
      fields: () => ({ entries: text({ ...this.#field(many), required: true }) }),
      check: ({ entries }) => (all(entries).length > 0 ? undefined : many.wrong),
    });
    const added = filled ? all(filled.entries) : [];
    if (added.length > 0) await this.#run((server) => this.#kind.addAll(server, added), added);
  }

  #field({ label, placeholder }: Form): { readonly label: string; readonly placeholder: string } {
    return { label, placeholder: placeholder(this.#host.screen.app.meta.displayName) };
  }

  async #remove(entry: string): Promise<void> {
    const kind = this.#kind;
    if (await this.#host.orders.ask(about(kind.removing, kind.nameOf(this.#host, entry))))
      await this.#run((server) => this.#kind.remove(server, entry), [], entry);
  }

  async #run(command: (server: Administration) => Promise<void>, added: readonly string[], removed?: string) {
    const { orders, scope } = this.#host;
    const done = await orders.run(async () => {
      await command(orders.server);
      if (scope.closed) return;
      const entries = [...this.#entries.filter((entry) => entry !== removed), ...added];
      this.#host.put(this.#kind.id === "bots" ? { bots: entries } : { transactions: entries });
    });
    // The command may have worked all the same, and the server's state doesn't tell its lists
    if (!done && !scope.closed) await this.#host.reload();
  }

  async #copy(): Promise<void> {
    const { e, widgets } = this.#host.screen;
    if (await copycleartext(this.#entries.join("\r\n"))) widgets.sitemessage(e("successcopied"));
  }
}
