/** One person with the ways to follow them, for whoever wants to show just that. */
import { personRow } from "../../cards/person-row";
import { relationButtons } from "../../cards/relation";
import { nModule } from "../../frame/module";
import type { OpeningOf, Screen, Started, TemplateData } from "../../frame/screen";
import { html, icon, nothing, type Template } from "../../ui/html";

declare module "../../frame/load-record" {
  interface ScreenData {
    usermodal: { readonly share: { readonly address: string } };
  }
}

interface Data {
  readonly address: string;
}

export default nModule("usermodal", { create: (screen) => new PersonCard(screen), index });

class PersonCard {
  readonly #screen: Screen<"usermodal">;
  #address = "";
  #show = () => {};

  constructor(screen: Screen<"usermodal">) {
    this.#screen = screen;
  }

  get wnd() {
    return { label: this.#screen.e("user"), noButtons: true };
  }

  async getdata({ essenseData, hear }: OpeningOf<"usermodal">): Promise<Data> {
    const { platform, sdk } = this.#screen;
    this.#address = essenseData.share?.address ?? "";
    hear(platform.api.changed, (changed) => changed === this.#address && this.#show());
    await sdk.users.get(this.#address, true).catch(() => {});
    return { address: this.#address };
  }

  init({ draw }: Started<"usermodal", Data>): void {
    this.#show = () => draw({ address: this.#address });
  }
}

function index({ address, app, e, zsdk }: TemplateData<Data, "usermodal">): Template {
  const profile = zsdk.userInfo.get(address);
  if (!profile)
    return html`<div class="empty">
      ${icon("user")}
      <p>${e("zeron")}</p>
    </div>`;
  const form = zsdk.userInfo.getShortForm(address);
  const { subscribers_count: followers } = profile;
  const beside = relationButtons(form, { e, people: app.platform.api });
  return html`<div role="list">
    ${personRow(form, { app, e }, followers > 0 ? e("followersCount", followers) : nothing, { beside })}
  </div>`;
}
