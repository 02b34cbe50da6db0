/**
 * What the queue holds on this device, account by account, for those who want to know exactly. Nothing can be changed
 * here.
 */
import { pendingAct } from "../../cards/pending-act";
import { nModule } from "../../frame/module";
import type { OpeningOf, Screen, Started, TemplateData } from "../../frame/screen";
import type { Account } from "../../queue/account";
import type { Action } from "../../queue/action";
import { html, icon, nothing, type Template } from "../../ui/html";
import "./index.css";

interface Data {
  readonly accounts: readonly Account[];
  /** Whether the screen shows its name. A window has it above. */
  readonly hasTitle: boolean;
}

export default nModule("actions", { create: (screen) => new ActsOnDevice(screen), index });

class ActsOnDevice {
  readonly #screen: Screen<"actions">;
  #hasTitle = true;

  constructor(screen: Screen<"actions">) {
    this.#screen = screen;
  }

  get wnd() {
    return { header: "Actions" };
  }

  async getdata({ stands }: OpeningOf<"actions">): Promise<Data> {
    this.#hasTitle = stands === "page";
    const { Actions } = this.#screen.app;
    // Right after the start the queue hasn't read what is stored
    await Actions.prepare();
    return this.#data;
  }

  init({ draw, scope }: Started<"actions", Data>): void {
    const { Actions } = this.#screen.app;
    const follow = () => draw(this.#data);
    scope.own(Actions.on("change", follow));
    // Takes over what came while the screen was opening
    follow();
  }

  get #data(): Data {
    const rank = (account: Account) => (account.isCurrentAccount() ? 0 : account.isCurrentNetwork() ? 1 : 2);
    const accounts = [...this.#screen.app.Actions.getAccounts().values()];
    return { accounts: accounts.toSorted((one, other) => rank(one) - rank(other)), hasTitle: this.#hasTitle };
  }
}

function index({ accounts, hasTitle, app, e }: TemplateData<Data, "actions">): Template {
  const { mp } = app.platform;
  const act = (action: Action) => html`
    ${pendingAct(action, { e, app })}
    <dl class="act-details">
      <dt>Type</dt>
      <dd>${action.object.type}</dd>
      ${
        action.transaction
          ? html`<dt>Transaction</dt>
              <dd>${action.transaction}</dd>`
          : nothing
      }
      <dt>Inputs</dt>
      <dd>${listed(action.inputs)}</dd>
      <dt>Outputs</dt>
      <dd>${listed(action.outputs)}</dd>
      ${
        action.rejected === null
          ? nothing
          : html`<dt>Rejected</dt>
              <dd>${action.rejected}</dd>`
      }
      ${
        action.attempts > 0
          ? html`<dt>Attempts</dt>
              <dd>${action.attempts}</dd>`
          : nothing
      }
    </dl>
  `;
  const account = (one: Account) => {
    const { total, actual, tempbalance } = one.actualBalance();
    const { value, updated, willChange } = one.unspents;
    return html`
      <section class="card stack acts-of-account" aria-label="${one.address}">
        <h2>${one.address}${one.isCurrentNetwork() ? nothing : icon("globe-simple")}</h2>
        <p class="row">${one.getStatus()}${one.of(one.address) ? icon("key") : nothing}</p>
        <p>
          Balance: ${[total, actual, tempbalance].map((coins) => mp.coin(coins)).join(" / ")} ZELT
          ${willChange ? icon("clock") : nothing}
        </p>
        <p>
          Unspents:
          ${updated ? html`${value.length}, <time class="realtime" time="${updated.toISOString()}">${app.reltime(updated)}</time>` : "—"}
        </p>
        <div role="list">${one.getActions().map(act)}</div>
      </section>
    `;
  };
  return html`
    <div class="columns" lang="en">
      <section class="column-main stack">
        ${hasTitle ? html`<h1 class="page-title">Actions</h1>` : nothing}
        ${accounts.length > 0 ? accounts.map(account) : html`<p>No accounts registered</p>`}
      </section>
    </div>
  `;
}

function listed(entries: readonly unknown[]): Template | string {
  return entries.length > 0 ? html`<pre>${JSON.stringify(entries, null, 2)}</pre>` : "—";
}
