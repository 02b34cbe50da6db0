/** Whoever saves a change is asked before it takes the place of what another device has published meanwhile. Posts and collections use it. */
import { waitPromise } from "../../base/wait";
import type { Application } from "../../frame/application";

interface Change {
  /** What it changes, as that was when the change began. */
  readonly began: string | undefined;
  /** The same as this device knew it last. */
  readonly known: string | undefined;
  /** The same as nodes have it. */
  readonly find: () => Promise<string | undefined>;
}

/** Milliseconds. Nodes that say nothing don't keep a change back. */
const ANSWER = 3000;

export async function mayReplace(
  { localization: { e }, widgets }: Pick<Application, "localization" | "widgets">,
  { began, known, find }: Change,
): Promise<boolean> {
  const found = await Promise.race([find().catch(() => undefined), waitPromise(ANSWER)]);
  if ((found ?? known) === began) return true;
  return widgets.ask(e("changeOutdated"), { btn1text: e("dyes"), btn2text: e("dno") });
}
