/**
 * Checks the network's video servers, for whoever can't see or upload videos. The makers get the result, too, if people
 * let them.
 */
import UAParser from "ua-parser-js";
import type { Scope } from "../../base/scope";
import { nModule } from "../../frame/module";
import type { OpeningOf, Screen, Started, TemplateData } from "../../frame/screen";
import { html, icon, nothing, type Content, type Template } from "../../ui/html";
import { checkServer, errorText, hasErrors, type ServerReport } from "./check";
import "../../ui/kit/figures.css";
import "../../ui/kit/progress.css";

interface Account {
  readonly gotAuth: boolean;
  readonly host: string;
  readonly error?: string;
}

interface Data {
  /** Each visit has one run. */
  readonly stage: "rests" | "runs" | "done" | "failed";
  readonly reports: ReadonlyMap<string, ServerReport>;
  readonly completed: number;
  readonly total: number;
  readonly account: Account | undefined;
  readonly problem: string;
  readonly about: string;
  readonly start: () => void;
}

export default nModule("diagnosticsPage", { create: (screen) => new ServerCheck(screen), index });

class ServerCheck {
  readonly #screen: Screen<"diagnosticsPage">;
  #scope: Scope | undefined;
  #stage: Data["stage"] = "rests";
  #reports = new Map<string, ServerReport>();
  #completed = 0;
  #total = 0;
  #account: Account | undefined;
  #problem = "";
  #draw = () => {};

  constructor(screen: Screen<"diagnosticsPage">) {
    this.#screen = screen;
  }

  getdata({ scope }: OpeningOf<"diagnosticsPage">): Data {
    this.#scope = scope;
    this.#stage = "rests";
    this.#reports = new Map();
    this.#completed = this.#total = 0;
    this.#account = undefined;
    this.#problem = "";
    return this.#data;
  }

  init({ draw }: Started<"diagnosticsPage", Data>): void {
    this.#draw = () => draw(this.#data);
  }

  async #run(): Promise<void> {
    if (this.#stage !== "rests") return;
    const { Logger, sdk, user } = this.#screen;
    const scope = this.#scope;
    const reports = this.#reports;
    const show = (stage: Data["stage"]) => {
      // Another visit has begun
      if (scope !== this.#scope) return;
      this.#stage = stage;
      this.#draw();
    };
    show("runs");
    try {
      const hosts = await sdk.peertubeHandler.allServers();
      this.#total = hosts.length;
      for (const host of hosts) reports.set(host, {});
      show("runs");
      await Promise.all(
        hosts.map(async (host) => {
          reports.set(host, await checkServer(sdk.peertubeHandler, host));
          this.#completed += 1;
          show("runs");
        }),
      );
      const account = user.getstate() === 1 ? await this.#enter() : undefined;
      this.#account = account;
      const payload = {
        result: JSON.stringify(Object.fromEntries(reports)),
        authResult: JSON.stringify(account ?? ""),
        agentStats: JSON.stringify(agent()),
        address: user.address.value || "Unauthorized user",
        timeZone: timeZone(),
      };
      Logger.error({ err: "DIAGNOSE_COMPLETED", code: 100, level: "diagnostics", payload });
      show("done");
    } catch (error) {
      const payload = errorText(error);
      this.#problem = payload;
      Logger.error({ err: "DIAGNOSE_UNREACHED_SERVERS", code: 101, level: "diagnostics", payload });
      show("failed");
    }
  }

  async #enter(): Promise<Account> {
    const { peertubeHandler } = this.#screen.sdk;
    try {
      const { host } = await peertubeHandler.me();
      return { gotAuth: true, host };
    } catch (error) {
      return { gotAuth: false, error: errorText(error), host: await peertubeHandler.active() };
    }
  }

  get #data(): Data {
    const { browser, os } = new UAParser().getResult();
    const system = [browser.name, browser.version, os.name, os.version].filter(Boolean).join(" ");
    return {
      stage: this.#stage,
      reports: this.#reports,
      completed: this.#completed,
      total: this.#total,
      account: this.#account,
      problem: this.#problem,
      about: `${system} · ${timeZone()}`,
      start: () => void this.#run(),
    };
  }
}

