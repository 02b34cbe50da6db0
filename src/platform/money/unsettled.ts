/**
 * Notes of orders, from the press until they have arrived, for all tabs of the device and later visits. An order that
 * was refused may arrive all the same, so whoever pays the same people from another form goes on with it: then only one
 * of both can count. For `OnePayment`.
 */
import type { Payload } from "../../payloads/payload";
import { MINUTE } from "../../queue/host";
import { optionsOf } from "../../queue/options";
import type { Outcome } from "./orders.service";
import { Untold } from "./untold";

interface Services {
  readonly user: { readonly address: { readonly value: string } };
  readonly platform: { readonly currentBlock: number };
}

/** When something was noted. */
export interface Moment {
  /** Milliseconds since 1970 by the device's clock, which may have been set since. */
  readonly time: number;
  /** Of the chain; 0 when it wasn't known. Older notes have none. */
  readonly height?: number;
}

export interface Note extends Moment {
  /** The form that has it. Once another one has gone on with it, it is no longer the first one's. */
  readonly form: string;
  /** It was noted with a press, not with a refusal. */
  readonly isPress: boolean;
  /** Everybody whom it may pay, and all that it may burn coins for. Older notes name only the latest. */
  readonly receivers: string | readonly string[];
  /** Its acts that were refused. Older notes say, too, what each would have paid. */
  readonly refused: readonly (string | readonly [act: string, payment: string])[];
}

type Outcomes = ReadonlyMap<string, Outcome | undefined>;

/** A day of blocks. Later nothing of a refused payment turns up, and who pays the same people means another one. */
const DOUBTFUL = 1440;
/** So long after a press the network may still be asked about the attempts before it. */
const BEGINNING = 2 * MINUTE;

export const notesOf = (services: Pick<Services, "user">) => new Untold<Note>("unsettled", services);

export class Unsettled {
  readonly #notes: Untold<Note>;
  readonly #platform: Services["platform"];

  constructor(services: Services) {
    this.#notes = notesOf(services);
    this.#platform = services.platform;
  }

