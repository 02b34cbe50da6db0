/** How the list of this device's accounts looks. */
import { authorHref, face, nameOf } from "../../cards/person";
import type { TemplateData } from "../../frame/screen";
import type { ShortForm } from "../../records/profiles";
import { html, icon, nothing, type Template } from "../../ui/html";

export interface Data {
  readonly accounts: readonly ListedAccount[];
  /** Whether the screen shows its name. A window has it in its head, and the account's hub names it. */
  readonly hasTitle: boolean;
  readonly on: {
    change(address: string): void;
    add(): void;
    remove(address: string): void;
    key(): void;
  };
}

export interface ListedAccount {
  readonly form: ShortForm;
  /** Missing until they are known. */
  readonly coins: string | undefined;
  readonly isPresent: boolean;
}

type Shown = TemplateData<Data, "accounts">;

export function index(data: Shown): Template {
  const { accounts, hasTitle, on, e } = data;
  return html`
    <section class="stack own-accounts">
      ${hasTitle ? html`<h1 class="page-title">${e("aaddedacc")}</h1>` : nothing}
      <div class="list" role="list" aria-label="${e("raccounts")}">
        ${accounts.map((account) => row(account, data))}
      </div>
      <button class="button button-wide" @click=${on.add}>${icon("plus")}${e("aaddacc")}</button>
    </section>
  `;
}

function row({ form, coins, isPresent }: ListedAccount, { app, e, on }: Shown): Template {
  const name = nameOf(form);
  const note = coins === undefined || app.zeltdisable ? nothing : html`<span class="person-note">${coins} ZELT</span>`;
  return html`
    <div class="list-row" role="listitem" aria-current="${isPresent ? "true" : nothing}">
      ${
        isPresent
          ? html`<span class="avatar" aria-hidden="true">${face(form)}</span>`
          : html`<a
              class="avatar"
              href="${authorHref(form)}"
              aria-label="${e("labelled", { label: e("profile"), value: name })}"
              >${face(form)}</a
            >`
      }
      <span class="person-text">
        ${
          isPresent
            ? html`<span class="person-name"><span>${name}</span></span>`
            : html`<button class="person-name" @click=${() => on.change(form.address)}><span>${name}</span></button>`
        }
        ${note}
      </span>
      ${
        isPresent
          ? html`${icon("check-circle-fill")}<span class="visually-hidden">${e("acure")}</span>
              <button
                class="icon-button"
                aria-label="${e("seeprivatekey")}"
                title="${e("seeprivatekey")}"
                @click=${on.key}
              >
                ${icon("key")}
              </button>`
          : html`<button
              class="icon-button"
              aria-label="${e("removeFromDevice", name)}"
              title="${e("remove")}"
              @click=${() => on.remove(form.address)}
            >
              ${icon("trash")}
            </button>`
      }
    </div>
  `;
}
