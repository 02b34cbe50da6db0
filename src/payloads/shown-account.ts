/** An account's settings as screens show them. */
import type { Settings } from "./account";
import type { RecordOf } from "./payload";
import { parsed, record, text } from "./reading";
import { Shown } from "./shown";

/** On, off, or never chosen. */
export type Switch = boolean | "";
export const isSwitch = (value: unknown): value is Switch => value === "" || typeof value === "boolean";

export class pSettings extends Shown {
  readonly type = "accSet";
  /** The post on top of its page. */
  pin = "";
  /**
   * The account takes part unless this is `false`. Where it is missing, there have never been settings, and it doesn't.
   */
  monetization: Switch | undefined = undefined;
  /** Coins for a month of a paid subscription. */
  paidsubscription = 0;
  cover = "";
  address = "";

  static from(from: RecordOf): pSettings {
    const settings = new pSettings();
    settings._import(from);
    return settings;
  }

  _import({ d }: RecordOf): void {
    const { pin, monetization, address, cover, paidsubscription } = record(parsed(d));
    this.pin = text(pin);
    this.monetization = monetization === undefined || isSwitch(monetization) ? monetization : "";
    this.address = text(address);
    this.cover = text(cover);
    this.paidsubscription = Number(paidsubscription) || 0;
  }

  export(): RecordOf {
    const { pin, monetization, address, cover, paidsubscription } = this;
    return { d: { pin, monetization, address, cover, paidsubscription } };
  }

  clone(): pSettings {
    return pSettings.from(this.export());
  }

  /** A payload that changes them. */
  async alias(): Promise<Settings> {
    const { Settings: Payload } = await import("./account");
    const payload = new Payload();
    payload.import(this.export());
    return payload;
  }
}
