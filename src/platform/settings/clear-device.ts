/**
 * Forgets what the application has stored on the device: choices, drafts, what it remembers of the network. What nobody could bring back
 * stays.
 */
import type { Application } from "../../frame/application";
import { PICTURES } from "../../net/worker/kept-files";
import { forgetPictures } from "../../page/kept-pictures";
import { TYPED_KEYS } from "../../queue/actions";
import { ACTS } from "../../queue/host";

type App = Pick<Application, "Actions" | "deviceStorage">;

const KEPT: readonly RegExp[] = [
  // Accounts with their words, and who still has to be reminded of them
  /^(?:mnemonic|useraddress|signouts|stay|registrations)$/,
  /^needshowkey_/,
  /^pool(?:$|\.)/,
  // The PIN lock, which clearing must not open
  /^pinlock_/,
  // Acts that may be out: whoever did them again would pay twice
  new RegExp(`^(?:${ACTS}|proven_coins|${TYPED_KEYS})$`),
  /^untold /,
];

/**
 * Takes back acts that haven't left the device. Then the page has to load anew, or it would store its old state again.
 */
export async function clearDevice({ Actions, deviceStorage }: App): Promise<void> {
  for (const account of Actions.getAccounts().values()) await account.inTurn(() => account.clear());
  for (const key of deviceStorage.keys()) if (!KEPT.some((kept) => kept.test(key))) deviceStorage.removeItem(key);
  await forgetPictures("").catch(() => {});
  // Pages without https have no `caches`
  await (globalThis as Partial<WindowOrWorkerGlobalScope>).caches?.delete(PICTURES).catch(() => {});
}
