/**
 * Nodes that people keep themselves: the watched server's, for its administrators, and in the desktop's application the
 * one of this computer. Each stands under the name of its proxy: otherwise people would switch off the wrong one.
 */
import type { Proxy16 } from "../../../net/proxy";
import { words } from "../../../net/server-report";
import { rifticker } from "../../../page/ticker";
import { html, nothing, type Content } from "../../../ui/html";
import { draw } from "../../../ui/insert";
import { notReached } from "../../../ui/not-reached";
import { placed } from "../../../ui/placed";
import { NODES } from "../captions";
import type { MakePanel, Panel, PanelHost } from "../panel";

export const ownNodePanel: MakePanel = (host) => new OwnNodePanel(host);

class OwnNodePanel implements Panel {
  readonly #host: PanelHost;
  readonly #places = new Map<Proxy16, HTMLElement>();
  /** Places in which a node's screen stands, or is about to. */
  readonly #filled = new WeakSet<HTMLElement>();

  constructor(host: PanelHost) {
    this.#host = host;
  }

  draw(): Content {
    const { folding, orders } = this.#host;
    if (orders.server.kind === "gateway") return nothing;
    return this.#proxies.map((proxy) => {
      const name = words(proxy.get.name());
      const caption = placed(NODES.own, name, html`<bdi>${name}</bdi>`);
      return folding(`node ${proxy.direct ? "here" : "there"}`, caption, () => this.#place(proxy));
    });
  }

  get #proxies(): readonly Proxy16[] {
    const { orders, record, screen } = this.#host;
    const own = screen.app.electronview ? screen.api.get.direct() : undefined;
    const watched = record().isAdmin ? orders.server.proxy : undefined;
    return [...new Set([watched, own])].filter((proxy) => proxy !== undefined);
  }

  #place(proxy: Proxy16): HTMLElement {
    const place = this.#places.get(proxy) ?? document.createElement("div");
    this.#places.set(proxy, place);
    // If somebody has folded this part meanwhile, the screen in it has ended
    if (!place.isConnected) this.#filled.delete(place);
    if (!this.#filled.has(place)) rifticker.add(() => void this.#fill(place, proxy));
    return place;
  }

  async #fill(place: HTMLElement, proxy: Proxy16): Promise<void> {
    const { scope, screen } = this.#host;
    if (scope.closed || !place.isConnected || this.#filled.has(place)) return;
    this.#filled.add(place);
    try {
      const opened = await screen.embed("nodecontrol", place, { proxy });
      scope.own(() => opened.close());
    } catch {
      if (place.isConnected)
        draw(
          place,
          notReached(screen.e, () => this.#again(place, proxy)),
        );
    }
  }

  #again(place: HTMLElement, proxy: Proxy16): void {
    this.#filled.delete(place);
    void this.#fill(place, proxy);
  }
}
