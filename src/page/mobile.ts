import type { StatusBar } from "./status-bar";
export interface Mobile {
  readonly statusbar: StatusBar;
  readonly vibration: { small(alsoOnAndroid?: boolean): void };
}
