/** Shows the words, or the key, that open the signed-in account. Nothing of them is ever in an address, an attribute or a form. */
import { nModule } from "../../frame/module";
import type { OpeningOf, Screen, TemplateData } from "../../frame/screen";
import { copycleartext } from "../../page/clipboard";
import { html, icon, nothing, type Template } from "../../ui/html";
import { phraseOf } from "../../ui/phrase";
import type { WindowDescriptor } from "../../ui/widgets";

declare module "../../frame/load-record" {
  interface ScreenData {
    pkview: SecretOptions;
  }
}

export interface SecretOptions {
  /** It reminds people to save the words, and they can say that they have. */
  readonly showsavelabel?: boolean;
}

interface Data {
  readonly secret: string;
  readonly isReminder: boolean;
  readonly on: { copy(): void; saved(): void; close(): void };
}

export default nModule("pkview", { create: (screen) => new SecretWords(screen), index });

class SecretWords {
  readonly #screen: Screen<"pkview">;

  constructor(screen: Screen<"pkview">) {
    this.#screen = screen;
  }

  get wnd(): WindowDescriptor {
    return { class: "normalizedmobile", label: this.#screen.e("privatekey"), noButtons: true };
  }

  async getdata({ essenseData }: OpeningOf<"pkview">): Promise<Data> {
    const { close, e, sdk, user, widgets } = this.#screen;
    const secret = (await user.secret()) ?? "";
    return {
      secret,
      isReminder: essenseData.showsavelabel === true,
      on: {
        copy: () =>
          void copycleartext(secret).then((isCopied) => isCopied && widgets.sitemessage(e("successfullycopied"))),
        saved: () => {
          sdk.registrations.donotshowprivate();
          close();
        },
        close: () => close(),
      },
    };
  }
}

function index({ secret, isReminder, on, e }: TemplateData<Data, "pkview">): Template {
  if (!secret)
    return html`<div class="empty" role="alert">
      ${icon("lock-simple")}
      <p>${e("secretLocked")}</p>
    </div>`;
  const isPhrase = secret.trim().includes(" ");
  return html`
    <div class="stack" style="--gap: var(--space-4)">
      <div class="stack" style="--gap: var(--space-2)">
        <h1>${e(isPhrase ? "phraseTitle" : "keyTitle")}</h1>
        <p class="note">${e("phraseHint")}</p>
      </div>
      ${phraseOf(secret)}
      <button class="button" @click=${on.copy}>${icon("copy")}${e("copy")}</button>
      <p class="notice notice-accent">${icon("eye-slash")}<span>${e("phraseWarning")}</span></p>
      ${isReminder ? html`<button class="button button-strong" @click=${on.saved}>${e("e13142")}</button>` : nothing}
      <button class="button ${isReminder ? "button-plain" : "button-strong"}" @click=${on.close}>
        ${e(isReminder ? "e13262" : "close")}
      </button>
    </div>
  `;
}
