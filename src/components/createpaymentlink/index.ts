/**
 * For sellers who try out payment links: the fields of a request, and the link, the code and the data that come of
 * them.
 */
import { repeat } from "lit-html/directives/repeat.js";
import { coinsOf } from "../../base/amounts";
import type { PaymentFields } from "../../base/request-links";
import { nModule } from "../../frame/module";
import type { Screen, Started, TemplateData } from "../../frame/screen";
import { rifticker } from "../../page/ticker";
import { choice, yesNo } from "../../ui/forms/choice-fields";
import { Form } from "../../ui/forms/form";
import { amount } from "../../ui/forms/number-fields";
import { line, text } from "../../ui/forms/text-fields";
import { html, icon, nothing, type Template } from "../../ui/html";

interface Made {
  readonly qr: string;
  readonly url: string;
  readonly json: string;
}
/** One line of the order, with its own fields. */
type Item = ReturnType<typeof itemForm>;
interface Data {
  readonly fields: Template;
  readonly items: readonly Item[];
  readonly add: () => void;
  readonly remove: (item: Item) => void;
  readonly submit: (event: Event) => void;
  readonly made: Made | undefined;
}

export default nModule("createpaymentlink", { create: (screen) => new LinkMaker(screen), index });

class LinkMaker {
  readonly #screen: Screen<"createpaymentlink">;
  #made: Made | undefined;
  #items: readonly Item[] = [];
  #draw = () => {};
  #el: HTMLElement | undefined;
  readonly form = new Form(
    ((...words: Parameters<Screen["e"]>) => this.#screen.e(...words)) as Screen["e"],
    () => ({
      address: line({ label: "address", required: true }),
      value: amount({ label: "value", decimals: 2 }),
      description: text({ label: "description" }),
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
      items: this.#items,
      add: () => this.#add(),
      remove: (item) => this.#remove(item),
      submit: this.form.submit((values) => void this.#make(values).catch(reportError)),
      made: this.#made,
    };
  }

  init({ draw, el }: Started<"createpaymentlink", Data>): void {
    this.#draw = () => draw(this.getdata());
    this.#el = el;
  }

  #add(): void {
    const item = itemForm(this.#screen.e, () => this.#draw());
    this.#items = [...this.#items, item];
    this.#draw();
    rifticker.add(() => item.control("name")?.focus());
  }

  #remove(item: Item): void {
    this.#items = this.#items.filter((other) => other !== item);
    this.#draw();
    // The pressed button goes with its item
    this.#focus(".add-item");
  }

  #focus(selector: string): void {
    rifticker.add(() => this.#el?.querySelector<HTMLElement>(selector)?.focus());
  }

  async #make(values: NonNullable<ReturnType<LinkMaker["form"]["check"]>>): Promise<void> {
    if (!this.#items.every((item) => item.check())) return;
    const items = this.#items.map(({ values: item }) => ({ ...item, value: coinsOf(item.value) }));
    const { storeName, storeSite, payload, value, shipmentValue, ...rest } = values;
    const payment: PaymentFields = {
      ...rest,
      value: coinsOf(value),
      shipmentValue: coinsOf(shipmentValue),
      ...(items.length > 0 && { items }),
      ...(storeName && { store: { name: storeName, site: storeSite } }),
      ...(payload && { payload: JSON.parse(payload) as unknown }),
    };
    const link = await this.#screen.sdk.payments.make({ payment });
    // A long order fits into no QR code, and still has its link
    const qr = await link.makeQR().catch(() => "");
    this.#made = { qr, url: link.makeURL(), json: JSON.stringify(link.payment, null, "\t") };
    this.#draw();
    // The result stands below a long form
    this.#focus("section textarea");
  }
}

function itemForm(e: Screen["e"], draw: () => void) {
  const fields = () => ({
    name: line({ label: "name", required: true }),
    value: amount({ label: "value", decimals: 2, required: true }),
    image: line({ label: "image" }),
  });
  return new Form(e, fields, { draw });
}

function isJson(words: string): boolean {
  try {
    JSON.parse(words || "null");
    return true;
  } catch {
    return false;
  }
}

function index({ add, e, fields, items, made, remove, submit }: TemplateData<Data, "createpaymentlink">): Template {
  const itemFields = (item: Item, place: number) => {
    const name = `items: ${place + 1}`;
    return html`<div class="stack" role="group" aria-label="${name}">
      <div class="row">
        <h2 class="section-title">${name}</h2>
        <button
          type="button"
          class="icon-button push"
          aria-label="${e("labelled", { label: e("remove"), value: name })}"
          @click=${() => remove(item)}
        >
          ${icon("trash")}
        </button>
      </div>
      ${item.draw()}
    </div>`;
  };
  return html`
    <div class="columns">
      <div class="column-main">
        <h1 class="page-title">${e("payLink")}</h1>
        <form class="card stack" @submit=${submit}>
          ${fields} ${repeat(items, (item) => item, itemFields)}
          <button type="button" class="button add-item" @click=${add}>
            ${icon("plus")}${e("labelled", { label: e("add"), value: "items" })}
          </button>
          <button class="button button-strong">${e("next")}</button>
        </form>
        ${
          made
            ? html`<section class="card stack">
                ${made.qr ? html`<img src="${made.qr}" alt="${e("wqrcode")}" width="240" height="240" />` : nothing}
                <textarea class="input" readonly rows="4" aria-label="URL" .value=${made.url}></textarea>
                <textarea class="input" readonly rows="12" aria-label="JSON" .value=${made.json}></textarea>
              </section>`
            : nothing
        }
      </div>
    </div>
  `;
}
