/** What visitors see who come through somebody's invitation to a chat: who invites them, and the two ways in. */
import { nModule, notShown } from "../../frame/module";
import { person } from "../../cards/person";
import type { OpeningOf, Screen, Started, TemplateData } from "../../frame/screen";
import { html, icon, nothing, type Template } from "../../ui/html";
import type { PopoverOptions, WindowDescriptor } from "../../ui/widgets";
import "./index.css";

interface Data {
  /** The address of the person who invites. */
  readonly inviting: string | undefined;
  readonly cancel: () => void;
}

export default nModule("welcome", { create: (screen) => new Welcome(screen), index });

class Welcome {
  readonly #screen: Screen<"welcome">;
  #show = () => {};

  constructor(screen: Screen<"welcome">) {
    this.#screen = screen;
  }

  get wnd(): WindowDescriptor {
    return { class: "normalizedmobile", label: this.#screen.e("welcome"), noButtons: true };
  }

  readonly tooltip: Partial<PopoverOptions> = { position: "bottom" };

  async getdata({ state }: OpeningOf<"welcome">): Promise<Data> {
    const { platform, redirect, sdk } = this.#screen;
    if (state === 1) {
      await redirect("index");
      throw notShown();
    }
    // If their profile can't be loaded, the address says who invites
    const { connectWith } = platform.matrixchat;
    if (connectWith) await sdk.users.get([connectWith], true).catch(() => undefined);
    return this.#data;
  }

  init({ draw }: Started<"welcome", Data>): void {
    this.#show = () => draw(this.#data);
  }

  get #data(): Data {
    return { inviting: this.#screen.platform.matrixchat.connectWith || undefined, cancel: this.#cancel };
  }

  readonly #cancel = (): void => {
    this.#screen.platform.matrixchat.connectWith = undefined;
    this.#show();
  };
}

function index({ app, e, inviting, cancel, zsdk }: TemplateData<Data, "welcome">): Template {
  return html`
    <div class="whole-page welcome stack">
      <div class="stack" style="--gap: var(--space-2)">
        <h1>${e("welcometotessarine")}</h1>
        <p class="note">${e("welcomecaption1")}</p>
      </div>
      ${inviting ? invitation(inviting) : nothing}
      <a class="button button-strong button-wide" href="registration">${e("signupmenu")}</a>
      <a class="button button-wide" href="authorization">${e("signinmenu")}</a>
    </div>
  `;

  function invitation(address: string): Template {
    const way = html`<button class="icon-button" aria-label="${e("dcancel")}" @click=${cancel}>${icon("x")}</button>`;
    return html`<div class="card invitation">
      ${person(zsdk.userInfo.getShortForm(address), { app, e }, e("invitesToChat"), way)}
    </div>`;
  }
}
