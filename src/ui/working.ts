/** Buttons of windows, dialogs and menus whose work takes time. */

/** Shows that a button works until the promise has settled. */
export async function working<Result>(button: Element, work: Promise<Result>): Promise<Result> {
  button.ariaBusy = "true";
  try {
    return await work;
  } finally {
    button.ariaBusy = null;
  }
}

/** What still works takes no second press, or it would do it twice. */
export function isWorking(button: Element): boolean {
  return button.ariaBusy === "true";
}
