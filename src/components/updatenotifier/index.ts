/** Offers a newer release to phones that no store looks after, and installs it. */
import { nModule, notShown } from "../../frame/module";
import type { OpeningOf, Screen, Started, TemplateData } from "../../frame/screen";
import { putOff } from "../../platform/session/update-offer";
import { html, icon, nothing, type Template } from "../../ui/html";
import type { WindowDescriptor } from "../../ui/widgets";
import "./index.css";

declare module "../../frame/load-record" {
  interface ScreenData {
    updatenotifier: { readonly updateInfo: { readonly version: string } };
  }
}

/** A number is the part of the release that has come, in percent. */
type Step = "offered" | "started" | number | "arrived" | "failed";

interface Data {
  readonly version: string;
  readonly step: Step;
  readonly install: () => void;
  readonly later: () => void;
}
type View = TemplateData<Data, "updatenotifier">;

/** Milliseconds for which the last message can be read. */
const FAREWELL = 5000;

export default nModule("updatenotifier", { create: (screen) => new UpdateOffer(screen), index });

class UpdateOffer {
  readonly #screen: Screen<"updatenotifier">;
  #version = "";
  #step: Step = "offered";
  #started: Started<"updatenotifier", Data> | undefined;

  constructor(screen: Screen<"updatenotifier">) {
    this.#screen = screen;
  }

  get wnd(): WindowDescriptor {
    return { class: "wnd-full ink", label: this.#screen.e("updateNotifier_mainHeading"), noButtons: true };
  }

  getdata({ essenseData: { updateInfo } }: OpeningOf<"updatenotifier">): Data {
    if (!updateInfo) throw notShown();
    this.#version = updateInfo.version;
    this.#step = "offered";
    return this.#data;
  }

  init(started: Started<"updatenotifier", Data>): void {
    this.#started = started;
  }

  #turn(step: Step): void {
    this.#step = step;
    this.#started?.draw(this.#data);
    if (step === "arrived" || step === "failed") this.#started?.scope.timeout(() => this.#screen.close(), FAREWELL);
  }

  async #install(): Promise<void> {
    if (this.#step !== "offered") return;
    this.#turn("started");
    const progress = (percent: number) => {
      // At 100 the download has ended, whether it was successful or not
      if (percent >= 1 && percent < 100) this.#turn(Math.floor(percent));
    };
    await this.#screen.sdk.updates
      .downloadAndInstall(progress, () => this.#turn("arrived"))
      .catch(() => this.#turn("failed"));
  }

  get #data(): Data {
    return {
      version: this.#version,
      step: this.#step,
      install: () => void this.#install(),
      later: () => {
        putOff(this.#version, this.#screen.app.deviceStorage);
        this.#screen.close();
      },
    };
  }
}

function index(view: View): Template {
  const { e, install, later, step, version } = view;
  return html`
    <div class="update-offer">
      <span class="update-offer-sign">${icon("download-simple")}</span>
      <p class="note">${e("updateNotifier_topHeading1")} ${version}</p>
      <h1>${e("updateNotifier_mainHeading")}</h1>
      <p>${e("updateNotifier_mainText")}</p>
      <button
        class="button button-strong button-wide install-now"
        aria-disabled="${step === "offered" ? nothing : "true"}"
        @click=${install}
      >
        <span aria-live="polite">${said(view)}</span>
      </button>
      ${
        step === "offered"
          ? html`<button class="button button-plain button-wide install-later" @click=${later}>
              ${e("updateNotifier_button2")}
            </button>`
          : nothing
      }
    </div>
  `;
}

function said({ e, step }: View): string {
  switch (step) {
    case "offered":
      return e("updateNotifier_button1");
    case "started":
      return e("updateNotifier_stateStart");
    case "arrived":
      return e("updateNotifier_stateDownload");
    case "failed":
      return e("updateNotifier_stateError");
    default:
      return `${e("updateNotifier_stateDownload")} ${step}%`;
  }
}
