/** The nodes that the watched server asks: how each is, which one the application uses, and which may join them. */
import { codeOf } from "../../../base/coded-error";
import { isHost } from "../../../base/hosts";
import type { PooledNode } from "../../../net/server-report";
import { askForm } from "../../../ui/forms/form-dialog";
import { number } from "../../../ui/forms/number-fields";
import { line } from "../../../ui/forms/text-fields";
import { html, icon, nothing, type Content, type Template } from "../../../ui/html";
import { placed } from "../../../ui/placed";
import { NODES } from "../captions";
import type { MakePanel, Panel, PanelHost } from "../panel";
import { about } from "./about";
import { WatchTable, type Row } from "./watch-table";
import { written, writtenShare, writtenTime } from "./written";
import "../../../ui/kit/desk.css";

export { ownNodePanel } from "./own-node";

export const nodesPanel: MakePanel = (host) => new NodesPanel(host);

const COLUMNS = [
  { label: NODES.node, width: "minmax(0, 2.4fr)" },
  { label: NODES.state, width: "minmax(0, 1.5fr)", kind: "state" },
  { label: NODES.block, width: "minmax(0, 1.3fr)", kind: "number" },
  { label: NODES.answer, width: "minmax(0, 1.4fr)", kind: "number" },
  { label: NODES.requests, width: "minmax(0, 1.2fr)", kind: "number" },
  { label: NODES.people, width: "minmax(0, 0.8fr)", kind: "number" },
  { label: NODES.share, width: "minmax(0, 1.1fr)", kind: "number" },
  { label: NODES.action, width: "5.5rem", kind: "action" },
] as const;
const PORT = 65_535;

class NodesPanel implements Panel {
  readonly #host: PanelHost;
  readonly #table: WatchTable;
  /** The form for a new node is open, or about to open. */
  #isAdding = false;

  constructor(host: PanelHost) {
    this.#host = host;
    this.#table = new WatchTable(NODES.nodes, COLUMNS, () => host.draw());
  }

  draw(): Content {
    const { chart, orders, record, screen } = this.#host;
    const { isAdmin, report } = record();
    const { candidates, count, nodes, usable } = report.nodes ?? {};
    if (!nodes || !candidates) return nothing;
    const used = this.#used;
    const fixed = screen.api.get.fixednode();
    const key = (node: PooledNode) => node.key;
    return html`
      <section class="stack" aria-label="${NODES.nodes}">
        <div class="desk-head">
          <h3>${NODES.nodes}</h3>
          <span class="note">${NODES.usable(written(usable ?? 0), written(count ?? 0))}</span>
          ${isAdmin ? this.#commands() : nothing}
        </div>
        ${fixed === undefined ? nothing : this.#fixed(fixed, nodes.items)}
        ${
          nodes.items.length + candidates.items.length === 0
            ? html`<p class="note">${NODES.none}</p>`
            : this.#table.draw(
                this.#table.group("nodes", {
                  some: nodes,
                  key,
                  isMarked: (node) => node.key === used || node.key === fixed || node.isOnFork,
                  row: (node) => this.#row(node, { isUsed: node.key === used, isFixed: node.key === fixed }),
                }),
                this.#table.group("candidates", {
                  caption: NODES.candidates,
                  some: candidates,
                  key,
                  row: (node) => this.#row(node, { isCandidate: true }),
                }),
              )
        }
        ${orders.server.kind === "gateway" ? nothing : chart("nodes")}
      </section>
    `;
  }

  /** The key of the node that the application uses. Only the application's own server has one. */
  get #used(): string | undefined {
    const { proxy } = this.#host.orders.server;
    if (this.#host.screen.api.get.current()?.id !== proxy.id) return undefined;
    return proxy.current?.key ?? proxy.localNodeProxy?.current?.key;
  }

  #commands(): Template {
    const { app, e } = this.#host.screen;
    return html`
      <div class="row push">
        <button class="button button-small" @click=${() => void this.#clear()}>${NODES.clear}</button>
        ${
          app.meta.apiproxy
            ? html`<button class="button button-small" @click=${() => void this.#add()}>
                ${icon("plus")}${e("e13044")}
              </button>`
            : nothing
        }
      </div>
    `;
  }

