/** How the wallet looks: the sum and the ways to use it, the task that somebody is at, then what has been paid. */
import { coinsOf, units } from "../../base/amounts";
import { nameOf } from "../../cards/person";
import type { TemplateData } from "../../frame/screen";
import { modesFor, sideLinks } from "../../platform/feeds/feed-links";
import type { Held } from "../../platform/money/one-payment";
import { paymentNews } from "../../platform/money/payment-news";
import type { KnownRequest } from "../../platform/money/payments.service";
import type { LabelKey } from "../../localization/texts";
import { html, icon, nothing, type Content, type Template } from "../../ui/html";
import type { IconName } from "../../ui/icon-names";
import { qrCode } from "../../ui/qr-code";
import { buyPanel, stakePanel } from "./getting";
import { LABELS, type Balance, type GroupId } from "./groups";
import type { Locking } from "./locking";
import { lockingPanel } from "./locking-templates";
import type { Receiving } from "./receiving";
import type { Planned, Sending } from "./sending";

export type Task = "send" | "receive" | "buy" | "stake" | "deal" | "lock";

interface AddressRow {
  readonly address: string;
  readonly coins: number;
}

interface PaidRequest extends KnownRequest {
  /** The nodes have lost the payment: it can be paid again. */
  readonly isLost: boolean;
}

export interface Data {
  readonly balances: readonly (Balance & { readonly id: GroupId; readonly name: string })[];
  /** US dollars for a coin; 0 where nobody knows. */
  readonly price: number;
  /** The coins have been looked at; before that a 0 would be a lie. */
  readonly isKnown: boolean;
  /** The sums may be old ones. */
  readonly isOffline: boolean;
  readonly account: AddressRow;
  readonly wallet: readonly AddressRow[];
  readonly earned: readonly (readonly [name: string, coins: number])[];
  /** Requests of other sites that were paid from this device. */
  readonly paid: readonly PaidRequest[];
  readonly isSimple: boolean;
  readonly isPage: boolean;
  readonly isFromLink: boolean;
  /** Coins can be bought on this device. */
  readonly canGet: boolean;
  readonly purchase: (() => Template) | undefined;
  readonly locking: Locking | undefined;
  readonly task: Task | undefined;
  readonly sending: Sending | undefined;
  readonly receiving: Receiving | undefined;
  readonly on: {
    turnTo(task: Task | undefined): void;
    scan(): void;
    copy(address: string): void;
    add(): void;
    open(request: KnownRequest): void;
    forget(hash: string): void;
  };
}
type View = TemplateData<Data, "wallet">;

export function index(view: View): Template {
  const { app, e, isPage, isSimple, task } = view;
  const doing = task ? { send, receive, buy: getting, stake: getting, deal: getting, lock }[task](view) : nothing;
  if (isSimple) return html`<div class="stack wallet">${doing}</div>`;
  const main = html`
    ${sum(view)} ${doing}
    <section class="card wallet-history"></section>
  `;
  const facts = html`${requests(view)}${earned(view)}`;
  const prices = app.zeltdisable ? nothing : html`<section class="card wallet-prices"></section>`;
  if (!isPage && app.mobileview) return html`<div class="stack wallet">${main}${addresses(view)}${facts}</div>`;
  if (!isPage)
    return html`
      <div class="stack wallet wallet-beside">
        <div class="stack">${main}</div>
        <div class="stack">${addresses(view, true)}${prices}${facts}</div>
      </div>
    `;
  return html`
    <div class="columns wallet">
      <div class="column-left">${sideLinks({ e, modes: modesFor(app), counts: app.sdk.newmaterials.storage })}</div>
      <div class="column-main">
        <h1 class="visually-hidden">${e("rwallet")}</h1>
        ${main}
        <div class="wallet-below stack">${addresses(view)}${facts}</div>
      </div>
      <aside class="column-right">${addresses(view, true)}${prices}${facts}</aside>
    </div>
  `;
}

// ---------- What there is ----------

/** Holds the place of a sum until the coins are known. Zeros would say that there are none. */
const NO_SUM = html`<span class="skeleton">${"\u00a0".repeat(15)}</span>`;

