/** What authors of mini-apps get here, and the way to the documentation. */
import { nModule } from "../../frame/module";
import type { Screen, TemplateData } from "../../frame/screen";
import { modesFor, sideLinks } from "../../platform/feeds/feed-links";
import { html, icon, type Template } from "../../ui/html";
import "./index.css";

interface Data {
  readonly read: () => void;
}

const DOCUMENTATION = "app.tessarine.docs";
const FEATURES = [
  ["globe-simple", "miniApp_featureDecentralizedTitle", "miniApp_featureDecentralizedDescription"],
  ["squares-four", "miniApp_featureScalableTitle", "miniApp_featureScalableDescription"],
  ["zelt", "miniApp_featureCryptoIntegrationTitle", "miniApp_featureCryptoIntegrationDescription"],
  ["puzzle-piece", "miniApp_featureApiAccessTitle", "miniApp_featureApiAccessDescription"],
] as const;

export default nModule("devapplications", { create: (screen) => new Beginning(screen), index });

class Beginning {
  readonly #screen: Screen<"devapplications">;

  constructor(screen: Screen<"devapplications">) {
    this.#screen = screen;
  }

  getdata(): Data {
    const { app, platform } = this.#screen;
    const read = async () => (await app.apps.host()).openInWndById(DOCUMENTATION);
    return { read: () => void read().catch((error: unknown) => platform.errorHandler(error)) };
  }
}

function index({ app, e, read }: TemplateData<Data, "devapplications">): Template {
  const links = { e, modes: modesFor(app), counts: app.sdk.newmaterials.storage };
  return html`
    <div class="columns">
      <div class="column-left">${sideLinks({ ...links, section: "miniapps" })}</div>
      <div class="column-main">
        <section class="card console-start">
          ${icon("puzzle-piece")}
          <h1>${e("miniApp_heroTitle")}</h1>
          <p>${e("miniApp_heroSubtitle")}</p>
          <div class="row">
            <a class="button button-strong" href="devapplication">${e("miniApp_heroCtaButton")}</a>
            <button class="button" @click=${read}>${icon("fa-book")}${e("miniApp_documentationButtonLabel")}</button>
          </div>
        </section>
        <section class="card stack">
          <h2 class="section-title">${e("miniApp_featuresTitle")}</h2>
          <ul class="stack">
            ${FEATURES.map(
              ([sign, title, words]) => html`
                <li class="console-feature">
                  ${icon(sign)}
                  <div>
                    <h3>${e(title)}</h3>
                    <p class="note">${e(words)}</p>
                  </div>
                </li>
              `,
            )}
          </ul>
        </section>
      </div>
    </div>
  `;
}
