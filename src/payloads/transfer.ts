/** A plain payment. */
import { coinsOf, type Units } from "../base/amounts";
import { Field, ListField } from "./fields";
import type { Payload, RecordOf } from "./payload";
import { text, texts } from "./reading";

export interface Receiver {
  readonly address: string;
  /** Whole coins with decimals. */
  readonly amount: number | string;
}

export class Transaction implements Payload {
  readonly type = "transaction";
  /** Whose coins may be spent; the change goes to the first. */
  readonly source = new ListField<string>();
  readonly reciever = new ListField<Receiver>(undefined, (receivers) =>
    receivers.filter(({ address, amount }) => address && Number(amount)),
  );
  /** Whether the fee comes on top of the amounts or out of them. */
  readonly feemode = new Field<"exclude" | "include">("exclude", undefined, (mode) =>
    mode === "include" ? "include" : "exclude",
  );
  readonly message = new Field("");

  /** Spends coins of the `source` addresses. */
  static to(
    receivers: readonly { readonly address: string; readonly amount: Units }[],
    source: readonly string[],
    { message = "", feemode = "exclude" }: { readonly message?: string; readonly feemode?: "exclude" | "include" } = {},
  ): Transaction {
    const transfer = new Transaction();
    transfer.source.set(source);
    transfer.reciever.set(receivers.map(({ address, amount }) => ({ address, amount: coinsOf(amount) })));
    transfer.feemode.set(feemode);
    transfer.message.set(message);
    return transfer;
  }

  validation(): string | undefined {
    return undefined;
  }

  export(): RecordOf {
    const { type, reciever, feemode, message, source } = this;
    return { type, reciever: reciever.get(), feemode: feemode.v, message: message.v, source: source.get() };
  }

  import({ reciever, feemode, message, source }: RecordOf): void {
    this.reciever.set(Array.isArray(reciever) ? (reciever as readonly Receiver[]) : []);
    this.feemode.set(feemode as "include");
    this.message.set(text(message));
    this.source.set(texts(source));
  }
}
