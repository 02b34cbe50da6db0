/** Invites people to run a node: what that is, what it brings, and where to get it. */
import { nModule } from "../../frame/module";
import type { OpeningOf, Screen, Started, TemplateData } from "../../frame/screen";
import type { QuestionGroup } from "../../localization/questions";
import { rewarded } from "../../platform/money/prices";
import { buildsOf, type BuildGroup } from "../../platform/session/builds";
import { download } from "../../platform/session/releases";
import { answers } from "../../ui/answers";
import { html, icon, nothing, type Template } from "../../ui/html";
import { notReached } from "../../ui/not-reached";
import { RunningFigures } from "../../ui/running-figures";
import type { WindowDescriptor } from "../../ui/widgets";
import { coinsIn, LEAST } from "./amount";
import "../../ui/kit/fields.css";
import "../../ui/kit/figures.css";
import "./index.css";

declare module "../../frame/load-record" {
  interface ScreenData {
    easynode: { readonly key?: BuildGroup };
  }
}

type Period = "now" | "6m" | "1y";

interface Data {
  readonly isPage: boolean;
  readonly groups: readonly QuestionGroup[];
  readonly amount: string;
  readonly isTooLittle: boolean;
  readonly figures: Readonly<Record<Period, number>>;
  readonly on: {
    readonly type: (event: Event) => void;
    readonly again: () => void;
    /** Missing if the configuration names no node. */
    readonly get: (() => void) | undefined;
  };
}
type View = TemplateData<Data, "easynode">;

const DAYS: Readonly<Record<Period, number>> = { now: 0, "6m": 182.5, "1y": 365 };
/** Stands in the field until somebody writes. As its own value nobody takes it for typed words. */
const BEGIN = "1000";

export default nModule("easynode", { create: (screen) => new EasyNode(screen), index });

class EasyNode {
  readonly #screen: Screen<"easynode">;
  #isPage = false;
  #key: BuildGroup = "ui";
  #groups: readonly QuestionGroup[] = [];
  #amount = BEGIN;
  #hasPost = false;
  #figures = this.#makeFigures();
  #draw = () => {};

  constructor(screen: Screen<"easynode">) {
    this.#screen = screen;
  }

  get wnd(): WindowDescriptor {
    return { class: "normalizedmobile maxheight", label: this.#screen.e("stakingEarn"), noButtons: true };
  }

  async getdata({ essenseData: { key = "ui" }, scope, stands }: OpeningOf<"easynode">): Promise<Data> {
    this.#key = key;
    this.#isPage = stands === "page";
    this.#amount = BEGIN;
    this.#hasPost = false;
    const figures = (this.#figures = this.#makeFigures());
    scope.own(() => figures.stop());
    await this.#ask();
    return this.#data;
  }

  init({ draw, el, scope }: Started<"easynode", Data>): void {
    this.#draw = () => draw(this.#data);
    this.#figures.run();
    void this.#showPost(el);
    scope.register(this.#screen.iclbks, "mainstacking", () => {
      void this.#showPost(el);
      if (this.#groups.length === 0) void this.#ask().then(() => this.#draw());
    });
  }

  async #ask(): Promise<void> {
    const { localization, sdk } = this.#screen;
    // French readers get the English questions here, as they always have
    this.#groups = await sdk.faqLangs.buying(localization.key === "fr" ? "en" : localization.key);
  }

  async #showPost(el: HTMLElement): Promise<void> {
    const { app, platform } = this.#screen;
    const place = el.querySelector<HTMLElement>(".node-post");
    if (!place || !app.meta.nodePost || this.#hasPost) return;
    this.#hasPost = true;
    await platform.papi.post(app.meta.nodePost, place).catch(() => (this.#hasPost = false));
  }

  #makeFigures() {
    const target = (period: Period) => rewarded(coinsIn(this.#amount, this.#screen.localization.tag), DAYS[period]);
    return new RunningFigures({ now: 0, "6m": 0, "1y": 0 }, target, () => this.#draw());
  }

  get #data(): Data {
    const { app, restart } = this.#screen;
    const source = buildsOf(app, this.#key)["windows"]?.github;
    return {
      isPage: this.#isPage,
      groups: this.#groups,
      amount: this.#amount,
      isTooLittle: coinsIn(this.#amount, this.#screen.localization.tag) === 0 && !/^[\s0.,]*$/.test(this.#amount),
      figures: this.#figures.shown,
      on: {
        type: ({ target }) => {
          this.#amount = (target as HTMLInputElement).value;
          this.#figures.run();
        },
        again: () => void restart(),
        get: source && (() => void download(this.#screen, source, (name) => name === source.name)),
      },
    };
  }
}

function index(view: View): Template {
  const { app, e, groups, isPage, on } = view;
  const page = html`
    <div class="stack" style="--gap: var(--space-6)">
      <header class="stack">
        <h1 class="page-title">${e("easyNode_e2000")}</h1>
        <p>${e("easyNode_e2001")}</p>
        <p>${e("easyNode_e2002")}</p>
        <div class="row">
          ${
            on.get
              ? html`<button class="button button-strong start" @click=${on.get}>
                  ${icon("download-simple")}${e("downloadNode")}
                </button>`
              : nothing
          }
          <a class="button button-plain" href="applications">${e("getApplication")}</a>
        </div>
      </header>
      ${calculator(view)} ${groups.length > 0 ? html`<div>${answers(groups)}</div>` : notReached(e, on.again)}
      ${app.meta.nodePost ? html`<div class="node-post"></div>` : nothing}
    </div>
  `;
  return isPage ? html`<div class="columns"><div class="column-main">${page}</div></div>` : page;
}

function calculator({ amount, app, e, figures, isTooLittle, on }: View): Template {
  const labels = { now: e("stakingNow"), "6m": e("staking6m"), "1y": e("staking1y") };
  return html`
    <section class="card stack" aria-labelledby="node-calculator">
      <h2 class="section-title" id="node-calculator">${e("stakingTitle")}</h2>
      <div class="field">
        <label class="field-label" for="node-amount">${e("stakingAmount")}</label>
        <input
          class="input"
          id="node-amount"
          inputmode="decimal"
          autocomplete="off"
          value=${BEGIN}
          .value=${amount}
          aria-invalid=${isTooLittle ? "true" : nothing}
          aria-describedby=${isTooLittle ? "node-too-little" : nothing}
          @input=${on.type}
        />
        ${
          isTooLittle
            ? html`<span class="field-error" id="node-too-little" role="alert">
                ${icon("warning-circle")}${e("minZelt", LEAST)}
              </span>`
            : nothing
        }
      </div>
      <dl class="node-figures">
        ${(["now", "6m", "1y"] as const).map(
          (period) => html`
            <div class="stat">
              <dt class="note">${labels[period]}</dt>
              <dd class="amount">${app.platform.mp.coin(Number(figures[period].toFixed(8)))}</dd>
            </div>
          `,
        )}
      </dl>
      <p class="note">${e("nodeAssumes")}</p>
    </section>
  `;
}
