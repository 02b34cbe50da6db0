/** A boost on its way, as it is shown. Its `txid` is its own, not the post's. */
import { COIN, unitsOf } from "../base/amounts";
import type { RecordOf } from "./payload";
import { text } from "./reading";
import { Shown } from "./shown";

export class pBoost extends Shown {
  readonly type = "contentBoost";
  /** The post. */
  content = "";
  /** Base units. */
  amount = 0;

  static from(from: RecordOf): pBoost {
    const boost = new pBoost();
    boost._import(from);
    return boost;
  }

  _import({ content, amount }: RecordOf): void {
    this.content = text(content);
    this.amount = unitsOf(text(amount)) || 0;
  }

  export(): RecordOf {
    return { content: this.content, amount: this.amount / COIN };
  }
}
