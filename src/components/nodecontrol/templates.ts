/** How the node's screen looks: what the node is doing first, then its wallet, then all that is rarely changed. */
import type { OpeningOf, TemplateData } from "../../frame/screen";
import type { ServerReport, ServerSettings } from "../../net/administration";
import type { OwnNodeReport } from "../../net/server-report";
import { html, icon, nothing, type Content, type Template } from "../../ui/html";
import { notReached } from "../../ui/not-reached";

export type Work =
  | "install"
  | "break"
  | "update"
  | "remove"
  | "switch"
  | "binPath"
  | "ndataPath"
  | "paths"
  | "check"
  | "export"
  | "import"
  | "deposit"
  | "withdraw";

export interface Data {
  readonly stands: OpeningOf["stands"];
  /** The name of the proxy; missing if there is none whose node could be shown. */
  readonly server: string | undefined;
  readonly isSilent: boolean;
  readonly report: ServerReport | undefined;
  readonly settings: ServerSettings | undefined;
  readonly isManager: boolean;
  /** Hours until the node knows the whole chain. */
  readonly hoursLeft: number | undefined;
  readonly works: ReadonlySet<Work>;
  readonly on: {
    learn(): void;
    look(): void;
    install(): void;
    breakOff(): void;
    update(): void;
    remove(withData: boolean): void;
    switch(event: Event): void;
    choosePath(path: "binPath" | "ndataPath"): void;
    setUsualPaths(): void;
    check(): void;
    export(): void;
    import(): void;
    deposit(): void;
    withdraw(): void;
  };
}
type View = TemplateData<Data, "nodecontrol">;

/** What a computer needs to run a node. */
const NEEDS = { memory: 5, disk: 50, speed: 10 };

export function index(view: View): Template {
  const { app, e, isManager, isSilent, on, report, server, stands } = view;
  const isDesktop = app.shell.kind === "desktop";
  const why = isDesktop ? ({ why: "e13108", isCard: true } as const) : ({ isCard: true } as const);
  const sections = html`
    ${introduction(view)} ${isSilent || (isDesktop && server === undefined) ? notReached(e, on.look, why) : nothing}
    ${server !== undefined && !report && !isSilent ? waiting(view) : nothing}
    ${
      isDesktop || isManager || (server !== undefined && !report)
        ? nothing
        : html`<section class="stack" aria-label="${e("easyNode_e10001")}">
            <p class="note">${e("e13107")}</p>
            <div class="node-downloads"></div>
          </section>`
    }
    ${
      isManager && report
        ? html`<div class="stack" role="group" aria-label="${e("easyNode_e10002")}">
            ${management(view, report.ownNode)}
          </div>`
        : nothing
    }
  `;
  return stands === "page"
    ? html`<div class="columns">
        <div class="column-main stack">
          <h1 class="page-title">${e("easyNode_e10000")}</h1>
          ${sections}
        </div>
      </div>`
    : html`<div class="stack">${sections}</div>`;
}

function introduction({ e, isManager, on, report, server, settings }: View): Template {
  const node = isManager ? report?.ownNode : undefined;
  return html`
    <header class="card node-head">
      <span class="system-sign">${icon("hard-drives")}</span>
      <div class="person-text">
        <h2>${e("easyNode_e10002")} ${node?.isInstalled ? stateLabel(e, node, settings) : nothing}</h2>
        ${server === undefined ? nothing : html`<bdi class="note">${server}</bdi>`}
      </div>
      <button class="button button-plain button-small push" @click=${on.learn}>${e("easyNode_learnZelt")}</button>
      ${node?.isInstalled ? nothing : html`<p>${e("nodeAbout")}</p>`}
    </header>
  `;
}

function stateLabel(e: View["e"], { doing }: OwnNodeReport, settings: ServerSettings | undefined): Content {
  if (doing || !settings) return nothing;
  return settings.node.isOn
    ? html`<span class="label label-good">${e("easyNode_e10031")}</span>`
    : html`<span class="label">${e("nodeIsOff")}</span>`;
}

function waiting({ e }: View): Template {
  return html`<p class="card row" role="status"><span class="spinner"></span>${e("easyNode_e10003")}</p>`;
}

function management(view: View, node: OwnNodeReport | undefined): Content {
  const { e, works } = view;
  if (!node) return html`<p class="card">${e("easyNode_e10007")}</p>`;
  const { doing } = node;
  const isInstalling = doing === "install" || (works.has("install") && !node.isInstalled);
  if (isInstalling) return progress(view, node, e("easyNode_e10004"), true);
  if (doing) return progress(view, node, e(doing === "remove" ? "easyNode_e10005" : "easyNode_e10003"));
  if (!node.isInstalled) return installation(view);
  return html`${state(view, node)} ${wallet(view, node)} ${configuration(view, node)}`;
}

