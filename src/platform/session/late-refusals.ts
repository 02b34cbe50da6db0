/** Refusals that come when nobody stands beside their act any more: the page has gone meanwhile. */
import type { Application } from "../../frame/application";
import { exclusively } from "../../page/taking-turns";
import type { Action } from "../../queue/action";

/** Of which refusals the person has been told: acts' ids, the latest first. */
const TOLD = "toldrefusals";
const MOST_TOLD = 50;

/** An earlier page has begun it, and it was refused only now. */
export function isLeftOver({ added, updated }: Action): boolean {
  const since = performance.timeOrigin;
  return added.getTime() < since && (updated?.getTime() ?? 0) > since;
}

/** All windows hear of a refusal, some only when the person comes back to them. */
export function isFirstToTell({ deviceStorage }: Pick<Application, "deviceStorage">, id: string): Promise<boolean> {
  return exclusively(TOLD, () => {
    const told = (deviceStorage.getItem(TOLD) ?? "").split(" ");
    if (told.includes(id)) return false;
    deviceStorage.setItem(TOLD, [id, ...told].slice(0, MOST_TOLD).join(" "));
    return true;
  });
}
