/** The watched server itself: whether it listens, its upkeep, its settings and who administers it. */
import { html, nothing, type Content, type Template } from "../../../ui/html";
import { SERVER } from "../captions";
import type { MakePanel, PanelHost } from "../panel";
import { Administrators } from "./administrators";
import { SettingsEditor } from "./settings";
import { written } from "./written";
import "./server.css";

const UPKEEP = [
  { path: "clearcache", name: SERVER.clearCache, question: SERVER.clearingCache },
  { path: "clearrmt", name: SERVER.clearRmt, question: SERVER.clearingRmt },
  { path: "clearlogs", name: SERVER.clearLogs, question: SERVER.clearingLogs },
  { path: "heapdump", name: SERVER.heapDump, question: SERVER.dumpingHeap },
  { path: "closeallwss", name: SERVER.closeSockets, question: SERVER.closingSockets },
] as const;

export const serverPanel: MakePanel = (host) => {
  const settings = new SettingsEditor(host);
  const administrators = new Administrators(host);
  return {
    draw() {
      if (host.orders.server.kind === "gateway") return nothing;
      const { isAdmin } = host.record();
      return html`
        <div class="server-panel">
          ${status(host)}
          <div class="server-columns">
            ${settings.draw()}
            <div class="server-side">${administrators.draw()} ${isAdmin ? upkeep(host) : nothing}</div>
          </div>
        </div>
      `;
    },
  };
};

function status(panels: PanelHost): Content {
  const { orders } = panels;
  const { https, sockets } = panels.record().report;
  const { host, port, wss } = orders.server.proxy;
  const place = (number: number) => (orders.server.kind === "server" ? `${host}:${number}` : "");
  return html`
    <section class="card stack" aria-label="${SERVER.web}">
      <h3>${SERVER.web}</h3>
      <div class="server-doors">
        ${door(SERVER.https, https.isListening, place(port), SERVER.rate(written(https.rate)))}
        ${door(SERVER.sockets, sockets.isListening, place(wss), SERVER.connected(written(sockets.connections)))}
      </div>
      ${panels.chart("server")}
    </section>
  `;
}

function door(name: string, listens: boolean, place: string, use: string): Template {
  return html`
    <div class="server-door">
      <span>
        <strong>${name}</strong>
        <span class="note"><bdi>${place}</bdi></span>
      </span>
      <span class="label ${listens ? "label-good" : "label-bad"}">${listens ? SERVER.listens : SERVER.silent}</span>
      <span class="note">${listens ? use : nothing}</span>
    </div>
  `;
}

function upkeep({ orders, screen }: PanelHost): Template {
  const order = async ({ path, question }: (typeof UPKEEP)[number]) => {
    if (!(await orders.ask(question))) return;
    // Nothing else on the page would tell that it is done
    if (await orders.run(() => orders.server.order(path, { data: {} }))) screen.widgets.successCheck();
  };
  return html`
    <section class="card stack" aria-label="${SERVER.upkeep}">
      <h3 class="section-title">${SERVER.upkeep}</h3>
      <div class="row server-acts">
        ${UPKEEP.map(
          (one) => html`<button class="button button-small" @click=${() => void order(one)}>${one.name}</button>`,
        )}
      </div>
      <p class="note">${SERVER.asksFirst}</p>
    </section>
  `;
}
