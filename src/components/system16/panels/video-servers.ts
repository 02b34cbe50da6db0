/** The video servers behind the watched server: how each answers, and what it has to do. */
import { waitPromise } from "../../../base/wait";
import type { VideoServerReport } from "../../../net/server-report";
import { html, icon, nothing, type Content, type Template } from "../../../ui/html";
import { SERVICES } from "../captions";
import type { MakePanel, Panel, PanelHost } from "../panel";
import { WatchTable, type Row } from "./watch-table";
import { written, writtenSize, writtenTime } from "./written";
import "../../../ui/kit/desk.css";
import "../../../ui/kit/open-row.css";
import "./video-servers.css";

export const videoServersPanel: MakePanel = (host) => new VideoServersPanel(host);

const COLUMNS = [
  { label: SERVICES.server, width: "minmax(0, 2.6fr)" },
  { label: SERVICES.state, width: "minmax(0, 1.3fr)", kind: "state" },
  { label: SERVICES.answer, width: "minmax(0, 1fr)", kind: "number" },
  { label: SERVICES.requests, width: "minmax(0, 1.2fr)", kind: "number" },
  { label: SERVICES.rate, width: "minmax(0, 1fr)", kind: "number" },
  { label: SERVICES.rating, width: "minmax(0, 1fr)", kind: "number" },
] as const;
/** Milliseconds until the proxy's part for videos knows its servers again after a restart. */
const RESTART = 4000;

class VideoServersPanel implements Panel {
  readonly #host: PanelHost;
  readonly #table: WatchTable;
  /** Hosts of servers whose work is shown. They stay open whatever comes with the next report. */
  readonly #open = new Set<string>();

  constructor(host: PanelHost) {
    this.#host = host;
    this.#table = new WatchTable(SERVICES.videoServers, COLUMNS, () => host.draw());
  }

  draw(): Content {
    const { chart, orders, record } = this.#host;
    const { isAdmin, report } = record();
    const { videoServers } = report;
    if (!videoServers) return nothing;
    const isGateway = orders.server.kind === "gateway";
    return html`
      <section class="stack" aria-label="${SERVICES.videoServers}">
        <div class="desk-head">
          <h3>${SERVICES.videoServers}</h3>
          ${
            isAdmin && !isGateway
              ? html`<button class="button button-small push" @click=${() => void this.#restart()}>
                  ${SERVICES.restart}
                </button>`
              : nothing
          }
        </div>
        ${
          videoServers.items.length === 0
            ? html`<p class="note">${SERVICES.noVideoServers}</p>`
            : this.#table.draw(
                this.#table.group("servers", {
                  some: videoServers,
                  key: ({ host }) => host,
                  row: (server) => this.#row(server),
                }),
              )
        }
        ${isGateway ? nothing : chart("peertube")}
      </section>
    `;
  }

  #row(server: VideoServerReport): Row {
    const { ever, host, ip, isArchive, isUsable, lately, rating } = server;
    const isOpen = this.#open.has(host);
    return {
      name: html`<button class="open-row video-server" aria-expanded="${isOpen}" @click=${() => this.#toggle(host)}>
        ${icon("caret-right")}<span
          ><strong class="clamp"><bdi>${host}</bdi></strong
          >${ip ? html`<span class="note clamp"><bdi>${ip}</bdi></span>` : nothing}</span
        >
      </button>`,
      cells: [
        html`<span class="watch-states"
          ><span class="label ${isUsable ? "label-good" : "label-bad"}"
            >${isUsable ? SERVICES.ready : SERVICES.unusable}</span
          >${isArchive ? html`<span class="label">${SERVICES.archive}</span>` : nothing}</span
        >`,
        writtenTime(lately.time || ever.time),
        html`${written(ever.count)}<span class="note">${SERVICES.succeeded(written(ever.success))}</span
          ><span class="note">${SERVICES.failed(written(ever.failed))}</span>`,
        written(lately.rate || ever.rate),
        written(rating),
      ],
      below: isOpen ? work(server) : nothing,
    };
  }

  #toggle(host: string): void {
    if (!this.#open.delete(host)) this.#open.add(host);
    this.#host.draw();
  }

  async #restart(): Promise<void> {
    const { orders } = this.#host;
    if (!(await orders.ask(SERVICES.restarting))) return;
    const restart = async () => {
      try {
        await orders.server.order("peertube/restart", { data: {} });
      } finally {
        await waitPromise(RESTART);
      }
    };
    await orders.run(restart, { isLong: true });
  }
}

/** What a video server is busy with, and what room it has left. */
function work({ copies, imports, space, streams, transcoding }: VideoServerReport): Template {
  const parts = [
    [SERVICES.streams, [[SERVICES.active, written(streams)]]],
    [SERVICES.imports, jobs(imports)],
    [SERVICES.transcoding, jobs(transcoding)],
    [
      SERVICES.copies,
      [
        [SERVICES.size, writtenSize(copies.size)],
        [SERVICES.used, writtenSize(copies.used)],
        [SERVICES.films, written(copies.films)],
        [SERVICES.files, written(copies.files)],
      ],
    ],
    [
      SERVICES.disk,
      [
        [SERVICES.free, writtenSize(space.free)],
        [SERVICES.size, writtenSize(space.size)],
      ],
    ],
  ] as const;
  return html`
    <div class="video-server-work">
      ${parts.map(
        ([caption, figures]) => html`
          <div class="stack" role="group" aria-label="${caption}">
            <strong>${caption}</strong>
            <dl>
              ${figures.map(
                ([name, figure]) =>
                  html`<div>
                    <dt>${name}</dt>
                    <dd class="number">${figure}</dd>
                  </div>`,
              )}
            </dl>
          </div>
        `,
      )}
    </div>
  `;
}

function jobs({ failed, waiting }: VideoServerReport["imports"]) {
  return [
    [SERVICES.waiting, written(waiting)],
    [SERVICES.failures, written(failed)],
  ] as const;
}
