/** What the settings need of the PIN lock. Nothing of it is shown while there is none, or where it can't work. */
import type { Application } from "../../frame/application";

export interface PinLock {
  readonly timeouts: readonly number[];
  readonly clbks: { readonly change: Map<string, () => void> };
  available(): boolean;
  enabled(): boolean;
  /** Minutes. */
  getTimeout(): number;
  setTimeout(minutes: number): void;
}

export async function findPinLock({ sdk }: Application): Promise<PinLock | undefined> {
  const { pinlock } = sdk as { readonly pinlock?: { load(): Promise<PinLock> } };
  const lock = await pinlock?.load().catch(() => undefined);
  // A PIN that is set can be changed and removed, also where no other could be set
  return lock && (lock.enabled() || lock.available()) ? lock : undefined;
}
