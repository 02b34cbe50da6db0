/** Where coins for an author go: their address to copy, or the way into the wallet. */
import { nameOf } from "../../cards/person";
import type { Application } from "../../frame/application";
import { copycleartext } from "../../page/clipboard";
import { html, icon, nothing } from "../../ui/html";

type App = Pick<Application, "localization" | "map" | "nav" | "sdk" | "widgets" | "zsdk">;

export function showAddress({ localization, map, nav, sdk, widgets, zsdk }: App, address: string): void {
  const { e } = localization;
  const author = zsdk.userInfo.get(address);
  const name = nameOf(zsdk.userInfo.getShortForm(address));
  const published = (author?.addresses ?? []).map(({ address: other }) => other);
  const copy = async (one: string) => {
    if (await copycleartext(one)) widgets.sitemessage(e("successfullycopiedaddress"));
  };
  const row = (one: string) => html`
    <li class="list-row">
      <code class="person-text" style="overflow-wrap: anywhere">${one}</code>
      <button
        class="icon-button"
        aria-label="${e("labelled", { label: e("copy"), value: one })}"
        @click=${() => void copy(one)}
      >
        ${icon("copy")}
      </button>
    </li>
  `;
  const send = () => {
    dialog.destroy();
    const essenseData = { action: "send", address, amount: 1 } as const;
    void sdk.user.stateAction(() => void nav.api.load({ id: "wallet", inWnd: true, essenseData }).catch(() => {}));
  };
  const dialog = widgets.dialog({
    class: "one donation",
    header: e("donateTo", name),
    btn1text: e("dcancel"),
    btn1kind: "plain",
    html: html`
      <ul class="list">
        ${[address, ...published.filter((one) => one && one !== address)].map(row)}
      </ul>
      ${map.wallet.missing ? nothing : html`<button class="button button-accent" @click=${send}>${e("sendcoins")}</button>`}
    `,
  });
}