function agent() {
  const result = new UAParser().getResult();
  const { browser, cpu, device, engine, os } = result;
  return { browser, CPU: cpu, device, engine, OS: os, result };
}

function timeZone(): string {
  try {
    return Intl.DateTimeFormat().resolvedOptions().timeZone;
  } catch {
    return "Unable to identify";
  }
}

type View = TemplateData<Data, "diagnosticsPage">;

function index(view: View): Template {
  const { about, e, problem, stage, start } = view;
  return html`
    <div class="stack">
      <h1 class="page-title">${e("diagnosticsPage")}</h1>
      <section class="card stack">
        <p>${e("diagnose_about")}</p>
        <p class="note">${about}</p>
        <div class="row">
          <button class="button button-strong startDiagnoseButton" ?disabled=${stage !== "rests"} @click=${start}>
            ${e("startDiagnose")}
          </button>
        </div>
        ${stage === "runs" ? progress(view) : nothing}
        ${
          stage === "failed"
            ? html`<div class="notice" role="alert">
                ${icon("plugs")}
                <p>${e("diagnose_noList")} ${why(problem)}</p>
              </div>`
            : nothing
        }
      </section>
      ${stage === "done" ? results(view) : nothing}
    </div>
  `;
}

function progress({ completed, e, reports, total }: View): Template {
  const pending = [...reports].findLast(([, { finished }]) => !finished)?.[0];
  const done = total > 0 ? completed / total : 0;
  return html`
    <div class="stack" style="--gap: var(--space-2)" role="status">
      <span class="row">
        <span>${e("serversTestingProgress")}</span><strong class="push number">${completed}/${total}</strong>
      </span>
      <span
        class="progress"
        role="progressbar"
        aria-label="${e("serversTestingProgress")}"
        aria-valuenow="${Math.round(done * 100)}"
        style="--done: ${done}"
      ></span>
      ${pending ? html`<span class="note">${e("connectingTo")} <bdi>${pending}</bdi></span>` : nothing}
    </div>
  `;
}

/** Why a step failed. That nobody answered is said already. */
function why(error?: string): Content {
  return error && error !== "network" ? html`<span class="note">${error}</span>` : nothing;
}

function results({ account, e, reports }: View): Template {
  const sign = (isGood: boolean, words: string) =>
    html`<span class="label ${isGood ? "label-good" : "label-bad"}">
      ${icon(isGood ? "check-circle" : "warning-circle")}${words}
    </span>`;
  const row = ([host, report]: [string, ServerReport]) => {
    const { reachability, videos } = report;
    return html`
      <tr>
        <th scope="row"><bdi>${host}</bdi></th>
        <td>${sign(reachability?.reachable === true, reachability?.time ?? "")} ${why(reachability?.error)}</td>
        <td>
          ${
            reachability?.reachable
              ? videos
                ? html`${sign(videos.gotVideos, e(videos.gotVideos ? "diagnose_plays" : "diagnose_playsNot"))}
                  ${why(videos.error)}`
                : e("diagnose_noVideos")
              : "–"
          }
        </td>
      </tr>
    `;
  };
  const withErrors = [...reports.values()].filter(hasErrors).length;
  return html`
    <section class="card stack">
      <p role="status">${e("diagnose_result", { errors: withErrors, all: reports.size })}</p>
      ${
        account
          ? html`<p>
              ${sign(account.gotAuth, e(account.gotAuth ? "diagnose_in" : "diagnose_out"))} <bdi>${account.host}</bdi>
              ${why(account.error)}
            </p>`
          : nothing
      }
    </section>
    ${
      reports.size > 0
        ? html`<div class="table-frame" tabindex="0" role="region" aria-label="${e("diagnosticsPage")}">
            <table class="table">
              <thead>
                <tr>
                  <th scope="col">${e("videoServerName")}</th>
                  <th scope="col">${e("videoServerReachable")}</th>
                  <th scope="col">${e("videoServerVideo")}</th>
                </tr>
              </thead>
              <tbody>
                ${[...reports].map(row)}
              </tbody>
            </table>
          </div>`
        : nothing
    }
  `;
}
