/**
 * The keypad for the PIN. The lock's cover opens it to unlock; settings open it in a window:
 *
 *     nav.api.load({ id: "pinlock", inWnd: true, eid: "pinlocksettings", essenseData: { mode: "set" } });
 */

declare module "../../frame/load-record" {
  interface ScreenData {
    pinlock: PinOptions;
  }
}

export type PinMode = "unlock" | "set" | "change" | "disable";

export interface PinOptions {
  /** "unlock" if it is missing. */
  readonly mode?: PinMode;
  /** Called when the PIN is set, changed or removed; the window closes. */
  readonly onsuccess?: (outcome: "enabled" | "changed" | "disabled") => void;
}
