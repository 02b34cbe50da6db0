/**
 * What the signed-in account may still do today, how the network sees it, and what would give it more. Part of the
 * account's own pages.
 */
import { nModule } from "../../frame/module";
import type { OpeningOf, Screen, Started } from "../../frame/screen";
import { Limits } from "../../platform/people/limits";
import { html } from "../../ui/html";
import type { PopoverOptions, WindowDescriptor } from "../../ui/widgets";
import { index, type Data } from "./templates";
import "../../ui/kit/figures.css";
import "./index.css";

export default nModule("ustate", { create: (screen) => new AccountState(screen), index });

class AccountState {
  readonly #screen: Screen<"ustate">;
  readonly #limits: Limits;
  #isWindow = false;
  #standing: Data["standing"] = {};
  #shortage: Data["shortage"];
  #show = () => {};

  constructor(screen: Screen<"ustate">) {
    this.#screen = screen;
    this.#limits = new Limits(screen.app);
  }

  get wnd(): WindowDescriptor {
    return { class: "normalizedmobile", header: this.#screen.e("sreps"), noButtons: true };
  }

  readonly tooltip: Partial<PopoverOptions> = { position: "left" };

  async getdata({ stands, hear }: OpeningOf<"ustate">): Promise<Data> {
    this.#isWindow = stands === "window";
    this.#shortage = undefined;
    const again = () => void this.#read().then(this.#show);
    // When something was done here, less is left to do today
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
    // Without a network the last figures stand here
    this.#standing = (await sdk.ustate.me(true)) ?? zsdk.userState.getmy() ?? {};
    const [low, used] = [this.#limits.haslowlimits(this.#standing), this.#limits.haszerolimits(this.#standing)];
    if (low.length === 0 && used.length === 0) this.#shortage = undefined;
    else {
      const advice = await this.#limits.canincrease({ template: "trial" });
      // People who can do nothing about a shortage aren't told of it
      if (Object.keys(advice).length > 0) this.#shortage = { used, advice };
    }
  }

  get #data(): Data {
    const { errors, sdk } = this.#screen;
    return {
      isOffline: errors.connection(),
      isBlocked: sdk.user.reputationBlockedMe(),
      standing: this.#standing,
      limits: Object.values(this.#limits.metrics()),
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
