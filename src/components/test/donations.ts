/**
 * Where people who want to give something in other coins can send it: the question for one more address, and how the
 * list shows them.
 */
import { CURRENCIES, isCoinAddress, type Currency } from "../../chain/coin-addresses";
import type { Translate } from "../../localization/texts";
import type { OtherAddress } from "../../payloads/account";
import { choice } from "../../ui/forms/choice-fields";
import { askForm } from "../../ui/forms/form-dialog";
import { line } from "../../ui/forms/text-fields";
import { html, icon, type Template } from "../../ui/html";
import type { Widgets } from "../../ui/widgets";

/**
 * The currency's name in capitals; that of a token on several networks has its network behind it. Profiles on the chain
 * may hold anything.
 */
function currencyName(currency: unknown): string {
  return String(currency).toUpperCase().replace("|", " ");
}

/** Answers nothing if the person has changed their mind. */
export async function askForAddress(e: Translate, widgets: Widgets): Promise<OtherAddress | undefined> {
  const names = Object.fromEntries(CURRENCIES.map((key) => [key, currencyName(key)])) as Record<Currency, string>;
  return askForm(
    { e, widgets },
    {
      header: e("uaddaddressdona"),
      fields: ({ currency }) => {
        const chosen = CURRENCIES.find((key) => key === currency?.words) ?? "btc";
        const check = (address: string) =>
          isCoinAddress(chosen, address) ? undefined : e("profileAddressWrong", names[chosen]);
        const placeholder = e("uaddaddressdonaplace");
        return {
          currency: choice({ label: e("profileCurrency"), choices: names }),
          address: line({ label: e("address"), placeholder, required: true, check }),
        };
      },
    },
  );
}

export function donationList(
  addresses: readonly OtherAddress[],
  { e, add, remove }: { readonly e: Translate; add(): void; remove(address: OtherAddress): void },
): Template {
  const row = (one: OtherAddress) => html`
    <li class="list-row">
      <span class="person-text">
        <strong>${currencyName(one.currency)}</strong>
        <span class="person-note profile-address">${one.address}</span>
      </span>
      <button
        type="button"
        class="icon-button"
        aria-label="${e("profileAddressRemove", currencyName(one.currency))}"
        @click=${() => remove(one)}
      >
        ${icon("x")}
      </button>
    </li>
  `;
  return html`
    <div class="field" role="group" aria-labelledby="profile-donations">
      <span class="field-label" id="profile-donations">${e("uaddresesd")}</span>
      ${
        addresses.length > 0
          ? html`<ul class="list">
              ${addresses.map(row)}
            </ul>`
          : ""
      }
      <div class="row">
        <button type="button" class="button button-small" id="profile-add-address" @click=${add}>
          ${icon("plus")}${e("uaddaddressdona")}
        </button>
      </div>
    </div>
  `;
}
