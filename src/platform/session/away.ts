/** Accounts that somebody has left for another one, and may come back to. The settings forget an account that leaves the device. */
import type { ModuleSettings } from "../../frame/module-settings";

const PLACE = "away";

export function noteLeaving(settings: ModuleSettings, address: string, comesBack: boolean): void {
  if (comesBack) settings.set(PLACE, address, true);
  else settings.delete(PLACE, address);
}

/** Also in a page that was loaded since, and has never had the account's key. */
export function isAway(settings: ModuleSettings, address: string): boolean {
  return settings.get(PLACE, address) === true;
}
