/**
 * Figures about the push messages that the watched server sends. Only its administrators get them, and only when
 * somebody asks.
 */
import { splitHref } from "../../../frame/href";
import type { NamedFigure } from "../../../net/administration";
import { html, nothing, type Content, type Template } from "../../../ui/html";
import { SERVICES } from "../captions";
import type { MakePanel, Panel, PanelHost } from "../panel";
import "../../../ui/kit/desk.css";
import "./push.css";

export const pushPanel: MakePanel = (host) => new PushPanel(host);

class PushPanel implements Panel {
  readonly #host: PanelHost;
  #state: "new" | "asked" | "silent" | readonly NamedFigure[] = "new";

  constructor(host: PanelHost) {
    this.#host = host;
  }

  draw(): Content {
    const { orders, record } = this.#host;
    if (!record().isAdmin || orders.server.kind === "gateway") return nothing;
    if (this.#state === "new") void this.#ask();
    return html`
      <section class="card stack" aria-label="${SERVICES.push}">
        <div class="desk-head">
          <h3>${SERVICES.push}</h3>
          <button
            class="button button-small push"
            aria-busy=${this.#state === "asked" ? "true" : nothing}
            @click=${() => this.#state !== "asked" && void this.#ask()}
          >
            ${SERVICES.again}
          </button>
        </div>
        ${this.#figures()}
      </section>
    `;
  }

  async #ask(): Promise<void> {
    const { draw, orders, scope } = this.#host;
    this.#state = "asked";
    draw();
    this.#state = await orders.server.pushFigures().catch(() => "silent" as const);
    if (!scope.closed) draw();
  }

  #figures(): Content {
    const state = this.#state;
    if (state === "silent")
      return html`<p class="note" role="alert">${SERVICES.silent(this.#host.orders.server.name)}</p>`;
    if (typeof state === "string") return html`<span class="spinner" role="status"></span>`;
    if (state.length === 0) return html`<p class="note">${SERVICES.noFigures}</p>`;
    return html`
      <dl class="push-figures">
        ${state.map(
          ({ name, value }) =>
            html`<div>
              <dt><bdi>${name}</bdi></dt>
              <dd class="number">${this.#value(value)}</dd>
            </div>`,
        )}
      </dl>
    `;
  }

  #value(value: string): Template {
    const href = this.#ownHref(value);
    return href ? html`<a href="${href}"><bdi>${value}</bdi></a>` : html`<bdi>${value}</bdi>`;
  }

  /**
   * The page of ours that a server names; nothing for any other, since a server could name anything. Some write it with
   * a scheme and no site: "https://post?s=…".
   */
  #ownHref(value: string): string | undefined {
    const { app, nav } = this.#host.screen;
    const href = (nav.ownLinks.inApp(value) ?? value).replaceAll("https://", "");
    return href !== value && Object.hasOwn(app.map, splitHref(href).path) ? href : undefined;
  }
}
