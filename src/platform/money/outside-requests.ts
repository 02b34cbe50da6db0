/**
 * Reads what other sites ask for in a link: a payment, a sign-in, a share. A link comes from anybody, so all of it is checked here, once, and
 * screens get amounts in base units, addresses that may be called, and words without markup. Fails with a code that is shown as it stands.
 */
import { ALL_COINS, unitsOf, units, type Units } from "../../base/amounts";
import { CodedError } from "../../base/coded-error";
import { hexDecode } from "../../base/hex-text";
import { withoutTags } from "../../base/text";
import { fromBase58Check } from "../../chain/address";
import { fingerprint } from "../../payloads/digest";
import type { RecordOf } from "../../payloads/payload";
import { either, record, text, texts } from "../../payloads/reading";

interface Asked {
  /** The text in the link, by which the request is known on this device. */
  readonly hash: string;
}

export interface PaymentRequest extends Asked {
  readonly action: "pay";
  readonly address: string;
  /** All but the shipping. */
  readonly value: Units;
  readonly items: readonly {
    readonly image: string;
    readonly name: string;
    readonly value: Units;
    readonly count: number;
  }[];
  readonly store: { readonly name: string; readonly site: string } | undefined;
  readonly description: string;
  readonly discount: Units;
  readonly tax: Units;
  /** A fixed cost of the shipping. */
  readonly shipmentValue: Units | undefined;
  /** Where that cost is asked for. */
  readonly s_url: string;
  readonly c_url: string;
  readonly c_url_type: "fetch" | "redirect";
  readonly email: boolean;
  readonly phone: boolean;
  readonly anonimus: boolean;
  readonly payload: unknown;
  /** Milliseconds since 1970 at which it ends. */
  readonly ends: number | undefined;
  /** Stands in the transfer, for the seller to find it. */
  readonly paymentHash: string;
  /** The same for every link, button and code of one purchase, and for no other. */
  readonly order: string;
  /** As it was written, to be handed on. */
  readonly original: RecordOf;
}

export interface SignInRequest extends Asked {
  readonly action: "auth";
  readonly c_url: string;
  readonly c_url_type: "fetch" | "redirect";
  readonly host: string;
}

export interface ShareRequest extends Asked {
  readonly action: "share";
  readonly tags: readonly string[];
  readonly url: string;
  readonly description: string;
}

export interface UnknownRequest extends Asked {
  readonly action: "unknown";
}

export type ExternalRequest = PaymentRequest | SignInRequest | ShareRequest | UnknownRequest;

const fail = (code: string): never => {
  throw new CodedError(code);
};

export function readRequest(hash: string): ExternalRequest {
  const original = record(JSON.parse(withoutTags(hash.startsWith("_") ? hexDecode(hash.slice(1)) : decodeURI(hash))));
  const action = text(original["a"]) || "p";
  if (action === "p" || action === "pay") return payment(original, hash);
  if (action === "a" || action === "auth") return signIn(original, hash);
  return action === "share" ? share(original, hash) : { action: "unknown", hash };
}

function payment(from: RecordOf, hash: string): PaymentRequest {
  const address = text(either(from, "ad", "address")) || fail("missing:address");
  const anonimus = Boolean(from["an"]);
  const [email, phone] = [!anonimus && Boolean(from["e"]), !anonimus && Boolean(from["p"])];
  const shipping = anonimus ? "" : text(from["s"]);
  try {
    fromBase58Check(address);
  } catch {
    fail("wrong:address:notvalid");
  }
  const { items, sum } = priceOf(from);
  const [salt, discount, tax] = [saltOf(from["sav"]), extra(from["di"], "discount"), extra(from["ta"], "tax")];
  const shipmentValue = from["sv"] ? extra(from["sv"], "shipmentValue") : undefined;
  const store = from["st"] ? record(from["st"]) : undefined;
  if (store && !text(store["n"])) fail("missing:store.name");
  const { d: date, ex: expired } = from;
  if (expired && !date) fail("missing:date");
  const ends = expired ? Number(date) + Number(expired) * 1000 : undefined;
  // What has no end that a clock can show would never end
  if (ends !== undefined && Number.isNaN(new Date(ends).getTime())) fail("wrong:expired:nan");
  const value = sum + salt - discount + tax;
  if (value <= 0) fail("missing:value");
  if (value > ALL_COINS || (shipmentValue ?? 0) > ALL_COINS) fail("wrong:value:nan");
  const paymentHash = markOf(either(from, "h", "paymentHash"));
  const c_url = from["c"] ? endpoint(text(from["c"]), "c_url", email || phone || shipping !== "") : "";
  return {
    action: "pay",
    hash,
    address,
    value: units(value),
    items,
    store: store && { name: words(store["n"]), site: webAddress(text(store["s"])) },
    description: words(either(from, "de", "description")),
    discount,
    tax,
    shipmentValue,
    s_url: shipping ? endpoint(shipping, "s_url", true) : "",
    c_url,
    c_url_type: from["ct"] === "redirect" ? "redirect" : "fetch",
    email,
    phone,
    anonimus,
    payload: from["pl"],
    ends,
    paymentHash,
    order: orderOf(from, address, paymentHash),
    original: from,
  };
}