function sum({ app, balances, canGet, e, isKnown, isOffline, on, price, task }: View): Template {
  const { mp } = app.platform;
  const [total, ...groups] = balances;
  const { actual = 0, tempbalance = 0 } = total ?? {};
  // Their line is always there: the buttons below it don't move when the price comes
  const notes = [
    ...(isKnown && actual > 0 && price > 0 ? [e("walletWorth", mp.dollars(actual * price))] : []),
    ...(tempbalance > 0 ? [e("walletResting", mp.coin(tempbalance))] : []),
  ];
  const coins = (amount: number) => (isKnown ? mp.coin(amount) : NO_SUM);
  const button = (name: Task, sign: IconName, words: string) => html`
    <button
      class="button ${name === "send" ? "button-accent" : ""}"
      aria-pressed="${task === name}"
      @click=${() => on.turnTo(task === name ? undefined : name)}
    >
      ${icon(sign)}${words}
    </button>
  `;
  return html`
    <section class="card balance ink">
      <span class="note">${e("wbalance")}</span>
      <strong class="balance-sum amount"> ${coins(actual)} <small>ZELT</small> </strong>
      <span class="note">${notes.join(" · ") || "\u00a0"}</span>
      <ul class="balance-groups">
        ${groups.map((group) => ring(group, coins(group.actual)))}
      </ul>
      <div class="balance-buttons">
        ${button("send", "arrow-up-right", e("wsend"))} ${button("receive", "arrow-down-left", e("wrecieve"))}
        ${canGet ? [button("buy", "credit-card", e("buy")), button("stake", "stack", e("walletStake"))] : nothing}
        <button class="button balance-scan" title="${e("scanqrcode")}" @click=${on.scan}>
          ${icon("qr-code")}<span>${e("walletScan")}</span>
        </button>
      </div>
      ${isOffline ? html`<p class="notice" role="status">${icon("wifi-slash")}<span>${e("e13230")}</span></p>` : nothing}
    </section>
  `;
}

/** A ring that shows which part of the coins can be spent now. */
function ring({ name, actual, tempbalance }: Data["balances"][number], coins: Content): Template {
  const part = actual > 0 ? Math.max(0, 1 - tempbalance / actual) : 1;
  return html`<li style="--part: ${part}">
    <span class="balance-ring" aria-hidden="true"></span><span>${name}</span><strong class="amount">${coins}</strong>
  </li>`;
}

/** Where there is room the address can be scanned from the page; elsewhere "Receive" shows its code. */
function addresses({ account, app, e, isKnown, on, wallet }: View, hasRoom = false): Template {
  const toScan = html`
    ${qrCode(account.address, e("wqrcode"))}
    <p class="code">${account.address}</p>
    <button class="button button-wide" @click=${() => on.copy(account.address)}>${icon("copy")}${e("copy")}</button>
  `;
  const row = ({ address, coins }: AddressRow) => html`
    <li class="list-row">
      <span class="person-text">
        <span class="code">${address}</span
        ><span class="person-note">${isKnown ? app.platform.mp.coin(coins) : NO_SUM} ZELT</span>
      </span>
      <button
        class="icon-button"
        aria-label="${e("labelled", { label: e("wcopeaddress"), value: address })}"
        @click=${() => on.copy(address)}
      >
        ${icon("copy")}
      </button>
    </li>
  `;
  return html`
    <section class="card stack" style="--gap: var(--space-3)">
      <h2 class="section-title">${e("tacaddress")}</h2>
      ${
        hasRoom
          ? toScan
          : html`<ul class="list">
              ${row(account)}
            </ul>`
      }
      <details>
        <summary>${e("twalletaddresses")}</summary>
        <ul class="list">
          ${wallet.map(row)}
        </ul>
        <button class="button button-wide" @click=${on.add}>${icon("plus")}${e("waddaddress")}</button>
      </details>
    </section>
  `;
}

