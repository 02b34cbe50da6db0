/** How the network's settings look: who carries requests, then Tor, then what has gone which way. */
import { live } from "lit-html/directives/live.js";
import { formatBytes } from "../../base/table-text";
import type { OpeningOf, TemplateData } from "../../frame/screen";
import type { Administration } from "../../net/administration";
import type { TorMode } from "../../net/wire/administration";
import type { NetworkStats } from "../../platform/session/broadcaster";
import { html, icon, nothing, type Template } from "../../ui/html";
import type { TorSettings } from "./tor-settings";

export interface Data {
  readonly stands: OpeningOf["stands"];
  /** Missing on phones, which reach the network by themselves. */
  readonly proxy: { readonly kind: Administration["kind"]; readonly name: string } | undefined;
  readonly mayChange: boolean;
  readonly isDesktop: boolean;
  /** What this computer's Tor says of itself. */
  readonly torInfo: string;
  /** Missing where Tor can't be set. */
  readonly settings: TorSettings | undefined;
  /** Changes that wait until somebody saves them. */
  readonly changes: Partial<TorSettings>;
  readonly stats: NetworkStats | undefined;
  /** The last request was just now. */
  readonly isNow: boolean;
  readonly on: {
    changeProxy(): void;
    change(change: Partial<TorSettings>): void;
    drop(key: keyof TorSettings): void;
    discard(): void;
    save(): void;
  };
}
type View = TemplateData<Data, "transportsmanagement">;

const MODES: readonly TorMode[] = ["neveruse", "auto", "always"];
const NAMES = { torenabled3: "torusing_useTor", useSnowFlake2: "torusing_useSnowflakeBridge" } as const;

export function index(view: View): Template {
  const { e, isDesktop, proxy, settings, stands } = view;
  const isPage = stands === "page";
  const sections = html`
    ${proxy ? choice(view, proxy) : nothing} ${settings ? tor(view, settings) : nothing}
    ${
      isDesktop && proxy?.kind !== "computer"
        ? html`<section class="card stack" aria-labelledby="transport-tor">
            <h2 class="section-title" id="transport-tor">${e("torusing_settings")}</h2>
            <p class="note">${e("torusing_disclaimer")}</p>
          </section>`
        : nothing
    }
    ${statistics(view)}
  `;
  return isPage
    ? html`<div class="columns">
        <div class="column-main stack">
          <h1 class="page-title">${e("torusing_Networking")}</h1>
          ${sections}
        </div>
      </div>`
    : html`<div class="stack">${sections}</div>`;
}

function choice({ e, mayChange, on }: View, { kind, name }: NonNullable<Data["proxy"]>): Template {
  const names = {
    server: "torusing_notdirectProxy",
    computer: "torusing_directProxy",
    gateway: "localNodeProxy",
  } as const;
  const change = kind === "server" ? "torusing_changenotdirectProxy" : "torusing_changedirectProxy";
  return html`
    <section class="card stack" style="--gap: var(--space-3)" aria-labelledby="transport-proxy">
      <h2 class="section-title" id="transport-proxy">${e("torusing_proxyCaption")}</h2>
      <p class="person-text">
        <strong>${e(names[kind])}</strong>${kind === "server" ? html`<bdi class="note">${name}</bdi>` : nothing}
      </p>
      ${
        mayChange
          ? html`<div class="row"><button class="button" @click=${on.changeProxy}>${e(change)}</button></div>`
          : nothing
      }
    </section>
  `;
}

function tor({ changes, e, on, torInfo }: View, settings: TorSettings): Template {
  const chosen = { ...settings, ...changes };
  const waiting = (Object.keys(NAMES) as (keyof TorSettings)[]).filter((key) => key in changes);
  return html`
    <section class="card stack settings-group" aria-labelledby="transport-tor">
      <h2 class="section-title" id="transport-tor">${e("torusing_settings")}</h2>
      ${torInfo ? html`<p class="note">${torInfo}</p>` : nothing}
      <fieldset class="field setting">
        <legend class="visually-hidden">${e(NAMES.torenabled3)}</legend>
        <span aria-hidden="true">${e(NAMES.torenabled3)}</span>
        <span class="segments">
          ${MODES.map(
            (mode) =>
              html`<label class="segment">
                <input
                  type="radio"
                  name="transport-tor-mode"
                  .checked=${live(mode === chosen.torenabled3)}
                  @change=${() => on.change({ torenabled3: mode })}
                />${e(`torusing_${mode}`)}
              </label>`,
          )}
        </span>
      </fieldset>
      <div class="list">
        <label class="choice list-row">
          <span>${e(NAMES.useSnowFlake2)}</span>
          <input
            class="switch"
            type="checkbox"
            role="switch"
            .checked=${live(chosen.useSnowFlake2)}
            @change=${({ currentTarget }: Event) =>
              on.change({ useSnowFlake2: (currentTarget as HTMLInputElement).checked })}
          />
        </label>
      </div>
      ${
        waiting.length > 0
          ? html`
              <div class="row">
                ${waiting.map(
                  (key) => html`
                    <span class="tag">
                      ${e(NAMES[key])}
                      <button
                        class="icon-button"
                        aria-label="${e("settings_discard")}: ${e(NAMES[key])}"
                        @click=${() => on.drop(key)}
                      >
                        ${icon("x", "small")}
                      </button>
                    </span>
                  `,
                )}
              </div>
              <div class="row">
                <button class="button button-strong" @click=${on.save}>${e("save")}</button>
                <button class="button button-plain" @click=${on.discard}>${e("settings_discard")}</button>
              </div>
            `
          : nothing
      }
    </section>
  `;
}

function statistics({ app, e, isNow, stats }: View): Template {
  const { bytesLength = 0, status, torUsed = false, totalStats } = stats ?? {};
  const now = (byTor: boolean) => (isNow && torUsed === byTor ? bytesLength : 0);
  const figure = (label: string, bytes: number, hasFailed = false) => html`
    <div class="stat">
      <span class="note">${label}</span>
      <strong class="number">${formatBytes(bytes, 2, app.localization.tag)}</strong>
      ${hasFailed ? html`<span class="label label-bad">${icon("warning-circle")}${e("error")}</span>` : nothing}
    </div>
  `;
  const hasFailed = (byTor: boolean) => isNow && status === "failed" && torUsed === byTor;
  return html`
    <section class="card stack" aria-labelledby="transport-stats">
      <h2 class="section-title" id="transport-stats">${e("torusing_stats")}</h2>
      <div class="transport-figures">
        ${figure(e("torusing_stat_currentbytesLength"), now(false), hasFailed(false))}
        ${figure(e("torusing_stat_torbytesLength"), now(true), hasFailed(true))}
        ${figure(e("torusing_stat_directBytes"), totalStats?.directBytes ?? 0)}
        ${figure(e("torusing_stat_totalTorBytes"), totalStats?.totalTorBytes ?? 0)}
      </div>
    </section>
  `;
}