function progress({ e, on, works }: View, node: OwnNodeReport, words: string, mayEnd = false): Template {
  return html`
    <section class="card stack" style="--gap: var(--space-3)" aria-label="${words}">
      <p class="row" role="status"><span class="spinner"></span>${words}</p>
      ${bar(words, node.progress)}
      ${
        mayEnd
          ? html`<div class="row">
              <button class="button" aria-busy=${busy(works, "break")} @click=${on.breakOff}>
                ${e("nodeStopInstall")}
              </button>
            </div>`
          : nothing
      }
    </section>
  `;
}

function installation({ app, e, on }: View): Template {
  const write = (number: number) => number.toLocaleString(app.localization.tag);
  return html`
    <section class="card stack">
      <h3>${e("easyNode_e10006")}</h3>
      <ul class="node-needs">
        <li>${icon("check")}${write(NEEDS.memory)} ${e("easyNode_e10056")}</li>
        <li>${icon("check")}${write(NEEDS.disk)} ${e("easyNode_e10058")}</li>
        <li>${icon("check")}${write(NEEDS.speed)} ${e("easyNode_e10059")}</li>
        <li>${icon("check")}${e("easyNode_e10060")}</li>
      </ul>
      <div class="row">
        <button class="button button-strong" @click=${on.install}>
          ${icon("download-simple")}${e("easyNode_e10001")}
        </button>
      </div>
    </section>
  `;
}

function state({ app, e, hoursLeft, on, settings, works }: View, { state: present, time }: OwnNodeReport): Template {
  const { blockHash, chain, goal, height, status, version } = present;
  const write = (number: number) => number.toLocaleString(app.localization.tag);
  const fact = (label: string, value: Content) =>
    value
      ? html`<dt>${label}</dt>
          <dd>${value}</dd>`
      : nothing;
  const isLearning = height > 0 && height < goal;
  return html`
    <section class="card stack">
      <div class="row">
        <h3>${e("easyNode_e10021")}</h3>
        <button
          class="icon-button push"
          aria-label="${e("refresh")}"
          title="${e("refresh")}"
          aria-busy=${busy(works, "check")}
          @click=${on.check}
        >
          ${icon("arrows-clockwise")}
        </button>
      </div>
      ${
        isLearning
          ? html`<div class="stack" style="--gap: var(--space-2)">
              <span class="row">
                <span>${e("easyNode_e10008")}</span>
                <strong class="push number">${write(height)} / ${write(goal)}</strong>
              </span>
              ${bar(e("easyNode_e10008"), height / goal)}
              ${
                hoursLeft === undefined
                  ? nothing
                  : html`<span class="note">
                      ${hoursLeft < 1 ? e("easyNode_e10036") : e("easyNode_e10037", Math.round(hoursLeft))}
                    </span>`
              }
            </div>`
          : nothing
      }
      ${
        time === 0 || (settings?.node.isOn && !version)
          ? html`<p class="note">${e("easyNode_e10022")}</p>`
          : html`<dl class="facts">
              ${fact(e("easyNode_e10034"), html`<bdi>${status}</bdi>`)} ${fact(e("easyNode_e10032"), version)}
              ${fact(e("easyNode_e10033"), chain)} ${fact(e("easyNode_e10035"), height > 0 ? write(height) : "")}
              ${fact(e("easyNode_e10038"), blockHash && html`<span class="note">${blockHash}</span>`)}
            </dl>`
      }
    </section>
  `;
}