  #fixed(key: string, nodes: readonly PooledNode[]): Template {
    const node = nodes.find((one) => one.key === key);
    return html`
      <div class="notice">
        ${icon("map-pin")}
        <span>${named(NODES.fixed, node ? nameOf(node) : key)}</span>
        <button class="button button-small" @click=${() => this.#release()}>${NODES.release}</button>
      </div>
    `;
  }

  #row(
    node: PooledNode,
    { isUsed, isFixed, isCandidate }: { isUsed?: boolean; isFixed?: boolean; isCandidate?: boolean },
  ): Row {
    const { difference, ever, height, host, lately, penalty, port, probability, rating, socketPort, users } = node;
    const states = [
      isUsed && html`<span class="label label-accent">${NODES.inUse}</span>`,
      isFixed && html`<span class="label label-accent">${NODES.always}</span>`,
      stateOf(node, isCandidate),
      difference !== 0 && html`<span class="note">${NODES.difference(written(Math.abs(difference)))}</span>`,
      penalty > 0 && html`<span class="note">${NODES.penalty(written(penalty))}</span>`,
    ];
    return {
      isMarked: isUsed === true || isFixed === true,
      name: html`<strong class="clamp"><bdi>${nameOf(node)}</bdi></strong
        ><span class="note clamp"><bdi>${host}</bdi>:${port}${socketPort ? ` / ${socketPort}` : ""}</span>`,
      cells: [
        html`<span class="watch-states">${states.filter((state) => state !== false)}</span>`,
        only(height > 0, figure(written(height), node.version)),
        // Without a request there are no figures yet
        only(ever.count > 0, figure(writtenTime(lately.time || ever.time), NODES.usually(writtenTime(ever.time)))),
        only(ever.count > 0, figure(written(ever.count), NODES.fine(writtenShare(ever.success / ever.count)))),
        only(!isCandidate, figure(written(users))),
        only(
          !isCandidate,
          figure(writtenShare(probability), NODES.rating(written(rating < 100 ? rating : Math.round(rating)))),
        ),
        this.#action(node, isCandidate ? "admit" : isUsed ? (isFixed ? "release" : "keep") : "use"),
      ],
    };
  }

  #action(node: PooledNode, action: "admit" | "keep" | "release" | "use"): Content {
    // People can't choose a node that refuses, since another one would be asked in its place, nor a forked one: what
    // they post there exists nowhere else
    const isWell = node.isUsable && !node.isOnFork;
    if (action === "admit" ? !this.#host.record().isAdmin : action !== "release" && !isWell) return nothing;
    const act = { admit: this.#admit, keep: this.#keep, release: this.#release, use: this.#use }[action];
    return html`<button
      class="button button-small"
      aria-label="${NODES.named(NODES[action], nameOf(node))}"
      @click=${() => void act(node)}
    >
      ${NODES[action]}
    </button>`;
  }

  // ---------- Which node this application asks ----------

  readonly #release = (): void => {
    this.#host.screen.api.set.fixednode();
    this.#host.draw();
  };

  readonly #keep = async (node: PooledNode): Promise<void> => {
    const { orders, screen } = this.#host;
    if (!(await orders.ask(about(NODES.fix(screen.app.meta.displayName), nameOf(node))))) return;
    screen.api.set.fixednode(node.key);
    this.#host.draw();
  };

  readonly #use = async (node: PooledNode): Promise<void> => {
    const { orders, screen } = this.#host;
    if (!(await orders.ask(named((name) => screen.e("selectnode", name), nameOf(node))))) return;
    screen.api.set.fixednode();
    orders.server.proxy.changeNode({ key: node.key, host: node.host });
    screen.widgets.successCheck();
    this.#host.draw();
  };

  // ---------- Which nodes the server asks ----------

  readonly #admit = async (node: PooledNode): Promise<void> => {
    const { orders, screen } = this.#host;
    if (!(await orders.ask(about(NODES.admission, nameOf(node))))) return;
    const admit = () => orders.server.order("nodes/addfromtemp", { keynode: node.key });
    if (await orders.run(admit, { inItsWords: true })) screen.widgets.successCheck();
  };

  async #clear(): Promise<void> {
    const { orders } = this.#host;
    if (!(await orders.ask(NODES.clearing))) return;
    await orders.run(() => orders.server.order("nodes/clearnodesstats", {}), { inItsWords: true });
  }

  /**
   * Offers somebody's node to the network. The list of such nodes belongs to a server of its own, whichever is watched.
   */
  async #add(): Promise<void> {
    if (this.#isAdding) return;
    this.#isAdding = true;
    const { app, e, platform, sdk, user, widgets } = this.#host.screen;
    const { host = "", port = 0 } = app.meta.apiproxy ?? {};
    const registry = `${host}:${port}`;
    const owner = platform.api.clearname(platform.api.name(user.address.value)).trim() || "New";
    const node = await askForm(this.#host.screen, {
      header: e("e13044"),
      note: html`<p class="note">${NODES.addsTo(registry)}</p>`,
      accept: NODES.add,
      fields: () => ({
        host: line({
          label: e("nodehost"),
          placeholder: "0.0.0.0",
          required: true,
          check: (name) => (isHost(name) ? undefined : NODES.host),
        }),
        port: number({ label: e("e13063"), value: 38_081, least: 1, most: PORT, required: true }),
        ws: number({ label: e("e13064"), value: 8087, least: 1, most: PORT, required: true }),
        nodename: line({ label: e("e13065"), value: `${owner} node`, placeholder: e("e13066"), required: true }),
      }),
    }).finally(() => (this.#isAdding = false));
    if (!node) return;
    try {
      await sdk.sys.createproxy({ ...node, port: String(node.port), ws: String(node.ws) });
      widgets.successCheck();
    } catch (error) {
      const code = codeOf(error);
      if (code === "nodethere") widgets.sitemessage(NODES.known(registry));
      else if (code === "proxy" || code === "network") widgets.sitemessage(e("serverNoAnswer", registry));
      else platform.errorHandler(error);
    }
    await this.#host.reload();
  }
}

function nameOf({ host, key, name }: PooledNode): string {
  return name || host || key;
}

/** A sentence with a node's name in it. The name may be written in the other direction. */
function named(text: (name: string) => string, name: string): Template {
  return placed(text, name, html`<bdi>${name}</bdi>`);
}

function stateOf({ isOnFork, isUsable }: PooledNode, isCandidate = false): Template {
  if (isOnFork) return html`<span class="label label-bad">${NODES.fork}</span>`;
  if (isCandidate) return html`<span class="label">${NODES.candidate}</span>`;
  return isUsable
    ? html`<span class="label label-good">${NODES.ready}</span>`
    : html`<span class="label">${NODES.unusable}</span>`;
}

function figure(value: string, note = ""): Template {
  return html`${value}${note ? html`<span class="note">${note}</span>` : nothing}`;
}

function only(isThere: boolean, content: Template): Content {
  return isThere ? content : nothing;
}
