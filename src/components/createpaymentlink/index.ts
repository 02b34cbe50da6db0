/** For sellers who try out payment links: the fields of a request, and the link, the code and the data that come of them. */
import { coinsOf } from "../../base/amounts";
import type { PaymentFields } from "../../base/request-links";
import { nModule } from "../../frame/module";
import type { Screen, Started, TemplateData } from "../../frame/screen";
import { rifticker } from "../../page/ticker";
import { choice, yesNo } from "../../ui/forms/choice-fields";
import { Form } from "../../ui/forms/form";
import { amount } from "../../ui/forms/number-fields";
import { line, text } from "../../ui/forms/text-fields";
import { html, nothing, type Template } from "../../ui/html";

interface Made {
  readonly qr: string;
  readonly url: string;
  readonly json: string;
}
interface Data {
  readonly fields: Template;
  readonly submit: (event: Event) => void;
  readonly made: Made | undefined;
}

export default nModule("createpaymentlink", { create: (screen) => new LinkMaker(screen), index });

class LinkMaker {
  readonly #screen: Screen<"createpaymentlink">;
  #made: Made | undefined;
  #draw = () => {};
  #link: () => HTMLElement | null = () => null;
  readonly form = new Form(
    ((...words: Parameters<Screen["e"]>) => this.#screen.e(...words)) as Screen["e"],
    () => ({
      address: line({ label: "address", required: true }),
      value: amount({ label: "value", decimals: 2 }),
      description: text({ label: "description" }),
      itemName: line({ label: "items: name" }),
      itemImage: line({ label: "items: image" }),
      itemValue: amount({ label: "items: value", decimals: 2 }),
      shipmentValue: amount({ label: "shipmentValue" }),
      storeName: line({ label: "store: name" }),
      storeSite: line({ label: "store: website" }),
      s_url: line({ label: "s_url" }),
      c_url: line({ label: "c_url" }),
      c_url_type: choice({ label: "c_url_type", choices: { fetch: "Fetch", redirect: "Redirect" } }),
      payload: text({
        label: "payload",
        value: '{"order" : "ABC10"}',
        check: (json) => (isJson(json) ? undefined : "JSON"),
      }),
      anonimus: yesNo({ label: "anonimus" }),
      email: yesNo({ label: "email" }),
      phone: yesNo({ label: "phone" }),
    }),
    { draw: () => this.#draw() },
  );

  constructor(screen: Screen<"createpaymentlink">) {
    this.#screen = screen;
  }

  getdata(): Data {
    return {
      fields: this.form.draw(),
      submit: this.form.submit((values) => void this.#make(values).catch(reportError)),
      made: this.#made,
    };
  }

  init({ draw, el }: Started<"createpaymentlink", Data>): void {
    this.#draw = () => draw(this.getdata());
    this.#link = () => el.querySelector("section textarea");
  }

  async #make(values: NonNullable<ReturnType<LinkMaker["form"]["check"]>>): Promise<void> {
    const {
      itemName: name,
      itemImage,
      itemValue,
      storeName,
      storeSite,
      payload,
      value,
      shipmentValue,
      ...rest
    } = values;
    const payment: PaymentFields = {
      ...rest,
      value: coinsOf(value),
      shipmentValue: coinsOf(shipmentValue),
      ...(name && { items: [{ image: itemImage, name, value: coinsOf(itemValue) }] }),
      ...(storeName && { store: { name: storeName, site: storeSite } }),
      ...(payload && { payload: JSON.parse(payload) as unknown }),
    };
    const link = await this.#screen.sdk.payments.make({ payment });
    this.#made = { qr: await link.makeQR(), url: link.makeURL(), json: JSON.stringify(link.payment, null, "\t") };
    this.#draw();
    // It stands below a long form
    rifticker.add(() => this.#link()?.focus());
  }
}

function isJson(words: string): boolean {
  try {
    JSON.parse(words || "null");
    return true;
  } catch {
    return false;
  }
}

function index({ e, fields, made, submit }: TemplateData<Data, "createpaymentlink">): Template {
  return html`
    <div class="columns">
      <div class="column-main">
        <h1 class="page-title">${e("payLink")}</h1>
        <form class="card stack" @submit=${submit}>
          ${fields}<button class="button button-strong">${e("next")}</button>
        </form>
        ${
          made
            ? html`<section class="card stack">
                <img src="${made.qr}" alt="${e("wqrcode")}" width="240" height="240" />
                <textarea class="input" readonly rows="4" aria-label="URL" .value=${made.url}></textarea>
                <textarea class="input" readonly rows="12" aria-label="JSON" .value=${made.json}></textarea>
              </section>`
            : nothing
        }
      </div>
    </div>
  `;
}