/** What shops and others have asked for and got. */
function requests({ app, e, on, paid }: View): Template | typeof nothing {
  if (paid.length === 0) return nothing;
  return html`
    <section class="card stack" style="--gap: var(--space-3)">
      <h2 class="section-title">${e("paymentsOnDevice")}</h2>
      <ul class="list">
        ${paid.map((request) => {
          const { customersend, hash, info, isLost, shipmentValue = 0, updated } = request;
          const name = info.store?.name || info.description || info.items[0]?.name || info.address;
          return html`<li class="list-row">
            <button class="person-text wallet-request" @click=${() => on.open(request)}>
              <span class="person-name"><span dir="auto">${name}</span></span>
              <span class="person-note"
                >${app.platform.mp.coin(coinsOf(info.value) + shipmentValue)} ZELT ·
                ${isLost ? html`<span class="label label-bad">${e("notPaid")}</span>` : updated?.toLocaleDateString(app.localization.tag, { dateStyle: "medium" })}
                ${info.c_url && !customersend && !isLost ? html`<span class="label">${e("tellSeller")}</span>` : nothing}</span
              >
            </button>
            <button
              class="icon-button"
              aria-label="${e("labelled", { label: e("remove"), value: name })}"
              @click=${() => on.forget(hash)}
            >
              ${icon("x")}
            </button>
          </li>`;
        })}
      </ul>
    </section>
  `;
}

function earned({ app, e, earned: figures }: View): Template | typeof nothing {
  if (figures.length === 0) return nothing;
  return html`
    <section class="card stack" style="--gap: var(--space-3)">
      <h2 class="section-title">${e("statsWallet")}</h2>
      <dl class="facts">
        ${figures.map(
          ([name, coins]) =>
            html`<dt>${name === "donations" ? e("walletDonations") : name}</dt>
              <dd class="amount">${app.platform.mp.coin(coins)}</dd>`,
        )}
      </dl>
    </section>
  `;
}

// ---------- Sending ----------

function send(view: View): Template | typeof nothing {
  const { e, isFromLink, sending } = view;
  if (!sending) return nothing;
  const { canSwap, form, isBusy, payment, plan, planned, swap } = sending;
  if (payment.outcome) return framed(view, result(view, sending, payment.outcome));
  if (planned) return framed(view, confirmation(view, sending, planned));
  return framed(
    view,
    html`
      ${isFromLink ? html`<p class="notice notice-accent">${icon("warning-circle")}<span>${e("walletFromLink")}</span></p>` : nothing}
      <form class="stack" @submit=${form.submit(() => void plan())}>
        ${form.draw("source", "reciever")}
        ${
          canSwap
            ? html`<button type="button" class="button" ?disabled=${isBusy} @click=${swap}>
                ${icon("repeat")}${e("walletSwap")}
              </button>`
            : nothing
        }
        ${form.draw("amount", "message")}
        <button class="button button-strong button-wide" aria-busy=${isBusy ? "true" : nothing}>${e("next")}</button>
      </form>
    `,
  );
}

/**
 * What has become of the payment. It names receiver and amount: after a reload somebody may think of another payment.
 */
function result({ app, e, zsdk }: View, { again, paid }: Sending, outcome: Held): Template {
  const { amount, own, receiver } = paid ?? {};
  const whom = own ? e(LABELS[own]) : receiver && nameOf(zsdk.userInfo.getShortForm(receiver));
  return html`
    ${
      whom && amount
        ? html`<p class="wallet-paid">
            <strong dir="auto">${e("paymentsTo", whom)}</strong>
            <span class="amount">${app.platform.mp.coin(coinsOf(amount), { precision: 8 })} ZELT</span>
          </p>`
        : nothing
    }
    ${paymentNews(outcome, { app, e, again })}
  `;
}

