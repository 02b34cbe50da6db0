/** Coins for an author: their address to copy, or the window that sends some. */
import { nameOf } from "../../cards/person";
import type { Application } from "../../frame/application";
import { copycleartext } from "../../page/clipboard";
import { html, icon } from "../../ui/html";

type App = Pick<Application, "localization" | "nav" | "sdk" | "widgets" | "zsdk">;

/** Asks how many, and sends them. */
export async function sendGift({ nav, sdk }: Pick<Application, "nav" | "sdk">, receiver: string): Promise<void> {
  const essenseData = { receiver, send: true, value: 1, min: 0.5, donatemode: true };
  await sdk.user.stateAction(() => void nav.api.load({ id: "donate", inWnd: true, essenseData }).catch(() => {}));
}

export function showAddress(app: App, address: string): void {
  const { localization, widgets, zsdk } = app;
  const { e } = localization;
  const author = zsdk.userInfo.get(address);
  const name = nameOf(zsdk.userInfo.getShortForm(address));
  const published = (author?.addresses ?? []).map(({ address: other }) => other);
  const copy = async (one: string) => {
    if (await copycleartext(one)) widgets.sitemessage(e("successfullycopiedaddress"));
  };
  const row = (one: string) => html`
    <li class="list-row">
      <code class="person-text" style="font-size: 0.8125rem; overflow-wrap: anywhere">${one}</code>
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
    void sendGift(app, address);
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
      <button class="button button-accent" @click=${send}>${e("sendcoins")}</button>
    `,
  });
}
