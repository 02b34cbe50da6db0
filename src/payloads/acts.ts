/**
 * The kinds of acts, and what screens get to see of each. Types alone: who shows acts doesn't load the code that writes them. For
 * acts that the queue has in hand, see `ShownOf` there.
 */
import type { kits } from "./kits";

type Payloads = { [Key in keyof typeof kits.c]: InstanceType<(typeof kits.c)[Key]> }[keyof typeof kits.c];
export type ActKind = Payloads["type"];
export type PayloadOf<Kind extends ActKind> = Extract<Payloads, { readonly type: Kind }>;

/** What can be read of a payload, without what changes and sends it. */
type Fields<Act> = {
  readonly [Key in keyof Act as Act[Key] extends (...values: never) => unknown ? never : Key]: Act[Key] extends {
    readonly v: infer Value;
  }
    ? { readonly v: Value }
    : Act[Key];
};
/** Acts that say something are shown as records of their own, the others as their fields. */
type Content<Act> = Act extends { alias(...values: never): infer Shown } ? Shown : Fields<Act>;

/** An act of anybody. Where its content has an `address`, that is another person's or the author's; else it is the actor's. */
export type ActOf<Kind extends ActKind = ActKind> = Kind extends ActKind
  ? Content<PayloadOf<Kind>> & {
      readonly type: Kind;
      readonly txid: string;
      readonly actor: string;
    } & (Content<PayloadOf<Kind>> extends { readonly address: unknown } ? unknown : { readonly address: string })
  : never;

export type ActStatus = "relay" | "sent" | "completed" | "rejected";

/** What has become of an act. Asking for its `type` tells what `alias` is. */
export type ActionOutcome<Kind extends ActKind = ActKind> = Kind extends ActKind
  ? { readonly type: Kind; readonly alias: ActOf<Kind>; readonly status: ActStatus }
  : never;

export function outcomeOf(alias: ActOf, status: ActStatus): ActionOutcome {
  return { type: alias.type, alias, status } as ActionOutcome;
}
