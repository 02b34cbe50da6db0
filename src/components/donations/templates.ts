/** How the page for supporters looks: the invitation, then one step at a time in its place. */
import { personRow } from "../../cards/person-row";
import type { TemplateData } from "../../frame/screen";
import type { ShortForm } from "../../records/profiles";
import { html, icon, nothing, type Template } from "../../ui/html";
import { qrCode } from "../../ui/qr-code";
import type { Way } from "./ways";

export type Step =
  | { readonly name: "start" | "ways" }
  /** The screen waits for coins at an address of the exchange desk. */
  | { readonly name: "deposit"; readonly way: Way; readonly address: string; readonly isOver: boolean }
  | { readonly name: "fixed"; readonly way: Way; readonly address: string }
  /** `returns`: the way back leads to the same way of giving again. */
  | { readonly name: "thanks"; readonly way: Way; readonly returns: boolean };

export interface Data {
  readonly step: Step;
  readonly ways: readonly Way[];
  readonly supporters: readonly ShortForm[];
  readonly isBusy: boolean;
  readonly letter: Template | undefined;
  /** Missing where no letter reaches the makers. */
  readonly amount: Template | undefined;
  readonly on: {
    readonly start: () => void;
    readonly back: () => void;
    readonly choose: (way: Way) => void;
    readonly copy: (address: string) => void;
    readonly reactivate: () => void;
    readonly next: () => void;
    readonly tell: (event: Event) => void;
    readonly write: (event: Event) => void;
  };
}
type View = TemplateData<Data, "donations">;

export function index(view: View): Template {
  const { step } = view;
  const shown = "address" in step ? deposit(view, step) : { start: invitation, ways: choice, thanks }[step.name](view);
  return html`<div class="columns donations"><div class="column-main">${shown}</div></div>`;
}

function invitation({ app, e, on, supporters, ways }: View): Template {
  return html`
    <article class="card stack">
      <h1 class="page-title">${e("e13086")}</h1>
      <h2 class="section-title">${e("e13078")}</h2>
      <p>${e("e13079")} ${e("e13080")}</p>
      <p>${e("e13081")}</p>
      <h2 class="section-title">${e("e13082")}</h2>
      <ul>
        <li>${e("e13083")}</li>
        <li>${e("e13084")}</li>
        <li>${e("e13085")}</li>
      </ul>
      ${
        ways.length > 0
          ? html`<button class="button button-accent" @click=${on.start}>${icon("hand-coins")}${e("e13086")}</button>`
          : nothing
      }
    </article>
    ${
      supporters.length > 0
        ? html`<section class="card stack">
            <h2 class="section-title">${e("e13088")}</h2>
            <div class="list" role="list">${supporters.map((form) => personRow(form, { app, e }, ""))}</div>
          </section>`
        : nothing
    }
  `;
}

function choice(view: View): Template {
  const { e, isBusy, letter, on, ways } = view;
  const button = (way: Way) => html`
    <button
      class="button donations-way"
      ?disabled=${isBusy}
      aria-expanded=${way.leads === "letter" ? String(letter !== undefined) : nothing}
      @click=${() => on.choose(way)}
    >
      ${way.name}
    </button>
  `;
  return html`
    <section class="card stack" aria-busy=${String(isBusy)}>
      ${head(view, e("e13093"))}
      <div class="donations-ways">${ways.map(button)}</div>
      ${
        letter
          ? html`<form class="stack" novalidate @submit=${on.write}>
              <p>${e("supportFormTitle")}</p>
              ${letter}<button class="button button-strong" aria-busy=${isBusy ? "true" : nothing}>${e("send")}</button>
            </form>`
          : nothing
      }
    </section>
  `;
}

function deposit(view: View, step: Extract<Step, { readonly address: string }>): Template {
  const { e, on } = view;
  const isOver = step.name === "deposit" && step.isOver;
  return html`
    <section class="card stack">
      ${head(view, step.way.name)}
      ${
        isOver
          ? html`<p class="notice notice-bad" role="status">
              ${icon("clock")}<span>${e("e13075")}</span>
              <button class="button button-small" @click=${on.reactivate}>${e("reactivate")}</button>
            </p>`
          : html`<div class="donations-address">
              ${qrCode(step.address, e("wqrcode"))}
              <div class="stack">
                <p class="note">${e("e13076")}</p>
                <p class="code">${step.address}</p>
                <button class="button button-strong" @click=${() => on.copy(step.address)}>
                  ${icon("copy")}${e("wcopeaddress")}
                </button>
                ${step.name === "deposit" ? html`<p class="note" role="status">${e("donationsWaits")}</p>` : nothing}
              </div>
            </div>`
      }
      ${step.name === "deposit" ? html`<button class="button" @click=${on.next}>${e("next")}</button>` : nothing}
    </section>
  `;
}

function thanks(view: View): Template {
  const { amount, app, e, isBusy, on } = view;
  const { support } = app.meta;
  if (!amount)
    return html`
      <section class="card stack">
        ${head(view, e("thankyou"))}
        ${
          support
            ? html`<p>${e("e13089")}</p>
                <p>${e("e13091")} <a href="mailto:${support}">${support}</a></p>`
            : nothing
        }
      </section>
    `;
  return html`
    <form class="card stack" novalidate @submit=${on.tell}>
      ${head(view, e("thankyou"))}
      <p>${e("e13089")}</p>
      ${amount}
      <button class="button button-strong" aria-busy=${isBusy ? "true" : nothing}>${e("e13092")}</button>
    </form>
  `;
}

function head({ e, on }: View, title: string): Template {
  return html`
    <header class="row">
      <button class="icon-button back" type="button" aria-label="${e("back")}" @click=${on.back}>
        ${icon("arrow-left")}
      </button>
      <h1 class="section-title">${title}</h1>
    </header>
  `;
}
