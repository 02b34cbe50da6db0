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
  /** `unlock` without one. */
  readonly mode?: PinMode;
  /** The PIN is as it was wanted; the window closes. */
  readonly onsuccess?: (outcome: "enabled" | "changed" | "disabled") => void;
}
