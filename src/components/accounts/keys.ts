/**
 * What opens an account of this device, and the question before one is removed. Keys are shown on purpose only, and
 * never stand in an attribute.
 */
import { nameOf } from "../../cards/person";
import type { Screen } from "../../frame/screen";
import { keysPairFromPrivate } from "../../identity/keys";
import { copycleartext } from "../../page/clipboard";
import { hasUnsent } from "../../platform/posts/unsent";
import { memberOf } from "../../platform/session/account-pack";
import { html, icon, nothing, type Template } from "../../ui/html";
import { phraseOf } from "../../ui/phrase";
import "../../ui/kit/money.css";

type Shown = Pick<Screen, "e" | "sdk" | "settings" | "widgets" | "zsdk">;

/** Shows the account's words, if it has some, and its key in both forms. */
export async function showKeys({ e, sdk, widgets }: Shown, address: string): Promise<void> {
  const secret = await sdk.pool.dumpKey(address);
  const pair = await keysPairFromPrivate(secret);
  if (!pair) throw new TypeError("What the pool answers opens its account");
  const { digits, phrase } = memberOf(pair, secret);
  const copy = async (text: string) => {
    if (await copycleartext(text)) widgets.sitemessage(e("successcopied"));
  };
  const line = (label: string, text: string): Template => html`
    <div class="person">
      <span class="person-text"><span class="note">${label}</span><span class="code">${text}</span></span>
      <button
        class="icon-button"
        aria-label="${e("labelled", { label: e("copy"), value: label })}"
        title="${e("copy")}"
        @click=${() => void copy(text)}
      >
        ${icon("copy")}
      </button>
    </div>
  `;
  widgets.dialog({
    class: "one",
    header: e("privatekey"),
    html: html`
      <div class="stack account-keys">
        <p class="notice notice-accent">${icon("warning")}<span>${e("keyWarning")}</span></p>
        ${
          phrase
            ? html`${phraseOf(phrase)}
                <button class="button" @click=${() => void copy(phrase)}>${icon("copy")}${e("copyWords")}</button>`
            : nothing
        }
        <div class="stack">
          ${line(e("address"), address)}${line(e("privatekey"), digits)}${line("Wif", pair.toWIF())}
        </div>
      </div>
    `,
    btn1text: e("close"),
  });
}

/**
 * Asks before an account is removed. Somebody who has never written down what opens it would lose it: they can still do
 * that here. What they haven't sent goes with the account.
 */
export async function askToRemove(screen: Shown, address: string): Promise<boolean> {
  const { e, sdk, settings, widgets, zsdk } = screen;
  const options = { btn1text: e("remove"), btn1kind: "danger", btn2text: e("dcancel") } as const;
  const isUnsaved = sdk.registrations.showprivate(address);
  const isUnsent = hasUnsent(settings, address);
  const header = e("removeaddress");
  const name = nameOf(zsdk.userInfo.getShortForm(address));
  if (!isUnsaved && !isUnsent) return widgets.ask(html`<bdi>${name}</bdi>`, { ...options, header });
  // What a PIN guards is shown only behind it
  const canSee = isUnsaved && !(await sdk.pinlock.ifSet((lock) => lock.guards(address)));
  const see = () => void showKeys(screen, address).catch(() => widgets.sitemessage(e("errorreload")));
  const question = html`
    <div class="stack account-keys">
      ${isUnsaved ? html`<p>${e("removeUnsaved")}</p>` : nothing}
      ${canSee ? html`<button class="button" @click=${see}>${icon("key")}${e("seeprivatekey")}</button>` : nothing}
      ${isUnsent ? html`<p><bdi>${name}</bdi>: ${e("signoutUnsent")}</p>` : nothing}
    </div>
  `;
  return widgets.ask(question, { ...options, header });
}
