/** What the signed-in account may still do today, how the network sees it, and what would give it more. Part of the account's own pages. */
import { nModule } from "../../frame/module";
import type { OpeningOf, Screen, Started } from "../../frame/screen";
import { html } from "../../ui/html";
import type { PopoverOptions, WindowDescriptor } from "../../ui/widgets";
import { index, type Data } from "./templates";
import "../../ui/kit/figures.css";
import "./index.css";

export default nModule("ustate", { create: (screen) => new AccountState(screen), index });

class AccountState {
  readonly #screen: Screen<"ustate">;
  #isWindow = false;
  #standing: Data["standing"] = {};
  #shortage: Data["shortage"];
  #show = () => {};

  constructor(screen: Screen<"ustate">) {
    this.#screen = screen;
  }

  get wnd(): WindowDescriptor {
    return { class: "normalizedmobile", header: this.#screen.e("sreps"), noButtons: true };
  }

  readonly tooltip: Partial<PopoverOptions> = { position: "left" };

  async getdata({ stands, hear }: OpeningOf<"ustate">): Promise<Data> {
    this.#isWindow = stands === "window";
    this.#shortage = undefined;
    const again = () => void this.#read().then(this.#show);
    // Something was done here, and less is left
    hear(this.#screen.sdk.ustate.clbks, again);
    hear(this.#screen.iclbks, again);
    await this.#read();
    return this.#data;
  }

  init({ draw }: Started<"ustate", Data>): void {
    this.#show = () => draw(this.#data);
  }

  async #read(): Promise<void> {
    const { sdk, zsdk } = this.#screen;
    const { ustate } = sdk;
    // Without a network the last that was heard
    this.#standing = (await ustate.me(true)) ?? zsdk.userState.getmy() ?? {};
    const [low, used] = [ustate.haslowlimits(this.#standing), ustate.haszerolimits(this.#standing)];
    if (low.length === 0 && used.length === 0) this.#shortage = undefined;
    else {
      const advice = await ustate.canincrease({ template: "trial" });
      // Who can do nothing about it isn't told to
      if (Object.keys(advice).length > 0) this.#shortage = { used, advice };
    }
  }

  get #data(): Data {
    const { errors, sdk } = this.#screen;
    return {
      isOffline: errors.connection(),
      isBlocked: sdk.user.reputationBlockedMe(),
      standing: this.#standing,
      limits: Object.values(sdk.ustate.metrics()),
      shortage: this.#shortage,
      on: this.#on,
    };
  }

  readonly #on: Data["on"] = {
    buy: () => {
      const { close, nav } = this.#screen;
      if (this.#isWindow) close();
      const essenseData = { simple: true, action: "buy" } as const;
      void nav.api.load({ id: "wallet", inWnd: true, history: true, essenseData }).catch(() => {});
    },
    explain: ({ currentTarget }) => {
      const { app, e, widgets } = this.#screen;
      const content = html`<p class="reputation-words">${e("trialreputationtip")}</p>`;
      if (app.mobileview) widgets.tooltipMobileDialog({ html: content, label: e("srep") });
      else widgets.tooltip({ el: currentTarget as HTMLElement, content, event: "click", open: true });
    },
  };
}
