/**
 * What sellers are asked and told. Nothing of a person goes to an address that a link names before they have pressed a
 * button.
 */
import { ALL_COINS, coinsOf, unitsOf, type Units } from "../../base/amounts";
import { CodedError } from "../../base/coded-error";
import { Shared } from "../../base/async";
import type { AddressSignature } from "../../identity/keys";
import { record } from "../../payloads/reading";
import { endpoint, type PaymentRequest, type SignInRequest } from "../../platform/money/outside-requests";
import type { PaymentRecord, Shipment } from "../../platform/money/payments.service";
import { fieldsOf, post, refusal } from "../../platform/money/sellers";

const asked = new Shared<Units>();
const costs = new Map<string, Units>();

export function canShip({ country, city, address, zipcode }: Shipment = {}): boolean {
  return Boolean(country && city && address && zipcode);
}

/** What the shipping to an address costs; the same question is asked once. */
export async function shippingCost(request: PaymentRequest, shipment: Shipment, locale: string): Promise<Units> {
  const body = JSON.stringify({ shipment: fieldsOf(shipment), locale, payload: request.payload ?? {} });
  const key = request.hash + body;
  const known = costs.get(key);
  if (known !== undefined) return known;
  return asked.run(key, async () => {
    const { value, error } = record(await post(request.s_url, body));
    if (error) throw refusal(error);
    if (typeof value !== "number" || !Number.isFinite(value) || value < 0 || value > coinsOf(ALL_COINS))
      throw new CodedError("NaN");
    const cost = unitsOf(value);
    costs.set(key, cost);
    return cost;
  });
}

export function forgetCosts(): void {
  costs.clear();
}

/**
 * The seller's page, for sellers who want the person led there after they have paid. What the person has written is
 * encoded twice: shops rely on it.
 */
export function pageOf(request: PaymentRequest, { email, phone, shipment = {}, txid = "" }: PaymentRecord): string {
  const { tx: _, ...payload } = record(request.payload);
  const own = Object.entries({ phone, email, ...fieldsOf(shipment) }).filter(([, value]) => value);
  const parameters = [
    ["tx", txid],
    ...Object.entries(payload).map(([name, value]) => [
      name,
      typeof value === "string" ? value : JSON.stringify(value),
    ]),
    ...own.map(([name, value]) => [name, encodeURIComponent(String(value))]),
  ];
  return withParameters(request.c_url, parameters as [string, string][]);
}

export function signInPage({ c_url }: SignInRequest, signature: AddressSignature): string {
  const { nonce, signature: signed, pubkey, address, v } = signature;
  const fields = { nonce, signature: signed, pubkey, address, v: String(v) };
  return withParameters(c_url, Object.entries(fields));
}

/** Signs in at the site. Answers the page that opens then. */
export async function signIn(request: SignInRequest, signature: AddressSignature): Promise<string> {
  const { redirect } = record(await post(request.c_url, JSON.stringify({ signature })));
  if (!redirect) throw new CodedError("noredirect");
  const isTheirs =
    typeof redirect === "string" && URL.canParse(redirect) && new URL(redirect).host === new URL(request.c_url).host;
  return isTheirs ? endpoint(redirect, "redirect", true) : signInPage(request, signature);
}

function withParameters(address: string, parameters: readonly (readonly [string, string])[]): string {
  const url = new URL(address);
  for (const [name, value] of parameters) url.searchParams.append(name, value);
  return url.href;
}