function wallet(view: View, node: OwnNodeReport): Content {
  const { app, e, on, works } = view;
  const { staking, wallet: own } = node;
  const coins = (label: string, value: number) => html`
    <div class="stat">
      <span class="note">${label}</span>
      <strong class="amount">${app.platform.mp.coin(value)} <small>ZELT</small></strong>
    </div>
  `;
  return html`
    ${
      own
        ? html`<section class="card stack">
            <h3>${e("easyNode_e10020")}</h3>
            <div class="figures">
              ${coins(e("easyNode_e10025"), own.balance)}
              ${own.staked > 0 ? coins(e("easyNode_e10023"), own.staked) : nothing}
            </div>
            ${
              own.unconfirmed > 0
                ? html`<p class="note">${e("walletOnTheWay", app.platform.mp.coin(own.unconfirmed))}</p>`
                : nothing
            }
            <div class="row">
              <button class="button" aria-busy=${busy(works, "deposit")} @click=${on.deposit}>
                ${icon("arrow-down-left")}${e("easyNode_e10027")}
              </button>
              <button class="button" aria-busy=${busy(works, "withdraw")} @click=${on.withdraw}>
                ${icon("arrow-up-right")}${e("easyNode_e10028")}
              </button>
            </div>
            <p class="note">${e("easyNode_e10065")}</p>
            <div class="row">
              <button class="button button-small" aria-busy=${busy(works, "export")} @click=${on.export}>
                ${e("easyNode_e10029")}
              </button>
              <button class="button button-small" aria-busy=${busy(works, "import")} @click=${on.import}>
                ${e("easyNode_e10030")}
              </button>
            </div>
          </section>`
        : nothing
    }
    ${staking ? stakingPart(view, staking) : nothing}
  `;
}

function stakingPart({ app, e }: View, { hours, isActive }: NonNullable<OwnNodeReport["staking"]>): Template {
  const isLong = hours >= 48;
  const span = new Intl.NumberFormat(app.localization.tag, {
    style: "unit",
    unit: isLong ? "day" : "hour",
    unitDisplay: "long",
    maximumFractionDigits: 0,
  }).format(Math.max(1, isLong ? hours / 24 : hours));
  return html`
    <section class="card stack" style="--gap: var(--space-2)">
      <h3>
        ${e("easyNode_e10023")}
        ${isActive ? html`<span class="label label-good">${e("easyNode_e10031")}</span>` : nothing}
      </h3>
      ${
        isActive
          ? hours > 0
            ? html`<p><span class="note">${e("nodeNextReward")}:</span> ${span}</p>`
            : nothing
          : html`<p class="note">${e("easyNode_e10024")}</p>`
      }
    </section>
  `;
}

function configuration({ e, on, settings, works }: View, { hasUpdate, state: { version } }: OwnNodeReport): Template {
  const row = (label: string, value: Content, control: Content) => html`
    <div class="setting">
      <span>${label}${value ? html`<span class="note node-path"><bdi>${value}</bdi></span>` : nothing}</span>${control}
    </div>
  `;
  const path = (name: "binPath" | "ndataPath", label: string) =>
    row(
      label,
      settings?.node[name] ?? "",
      html`<button
        class="icon-button"
        aria-label="${label}"
        aria-busy=${busy(works, name)}
        @click=${() => on.choosePath(name)}
      >
        ${icon("folder-open")}
      </button>`,
    );
  return html`
    <details class="card node-fold" open>
      <summary>
        <h3>${e("easyNode_e10009")}</h3>
        ${icon("caret-down")}
      </summary>
      <div class="stack" style="--gap: var(--space-3)">
        ${row(
          e("easyNode_e10010"),
          "",
          // Until the settings are known "no" would only be a guess
          settings
            ? html`<button
                class="button button-small"
                aria-haspopup="menu"
                aria-busy=${busy(works, "switch")}
                @click=${on.switch}
              >
                ${e(settings.node.isOn ? "yes" : "no")}${icon("caret-down", "small")}
              </button>`
            : nothing,
        )}
        ${path("binPath", e("easyNode_e10011"))} ${path("ndataPath", e("easyNode_e10012"))}
        ${row(
          e("easyNode_e10013"),
          "",
          html`<button class="button button-small" @click=${on.setUsualPaths}>${e("easyNode_e10014")}</button>`,
        )}
        ${row(
          e("easyNode_e10032"),
          version,
          hasUpdate
            ? html`<button class="button button-small" @click=${on.update}>${e("easyNode_e10015")}</button>`
            : html`<span class="note">${e("easyNode_e10016")}</span>`,
        )}
      </div>
    </details>
    <details class="card node-fold">
      <summary>
        <h3>${e("easyNode_e10017")}</h3>
        ${icon("caret-down")}
      </summary>
      <div class="row">
        <button class="button button-danger" @click=${() => on.remove(false)}>${e("easyNode_e10018")}</button>
        <button class="button button-danger" @click=${() => on.remove(true)}>${e("easyNode_e10019")}</button>
      </div>
    </details>
  `;
}

function bar(label: string, done: number): Template {
  return html`<span
    class="progress"
    role="progressbar"
    aria-label="${label}"
    aria-valuenow="${Math.round(done * 100)}"
    style="--done: ${done}"
  ></span>`;
}

function busy(works: ReadonlySet<Work>, work: Work): "true" | typeof nothing {
  return works.has(work) ? "true" : nothing;
}
