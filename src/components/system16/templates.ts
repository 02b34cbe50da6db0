/** The console around its panels: whose server this is, how it does, and what stands there while it is silent. */
import type { TemplateData, OpeningOf } from "../../frame/screen";
import type { Proxy16 } from "../../net/proxy";
import { words, type ServerReport } from "../../net/server-report";
import { html, icon, nothing, type Content, type Template } from "../../ui/html";
import { CONSOLE } from "./captions";
import { written, writtenSize } from "./panels/written";
import type { Watching } from "./watching";

export interface Data {
  readonly stands: OpeningOf["stands"];
  /** The list of proxies is known. */
  readonly isReady: boolean;
  readonly watching: Watching | undefined;
  /** The proxy that the application uses. */
  readonly used: Proxy16 | undefined;
  readonly on: Readonly<Record<"watch" | "use" | "again", (event: Event) => void>>;
}
type View = TemplateData<Data, "system16">;

export function index(view: View): Template {
  // The console's own words are English, whatever the language of the interface
  const shown = html`<div class="console" lang="en">${head(view)}${body(view)}</div>`;
  if (view.stands !== "page") return shown;
  return html`
    <div class="columns">
      <div class="column-main column-wide">
        <h1 class="visually-hidden">${view.e("rsystem")}</h1>
        ${shown}
      </div>
    </div>
  `;
}

/** A sign that a server answers or doesn't. The word beside it says the same. */
export function serverMark(isAway: boolean, isThere: boolean): Template {
  return html`<i class="server-sign ${isAway ? "away" : isThere ? "there" : ""}" aria-hidden="true"></i>`;
}

/**
 * The server's name, which stays above the console: no command is given without it in sight. On phones there is only
 * room for the name.
 */
function head(view: View): Content {
  const { watching } = view;
  if (!watching) return nothing;
  const { isSilent, proxy, report } = watching;
  const about = html`<span class="note">${notes(view, watching)}</span>`;
  return html`
    <header class="server-name">
      ${serverMark(isSilent, report !== undefined)}
      <div class="person-text">
        <h2><bdi>${words(proxy.get.name())}</bdi></h2>
        <div class="wide-only">${about}</div>
      </div>
      <div class="row wide-only">${choices(view, watching)}</div>
    </header>
    <div class="row touch-only">${about}${choices(view, watching)}</div>
  `;
}

function notes({ app, used }: View, { heardAt, isAdmin, isSilent, proxy, report }: Watching): string {
  const time = new Date(heardAt).toLocaleTimeString(app.localization.tag);
  const admins = report?.admins.length ?? 0;
  return [
    isAdmin && (admins > 1 ? CONSOLE.oneOf(admins) : CONSOLE.administrator),
    proxy === used ? CONSOLE.used : used && CONSOLE.usesOther(words(used.get.name())),
    heardAt > 0 && (isSilent ? CONSOLE.silentSince(time) : CONSOLE.asOf(time)),
  ]
    .filter(Boolean)
    .join(" · ");
}

function choices({ on, state, used }: View, { proxy, report }: Watching): Template {
  // Servers tell their state by themselves only to people who use them and are signed in. The page's own nodes tell it
  // to nobody
  const tellsItself = proxy.direct ? !proxy.localnodes : proxy === used && state === 1;
  const isStill = report !== undefined && !tellsItself;
  return html`
    ${isStill ? html`<button class="button button-small" @click=${on.again}>${CONSOLE.refresh}</button>` : nothing}
    <button class="button button-small" aria-haspopup="dialog" @click=${on.watch}>${CONSOLE.watchOther}</button>
    <button class="button button-small" aria-haspopup="dialog" @click=${on.use}>${CONSOLE.useOther}</button>
  `;
}

function body(view: View): Content {
  const { e, isReady, watching } = view;
  if (!watching) return isReady ? silent(view, CONSOLE.noProxy) : nothing;
  const { isSilent, proxy, report } = watching;
  if (!report)
    return isSilent
      ? silent(view, CONSOLE.later(words(proxy.get.name())))
      : html`<div class="console-waiting" role="status" aria-label=${e("loading")}>
          <div class="skeleton"></div>
          <div class="skeleton"></div>
          <div class="skeleton"></div>
        </div>`;
  return html`${figures(watching, report)}${missing(view, watching)}${watching.drawPanels()}`;
}

function silent({ on, watching }: View, why: string): Template {
  return html`
    <section class="card empty" role="alert">
      ${icon("wifi-slash")}
      <h3>${CONSOLE.silent}</h3>
      <p>${why}</p>
      <div class="row">
        ${watching ? html`<button class="button" @click=${on.again}>${CONSOLE.again}</button>` : nothing}
        <button class="button" aria-haspopup="dialog" @click=${on.use}>${CONSOLE.useOther}</button>
      </div>
    </section>
  `;
}

/** A notice if what stands here is old, or some of it is missing. */
function missing({ on }: View, { isSilent, isWhole, past, proxy }: Watching): Content {
  const name = words(proxy.get.name());
  let why = isWhole ? "" : CONSOLE.noSettings(name);
  if (past === "missing") why = CONSOLE.noPast(name);
  if (isSilent) why = CONSOLE.old(name);
  if (!why) return nothing;
  return html`
    <div class="notice ${isSilent ? "notice-bad" : ""}" role="status">
      ${icon(isSilent ? "wifi-slash" : "warning-circle")}
      <p>${why}</p>
      <button class="button button-small" @click=${on.again}>${CONSOLE.again}</button>
    </div>
  `;
}

/** The most important figures of a server. */
function figures({ orders }: Watching, report: ServerReport): Content {
  if (orders.server.kind === "gateway") return nothing;
  const { https, load, memory, nodes, sockets } = report;
  const forks = nodes?.nodes.items.filter(({ isOnFork }) => isOnFork).length ?? 0;
  const stat = (label: string, value: string, note: string) => html`
    <div class="stat">
      <span class="note">${label}</span
      ><strong class="number">${value}</strong>${note ? html`<span class="note">${note}</span>` : nothing}
    </div>
  `;
  return html`
    <section class="card figures" aria-label=${CONSOLE.now}>
      ${stat(CONSOLE.people, written(sockets.users), CONSOLE.connected)}
      ${stat(CONSOLE.rate, written(https.rate), CONSOLE.askers(written(https.askers)))}
      ${
        nodes
          ? stat(
              CONSOLE.nodes,
              CONSOLE.nodesOf(written(nodes.usable), written(nodes.count)),
              forks > 0 ? CONSOLE.onFork(written(forks)) : CONSOLE.usable,
            )
          : nothing
      }
      ${stat(CONSOLE.memory, writtenSize(memory), "")} ${stat(CONSOLE.load, written(load), CONSOLE.minute)}
    </section>
  `;
}
