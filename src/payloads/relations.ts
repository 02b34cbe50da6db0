/** Following and blocking. */
import type { Payload, RecordOf } from "./payload";
import { text } from "./reading";
import { Field } from "./fields";

abstract class Relation implements Payload {
  abstract readonly type: string;
  /** Of the other person. */
  readonly address = new Field("");

  validation(): string | undefined {
    return this.address.v ? undefined : "address";
  }

  serialize(): string {
    return this.address.v;
  }

  export(extended = false): RecordOf {
    return extended ? { type: this.type, vsaddress: this.address.v } : { address: this.address.v };
  }

  import({ address, vsaddress }: RecordOf): void {
    const found = text(vsaddress) || text(address);
    if (found) this.address.set(found);
  }
}

export class Subscribe extends Relation {
  readonly type = "subscribe";
}

/** With notices of every new post. */
export class SubscribePrivate extends Relation {
  readonly type = "subscribePrivate";
}

export class Unsubscribe extends Relation {
  readonly type = "unsubscribe";

  override export(extended = false): RecordOf {
    return extended ? super.export(true) : { type: this.type, ...super.export() };
  }
}

export class Blocking extends Relation {
  readonly type = "blocking";
}

export class Unblocking extends Relation {
  readonly type = "unblocking";
}
