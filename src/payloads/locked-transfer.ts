/**
 * Coins for a post's author that open only with a secret. It is a kind of its own, so that nothing takes it for a plain payment. It knows the
 * script that locks them, and never the secret.
 */
import { hexToBytes } from "../base/hex-bytes";
import { classify, types } from "../chain/templates";
import { Field, ListField } from "./fields";
import type { Payload, RecordOf } from "./payload";
import { text, texts } from "./reading";

export class LockedTransfer implements Payload {
  readonly type = "htls";
  /** Whose coins may be spent; the change goes to the first. */
  readonly source = new ListField<string>();
  /** Whom the script names. */
  readonly reciever = new Field("");
  /** Whole coins with decimals. */
  readonly amount = new Field(0);
  /** Whether the fee comes on top of the amount or out of it. */
  readonly feemode = new Field<"exclude" | "include">("include");
  /** In hex. */
  readonly script = new Field("");

  /** Nobody could ever open what goes to any other script. */
  validation(): string | undefined {
    const isHex = /^(?:[\da-f]{2})+$/.test(this.script.v);
    return isHex && classify.output(hexToBytes(this.script.v)) === types.HTLC ? undefined : "validation";
  }

  export(): RecordOf {
    const { type, source, reciever, amount, feemode, script } = this;
    return { type, source: source.get(), reciever: reciever.v, amount: amount.v, feemode: feemode.v, script: script.v };
  }

  import({ source, reciever, amount, feemode, script }: RecordOf): void {
    this.source.set(texts(source));
    this.reciever.set(text(reciever));
    this.amount.set(Number(amount));
    this.feemode.set(feemode === "exclude" ? "exclude" : "include");
    this.script.set(text(script));
  }
}
