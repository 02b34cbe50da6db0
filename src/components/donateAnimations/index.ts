/** Shows over everything else which donations come in, for people who stream. */
import { nModule } from "../../frame/module";
import type { OpeningOf, Screen, Started, TemplateData } from "../../frame/screen";
import { html, nothing } from "../../ui/html";
import { DonationAlerts, type DonationAlert } from "../../platform/money/donation-alerts";
import coins from "./coins.svg";
import type { WindowDescriptor } from "../../ui/widgets";
import "./index.css";

interface Data {
  readonly alert: DonationAlert | undefined;
  readonly isFading: boolean;
}

export default nModule("donateAnimations", { create: (screen) => new DonationOverlay(screen), index });

class DonationOverlay {
  readonly #screen: Screen<"donateAnimations">;
  #alerts: DonationAlerts | undefined;
  #draw = () => {};

  constructor(screen: Screen<"donateAnimations">) {
    this.#screen = screen;
  }

  get wnd(): WindowDescriptor {
    return { class: "normalizedmobile", label: this.#screen.e("donation"), noButtons: true };
  }

  getdata({ scope }: OpeningOf<"donateAnimations">): Data {
    this.#alerts = new DonationAlerts(scope, () => this.#draw());
    return this.#data;
  }

  init({ draw, scope }: Started<"donateAnimations", Data>): void {
    const { platform } = this.#screen;
    const alerts = this.#alerts;
    this.#draw = () => draw(this.#data);
    platform.donateAnimation = alerts;
    scope.own(() => {
      alerts?.destroy();
      if (platform.donateAnimation === alerts) platform.donateAnimation = undefined;
    });
  }

  get #data(): Data {
    return { alert: this.#alerts?.present, isFading: this.#alerts?.isFading === true };
  }
}

function index({ alert, isFading }: TemplateData<Data, "donateAnimations">) {
  return html`
    <div class="donation-alert ${isFading ? "fading" : ""}" role="status">
      ${
        alert
          ? html`<img src="${coins}" alt="" width="300" height="300" />
              <strong>${alert.senderName}</strong>
              <span class="amount">${alert.value} ZELT</span>
              <p dir="auto">${alert.senderMessage}</p>`
          : nothing
      }
    </div>
  `;
}
