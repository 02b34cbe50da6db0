/**
 * For questions that nobody has asked for, and which cover the page: they come one after another, and wait until nobody is typing or writing
 * down secret words.
 */
import { Scope } from "../../base/scope";

/** Milliseconds after the last letter. */
const PAUSE = 3000;
const LOOK = 250;
const UNDISTURBED = ".phrase, .secret-key, [role='alertdialog'], .captcha-form";
const FIELDS = "textarea, [contenteditable='true'], input:not([type=checkbox], [type=radio], [type=range])";

let held = 0;

/** Until this has settled nothing comes between: what it shows may still be on its way. */
export async function undisturbed<Result>(work: () => Promise<Result>): Promise<Result> {
  held += 1;
  try {
    return await work();
  } finally {
    held -= 1;
  }
}

export function quietMoment(): Promise<void> {
  return new Promise((resolve) => {
    const scope = new Scope();
    // Whoever is in a field may have typed a moment ago
    let typed = isWriting() ? performance.now() : -Infinity;
    const look = () => {
      if (isBusy() || (isWriting() && performance.now() - typed < PAUSE)) return;
      scope.close();
      resolve();
    };
    scope.listen(document, "input", () => (typed = performance.now()), { capture: true });
    scope.interval(look, LOOK);
    look();
  });
}

function isWriting(): boolean {
  const { activeElement } = document;
  if (!activeElement?.matches(FIELDS)) return false;
  return ("value" in activeElement ? String(activeElement.value) : (activeElement.textContent ?? "")).trim() !== "";
}

function isBusy(): boolean {
  return held > 0 || [...document.querySelectorAll(UNDISTURBED)].some((el) => el.checkVisibility());
}