  get now(): Required<Moment> {
    return { time: Date.now(), height: this.#platform.currentBlock };
  }

  get orders(): readonly string[] {
    return [...this.#notes.orders.keys()];
  }

  get(order: string): Note | undefined {
    return this.#notes.orders.get(order);
  }

  /** `payload`: what is paid now, unless that is noted already. */
  add(
    order: string,
    payload: Payload | undefined,
    note: Omit<Note, "receivers" | keyof Moment> & Partial<Moment>,
  ): void {
    const earlier = this.get(order)?.receivers ?? [];
    const receivers = [...new Set([earlier, payload ? nameOf(receiversOf(payload)) : []].flat())];
    for (const [other, known] of this.#notes.orders) {
      if (this.#isOld(known)) this.#notes.remove(other);
      // Its day begins when somebody can tell the height
      else if (!known.height) this.#notes.add(other, { ...known, height: this.#platform.currentBlock });
    }
    this.#notes.add(order, { ...this.now, ...note, height: note.height || this.#platform.currentBlock, receivers });
  }

  remove(order: string): void {
    this.#notes.remove(order);
  }

  /** The refused orders for some of the same people. `outcomes`: what has become of each. */
  doubtfulFor(payload: Payload, outcomes: Outcomes): readonly (readonly [order: string, note: Note])[] {
    return [...this.#notes.orders].filter(
      ([order, note]) => !this.#isOld(note) && mayArrive(note, outcomes.get(order)) && paysSomeOf(note, payload),
    );
  }

  /** The one of them with which a payment has to go on. */
  findFor(payload: Payload, outcomes: Outcomes): string | undefined {
    const doubtful = this.doubtfulFor(payload, outcomes);
    const people = nameOf(receiversOf(payload));
    const [order] =
      // An order that has arrived is told before anything else is paid
      doubtful.find(([id]) => outcomes.get(id)?.status === "sent") ??
      doubtful.find(([, { receivers }]) => [receivers].flat().includes(people)) ??
      doubtful[0] ??
      [];
    return order;
  }

  /** All that somebody has pressed for some of the same people, and not been told of. */
  ordersFor(payload: Payload): readonly string[] {
    return [...this.#notes.orders].filter(([, note]) => paysSomeOf(note, payload)).map(([order]) => order);
  }

  isForOthers(order: string, payload: Payload): boolean {
    const note = this.get(order);
    return note !== undefined && !paysSomeOf(note, payload);
  }

  /** By the chain: as long as it can't tell, a refused payment may still arrive, whatever the device's clock says. */
  #isOld({ height }: Note): boolean {
    return height ? this.#platform.currentBlock - height >= DOUBTFUL : false;
  }
}

/** What is known when a form is pressed. */
interface Press {
  /** The form's own order: nothing of it was refused yet, something was, or another form has gone on with it since. */
  readonly own: "fresh" | "refused" | "taken";
  /** Nobody knows yet whether the own order has arrived. */
  readonly isUnclear: boolean;
  /** The own order was pressed for other people than now. */
  readonly isForOthers: boolean;
  /** An order for some of the same people that was refused and may arrive all the same. "beginning": it is just being pressed again. */
  readonly earlier: "refused" | "beginning" | undefined;
}

/** Which order a press belongs to. "busy": nobody can tell yet, so nothing may be paid and the form keeps its order. */
export function orderFor({ own, isUnclear, isForOthers, earlier }: Press): "own" | "new" | "earlier" | "busy" {
  // What comes of the other form's press may be this form's own attempt
  if (own === "taken" && isUnclear && !isForOthers) return "busy";
  if (!earlier) return own === "taken" ? "new" : "own";
  // The form's own refused attempts may still arrive
  if (own === "refused" && !isForOthers) return "own";
  // Pressed in another form, or in a page which is gone: nobody can tell the two apart
  return earlier === "beginning" ? "busy" : "earlier";
}

/** Its acts that were refused. */
export function refusedOf(note: Note | undefined): ReadonlySet<string> {
  return new Set(note?.refused.map((act) => (typeof act === "string" ? act : act[0])));
}

/** Pressed again, and what is known of it is still the refusal before. */
export function isBeginning(note: Note, outcome: Outcome | undefined): boolean {
  const isBefore = isRefused(note, outcome) && refusedOf(note).has(outcome?.actionId ?? "");
  return note.isPress && isBefore && isWithin(BEGINNING, note.time);
}

/** Pressed in another tab, which may not have given the order to the queue yet. */
export function isUnheard(note: Note | undefined, outcome: Outcome | undefined): boolean {
  return outcome === undefined && note?.isPress === true && isWithin(BEGINNING, note.time);
}

/**
 * Whether the order was refused. The queue says "unclear" while another form presses it again, or the device is full.
 */
function isRefused(note: Note, outcome: Outcome | undefined): boolean {
  return outcome?.status === "refused" || (outcome?.status === "unclear" && refusedOf(note).has(outcome.actionId));
}

/** The person was told that it is refused, and nothing since. */
function mayArrive(note: Note, outcome: Outcome | undefined): boolean {
  const isSentAfterAll = outcome?.status === "sent" && (outcome.isLate || refusedOf(note).has(outcome.actionId));
  return isRefused(note, outcome) || isSentAfterAll;
}

/** Whether a payment is for some of the same people: a refused list may have been changed since. */
function paysSomeOf({ receivers }: Note, payload: Payload): boolean {
  const known = new Set([receivers].flat().flatMap((people) => JSON.parse(people) as readonly string[]));
  return receiversOf(payload).some((receiver) => known.has(receiver));
}

/** The addresses that get its coins. A boost has none: there it is the post. Locked coins take the place of no plain ones. */
function receiversOf(payload: Payload): readonly string[] {
  const { burn, destination } = optionsOf(payload);
  if (burn) return [burn(payload)];
  return destination?.(payload).map(({ address, script }) => (script ? `locked ${address}` : address)) ?? [];
}

/** The same people in another order, or one of them in several pieces, are still the same. */
function nameOf(receivers: readonly string[]): string {
  return JSON.stringify([...new Set(receivers)].toSorted());
}

/** By a clock that may have been set back since. */
function isWithin(span: number, time: number): boolean {
  return Math.abs(Date.now() - time) < span;
}