function confirmation({ app, e, zsdk }: View, sending: Sending, planned: Planned): Template {
  const { amount, message, own, receiver, source } = planned;
  const { isBusy, payment } = sending;
  const { fee, isWorkedOut, problem } = payment;
  const coins = (total: number) => `${app.platform.mp.coin(coinsOf(units(total)), { precision: 8 })} ZELT`;
  const isOnTop = sending.feeMode !== "include";
  const withFee = (total: (fee: number) => number) => (fee === undefined ? "—" : coins(total(fee)));
  const { name } = zsdk.userInfo.getShortForm(receiver);
  const mode = (value: "exclude" | "include", words: string) => html`
    <label class="segment">
      <input
        type="radio"
        name="fees"
        ?checked=${(value === "exclude") === isOnTop}
        @change=${() => void sending.plan(value)}
      />${words}
    </label>
  `;
  const plan = `plan-${sending.id}`;
  return html`
    <dl class="facts wallet-plan" id=${plan}>
      <dt>${e("wsreciever")}</dt>
      <dd>
        ${own ? e(LABELS[own]) : name ? html`<strong>${name}</strong>` : nothing}<span class="code">${receiver}</span>
      </dd>
      <dt>${e("wsource")}</dt>
      <dd>${e(LABELS[source])}</dd>
      ${
        message
          ? html`<dt>${e("wdmessage")}</dt>
              <dd dir="auto">${message}</dd>`
          : nothing
      }
      <dt>${e("wsamount")}</dt>
      <dd class="amount">${isOnTop ? coins(amount) : withFee((taken) => Math.max(0, amount - taken))}</dd>
      <dt>${e("wsfees")}</dt>
      <dd class="amount">${withFee((taken) => taken)}</dd>
      <dt><strong>${e("walletLeaves")}</strong></dt>
      <dd class="amount"><strong>${isOnTop ? withFee((taken) => amount + taken) : coins(amount)}</strong></dd>
    </dl>
    <fieldset class="field" deliberate>
      <legend class="field-label">${e("wstrfees")}</legend>
      <span class="segments wallet-fees" @click=${(event: Event) => isBusy && event.preventDefault()}
        >${mode("exclude", e("wssenderpay"))}${mode("include", e("wsrecieverpay"))}</span
      >
    </fieldset>
    ${problem ? html`<p class="notice notice-bad" role="alert">${icon("warning-circle")}<span>${problem}</span></p>` : nothing}
    <div class="row">
      <button class="button" ?disabled=${isBusy} @click=${sending.back}>${e("back")}</button>
      ${
        isWorkedOut || isBusy
          ? html`<button
              class="button button-accent push"
              aria-describedby=${plan}
              aria-busy=${isBusy ? "true" : nothing}
              @click=${() => void sending.send()}
            >
              ${icon("arrow-up-right")}${e("wssendb")}
            </button>`
          : html`<button class="button push" ?disabled=${isBusy} @click=${() => void sending.plan()}>
              ${e("tryagain")}
            </button>`
      }
    </div>
  `;
}

function lock(view: View): Template | typeof nothing {
  return view.locking ? framed(view, lockingPanel(view.app, view.locking)) : nothing;
}

// ---------- Getting coins ----------

function receive(view: View): Template | typeof nothing {
  const { e, on, receiving } = view;
  if (!receiving) return nothing;
  const { address, canLink, code, form, share } = receiving;
  const shown = html`
    ${form.draw("deposit")}
    <div class="wallet-receive">
      ${address ? qrCode(code || address, e("wqrcode")) : html`<span class="skeleton wallet-code"></span>`}
      <div class="stack">
        <p class="code">${address}</p>
        <button class="button button-strong" ?disabled=${!address} @click=${() => on.copy(address)}>
          ${icon("copy")}${e("wcopeaddress")}
        </button>
        <details>
          <summary>${e("wcreatelink")}</summary>
          <div class="stack">
            ${form.draw("amount", "message")}
            <button class="button" ?disabled=${!canLink} @click=${() => void share()}>
              ${icon("link-simple")}${e("wdgetlink")}
            </button>
          </div>
        </details>
      </div>
    </div>
  `;
  return framed(view, shown);
}

export const TITLES = {
  send: "sendcoins",
  receive: "wrecieve",
  buy: "buylogo",
  stake: "stakelogo",
  deal: "e13209",
  lock: "object_htls",
} as const satisfies Readonly<Record<Task, LabelKey>>;

/** Ways to come by coins. */
function getting(view: View): Template | typeof nothing {
  const { account, app, e, on, purchase, task } = view;
  const about = { app, e, address: account.address, copy: on.copy };
  if (task === "deal") return framed(view, purchase?.() ?? html`<span class="spinner"></span>`);
  const panel = task === "buy" ? buyPanel(about) : stakePanel(about);
  return panel === nothing ? html`<p class="note">${e("zeltdisabledisclaimer")}</p>` : framed(view, panel);
}

function framed({ e, isSimple, on, task: present = "send" }: View, content: Template): Template {
  const close = html`
    <div class="row">
      <h2 class="section-title">${e(TITLES[present])}</h2>
      <button class="icon-button push" aria-label="${e("close")}" @click=${() => on.turnTo(undefined)}>
        ${icon("x")}
      </button>
    </div>
  `;
  return html`<section
    class="${isSimple ? "" : "card"} stack wallet-task"
    tabindex="-1"
    aria-label="${e(TITLES[present])}"
  >
    ${isSimple ? nothing : close}${content}
  </section>`;
}
