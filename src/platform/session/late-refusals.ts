/** Refusals that come when nobody stands beside their act any more: the page has gone meanwhile. */
import type { Application } from "../../frame/application";
import { exclusively } from "../../page/taking-turns";
import { rifticker } from "../../page/ticker";
import type { Action } from "../../queue/action";

/** The person, or a newer wish, has taken it back: no news to them. */
export const TAKEN_BACK: readonly unknown[] = ["actions_rejectedByUser", "actions_collision"];
/** Of which refusals the person has been told: acts' ids, the latest first. */
const TOLD = "toldrefusals";
const MOST_TOLD = 50;

/** An earlier page has begun it, and it was refused only now. */
export function isLeftOver({ added, updated }: Action): boolean {
  const since = performance.timeOrigin;
  return added.getTime() < since && (updated?.getTime() ?? 0) > since;
}

/**
 * Whether this tab has to tell of a refusal. All tabs hear of it, and the one that the person looks at tells, unless
 * somebody else than the act's author is signed in by then.
 */
export async function isFirstToTell(
  { deviceStorage, user }: Pick<Application, "deviceStorage" | "user">,
  id: string,
  author: string,
): Promise<boolean> {
  // Tabs in the background have no next frame until the person comes back to them
  await rifticker.frame();
  return exclusively(TOLD, () => {
    if (user.address.value !== author) return false;
    const told = (deviceStorage.getItem(TOLD) ?? "").split(" ");
    if (told.includes(id)) return false;
    deviceStorage.setItem(TOLD, [id, ...told].slice(0, MOST_TOLD).join(" "));
    return true;
  });
}
