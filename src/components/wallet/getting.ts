/** How people come by coins: buying some, or staking them. Only words and ways; nothing is paid here. */
import type { Application } from "../../frame/application";
import type { Translate } from "../../localization/texts";
import { html, icon, nothing, type Template } from "../../ui/html";

interface CoinsView {
  readonly app: Application;
  readonly e: Translate;
  readonly address: string;
  readonly copy: (address: string) => void;
}

/** What exchanges take for ZELT. */
export const COINS: readonly (readonly [name: string, code: string])[] = [
  ["Bitcoin (BTC)", "BTC"],
  ["Ethereum (ETH)", "ETH"],
  ["Tether (USDT) ERC-20", "USDT"],
  ["Binance Coin (BNB) ERC-20", "BNB"],
  ["Dogecoin (DOGE)", "DOGE"],
  ["XPR (XRP)", "XRP"],
  ["Uniswap (UNI) ERC-20", "UNI"],
  ["Bitcoin Cash (BCH)", "BCH"],
  ["Litecoin (LTC)", "LTC"],
  ["Stellar (XLM)", "XLM"],
  ["TRON (TRX)", "TRX"],
  ["DAI (DAI) ERC-20", "DAI"],
  ["NEO (NEO)", "NEO"],
  ["Bitcoin SV (BSV)", "BSV"],
  ["Dash (DASH)", "DASH"],
  ["Zcash (ZEC)", "ZEC"],
  ["Basic Attention Token (BAT) ERC-20", "BAT"],
  ["New Economy Movement (XEM)", "XEM"],
];

/**
 * Whether coins can be bought or staked here: stores forbid it on some devices, and a deleted account can't use them.
 */
export function canGetCoins({ sdk, zeltdisable }: Application): boolean {
  return !zeltdisable && sdk.user.myaccauntdeleted() === undefined;
}

export function buyPanel(view: CoinsView): Template | typeof nothing {
  const { app, e } = view;
  if (!canGetCoins(app)) return nothing;
  return html`
    <div class="stack" style="--gap: var(--space-4)">
      ${target(view)}
      <div class="stack" style="--gap: var(--space-2)">
        <strong>${e("buyzeltexchnage")}</strong>
        <p class="note">${e("buyzeltexchnage_info")}</p>
        <ul class="wallet-coins" aria-label="${e("buyviacrypto")}">
          ${COINS.map(([name]) => html`<li>${name}</li>`)}
        </ul>
        <a class="button" href="howtobuy">${e("howToBuy")}</a>
      </div>
      <div class="stack" style="--gap: var(--space-2)">
        <strong>${e("buyusers")}</strong>
        <p class="note">${e("zelt_commerce_info")}</p>
        <a class="button" href="index?sst=zelt_commerce">${icon("users")}${e("buyzeltexchnagep2p")}</a>
      </div>
    </div>
  `;
}

export function stakePanel(view: CoinsView): Template | typeof nothing {
  const { app, e } = view;
  if (!canGetCoins(app)) return nothing;
  return html`
    <div class="stack" style="--gap: var(--space-4)">
      <p>${e("zelt_stake_info")}</p>
      ${target(view)}
    </div>
  `;
}

function target({ address, copy, e }: CoinsView): Template {
  return html`
    <div class="list-row wallet-target">
      <span class="person-text">
        <span class="person-note">${e("e13204")}</span><span class="code">${address}</span>
      </span>
      <button class="icon-button" aria-label="${e("wcopeaddress")}" @click=${() => copy(address)}>
        ${icon("copy")}
      </button>
    </div>
  `;
}
