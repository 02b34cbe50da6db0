/**
 * Says why an account may not use something yet, and what would change that. The windows for videos show it in a part
 * of theirs.
 */
import { nModule } from "../../frame/module";
import type { OpeningOf, Screen, TemplateData } from "../../frame/screen";
import { Limits, type Advice } from "../../platform/people/limits";
import { html, icon, nothing, type Template } from "../../ui/html";

declare module "../../frame/load-record" {
  interface ScreenData {
    abilityincrease: { readonly template?: "video" };
  }
}

interface Data {
  readonly isPage: boolean;
  readonly increase: Advice;
  readonly on: { buy(): void; write(): void };
}

export default nModule("abilityincrease", { create: (screen) => new AbilityIncrease(screen), index });

class AbilityIncrease {
  readonly #screen: Screen<"abilityincrease">;

  constructor(screen: Screen<"abilityincrease">) {
    this.#screen = screen;
  }

  async getdata({ essenseData: { template = "video" }, stands }: OpeningOf<"abilityincrease">): Promise<Data> {
    const increase = await new Limits(this.#screen.app).canincrease({ template });
    return { increase, isPage: stands === "page", on: this.#on };
  }

  readonly #on: Data["on"] = {
    buy: () => this.#leaveFor({ id: "wallet", essenseData: { simple: true, action: "buy" } }),
    write: () => this.#leaveFor({ id: "support", essenseData: { template: "videoblogger" } }),
  };

  /**
   * Opens what would help. The window for uploads, in which this notice may stand, has nothing more to offer and
   * closes.
   */
  #leaveFor(record: Parameters<Screen["nav"]["api"]["load"]>[0]): void {
    const { app, nav } = this.#screen;
    app.module("uploadpeertube")?.hooks?.running?.close();
    void nav.api.load({ ...record, inWnd: true, history: true }).catch(() => {});
  }
}

function index({ app, e, increase, isPage, on }: TemplateData<Data, "abilityincrease">): Template {
  const { balance, reputation, canuseapplacation: hasApplication } = increase;
  const title = (words: string) => (isPage ? html`<h1>${words}</h1>` : html`<h3>${words}</h3>`);
  if (!balance && !reputation)
    return html`<div class="empty">
      ${icon("wifi-slash")} ${title(e("unableToAuthorizeConnection"))}
      <p>${e("unableToAuthorizeConnectionBody")}</p>
    </div>`;
  const { letters, support } = app.meta;
  const canWrite = Boolean(letters || support);
  return html`<div class="empty">
    ${icon("warning-circle")} ${title(e("unableToAuthorize"))}
    <p>${e("unableToAuthorizeBody")}</p>
    ${hasApplication || canWrite ? html`<p>${e(hasApplication ? "installApplication" : "videobloggerRequest")}</p>` : nothing}
    ${hasApplication ? html`<a class="button" href="applications">${e("e13120")}</a>` : nothing}
    ${
      !hasApplication && canWrite
        ? html`<button class="button writesupport" @click=${on.write}>${e("submitapplicationVideo")}</button>`
        : nothing
    }
    ${
      balance && !app.zeltdisable
        ? html`<button class="button button-accent buyzelts" @click=${on.buy}>${e("buylogo")}</button>`
        : nothing
    }
  </div>`;
}
