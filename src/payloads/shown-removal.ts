/** A removal as screens show it: an account has taken back a post or a collection. */
import type { Remove } from "./account";
import type { RecordOf } from "./payload";
import { text } from "./reading";
import { Shown } from "./shown";

export class pRemove extends Shown {
  readonly type = "contentDelete";
  /** Id of what is removed. */
  txidEdit = "";
  s = "";

  static from(from: RecordOf): pRemove {
    const remove = new pRemove();
    remove._import(from);
    return remove;
  }

  _import({ txidEdit, s }: RecordOf): void {
    this.txidEdit = text(txidEdit) || this.txidEdit;
    this.s = text(s) || this.s;
  }

  export(): RecordOf {
    const { txidEdit, s } = this;
    return { txidEdit, ...(s && { s }) };
  }

  isEmpty(): boolean {
    return !this.txidEdit && !this.s;
  }

  async alias(): Promise<Remove> {
    const { Remove: Payload } = await import("./account");
    const payload = new Payload();
    payload.txidEdit.set(this.txidEdit);
    return payload;
  }
}