function markOf(given: unknown): string {
  return typeof given === "string" || typeof given === "number" ? String(given).replace(/\D/g, "") : "";
}

/**
 * Names one purchase. The seller's mark alone is too short for that: the same price for the orders "1020" and "1101"
 * has the same one. So what it was made from counts. Links of older libraries lose letters that codes keep, and a page
 * that is drawn anew writes another date.
 */
function orderOf(from: RecordOf, address: string, mark: string): string {
  const { i: items, sav, di, ta, s, st, pl: payload, d: date } = from;
  const price = items ?? either(from, "v", "value");
  const bought = [address, mark, price, either(from, "de", "description"), sav, di, ta, s, st, payload || date];
  return fingerprint(JSON.stringify(bought).replace(/[^ -~]/g, "?"));
}

/** The lines of an order, or the one price. */
function priceOf(from: RecordOf): { readonly items: PaymentRequest["items"]; readonly sum: number } {
  const { i: given } = from;
  if (!Array.isArray(given)) {
    const price = either(from, "v", "value");
    if (!price) fail("missing:valueOritems");
    return { items: [], sum: amountOf(price) ?? fail("wrong:value:nan") };
  }
  if (given.length === 0 && !either(from, "v", "value")) fail("missing:valueOritems");
  const items = given.map((item: unknown, place) => {
    const { n: name, v: price, c: count = 1, i: image } = record(item);
    const at = `items:${place}`;
    if (!name) fail(`missing:${at}:name`);
    if (!price) fail(`missing:${at}:value`);
    const value = amountOf(price) ?? fail(`wrong:${at}:value:nan`);
    if (value < 0) fail(`wrong:${at}:value:lessthanzero`);
    const number = Number(count);
    // Nobody buys less than nothing
    if (!Number.isFinite(number) || number <= 0) fail(`wrong:${at}:count:nan`);
    return { image: webAddress(text(image)), name: words(name), value, count: number };
  });
  return { items, sum: items.reduce((sum, { value, count }) => sum + Math.round(value * count), 0) };
}

/** A tiny sum by which the seller tells one payment from another. */
function saltOf(salt: unknown): Units {
  if (!salt) return units(0);
  const value = Number(salt);
  if (!Number.isFinite(value)) fail("wrong:saltValue:nan");
  if (value >= 1) fail("wrong:saltValue:morethan:1");
  if (value <= -1) fail("wrong:saltValue:lessthan:-1");
  if (String(value) !== value.toFixed(8)) fail("wrong:saltValue:8digitsRule");
  return unitsOf(value);
}

function extra(given: unknown, name: string): Units {
  if (!given) return units(0);
  const amount = amountOf(given) ?? fail(`wrong:${name}:nan`);
  return amount < 0 ? fail(`wrong:${name}:lessthan:0`) : amount;
}

/** Links write numbers as texts, too. */
function amountOf(given: unknown): Units | undefined {
  const coins = typeof given === "string" || typeof given === "number" ? Number(given) : Number.NaN;
  const amount = unitsOf(coins);
  return Number.isSafeInteger(amount) ? amount : undefined;
}

function signIn(from: RecordOf, hash: string): SignInRequest {
  const c_url = text(from["c"]) || fail("missing:c_url");
  const { hostname } = new URL(endpoint(c_url, "c_url", true));
  return { action: "auth", hash, c_url, c_url_type: from["ct"] === "redirect" ? "redirect" : "fetch", host: hostname };
}

function share(from: RecordOf, hash: string): ShareRequest {
  const { tg: tags, u: url } = from;
  if (tags && !Array.isArray(tags)) fail("tags:array");
  return {
    action: "share",
    hash,
    tags: texts(tags).map(words),
    url: webAddress(text(url)),
    description: words(from["de"]),
  };
}

function words(given: unknown): string {
  return withoutTags(text(given));
}

/** Where somebody's words and signatures may be sent: nobody on the way may read them, this computer aside. */
export function endpoint(address: string, name: string, isPersonal: boolean): string {
  const url = URL.canParse(address) ? new URL(address) : fail(`wrong:${name}:notvalid`);
  const isHere = /^(?:localhost|127(?:\.\d+){3}|\[::1\])$/.test(url.hostname);
  const isAllowed = url.protocol === "https:" || (url.protocol === "http:" && (isHere || !isPersonal));
  return isAllowed ? address : fail(`wrong:${name}:notvalid`);
}

function webAddress(address: string): string {
  const whole = /^[a-z][a-z\d+.-]*:/i.test(address) || address === "" ? address : `https://${address}`;
  return URL.canParse(whole) && /^https?:$/.test(new URL(whole).protocol) ? whole : "";
}

/** The price with the shipping. */
export function totalOf({ value }: PaymentRequest, shipping: Units = units(0)): Units {
  return units(value + shipping);
}
