/** What goes to the sellers whose requests somebody pays. */
import { CodedError } from "../../base/coded-error";
import { record } from "../../payloads/reading";
import type { PaymentRequest } from "./outside-requests";
import type { PaymentRecord, Shipment } from "./payments.service";

const HEADERS = { Accept: "application/json", "Content-Type": "application/json;charset=utf-8" };
/** In the order in which sellers get them. */
const FIELDS = ["name", "country", "address", "address2", "city", "state", "zipcode"] as const;
/** Only Americans have these. */
const AMERICAN: readonly string[] = ["address2", "state"];
/** Milliseconds after which a seller counts as out of reach. */
const PATIENCE = 30_000;

export function fieldsOf(shipment: Shipment): Shipment {
  const isAsked = (key: (typeof FIELDS)[number]) =>
    AMERICAN.includes(key) ? shipment.country === "US" && shipment[key] : shipment[key] !== undefined;
  return Object.fromEntries(FIELDS.filter(isAsked).map((key) => [key, shipment[key]]));
}

/** For a seller who is told in the background. */
export async function tell(request: PaymentRequest, entry: PaymentRecord, account: string): Promise<unknown> {
  const { tx: _, ...payload } = record(request.payload);
  const { email, phone, shipment, txid } = entry;
  const news = {
    tx: txid,
    ...payload,
    ...(phone && { phone }),
    ...(email && { email }),
    ...(shipment && { shipment: fieldsOf(shipment) }),
    ...(!request.anonimus && { account }),
  };
  return post(request.c_url, JSON.stringify(news));
}

/** Answers what the seller says; nothing when that is nothing. A shop in maintenance says "200" with a page for people, and has heard nothing. */
export async function post(address: string, body: string): Promise<unknown> {
  const signal = AbortSignal.timeout(PATIENCE);
  const question = { method: "POST", mode: "cors", credentials: "omit", headers: HEADERS, body, signal } as const;
  const answer = await fetch(address, question);
  const words = await answer.text();
  if (answer.ok) return words.trim() === "" ? undefined : (JSON.parse(words) as unknown);
  throw refusalIn(words) ?? new CodedError(answer.status);
}

function refusalIn(words: string): CodedError | undefined {
  try {
    const { error } = record(JSON.parse(words));
    return error ? refusal(error) : undefined;
  } catch {
    return undefined;
  }
}

/** In the seller's own words. */
export function refusal(error: unknown): CodedError {
  return new CodedError(typeof error === "string" ? error : JSON.stringify(error));
}
