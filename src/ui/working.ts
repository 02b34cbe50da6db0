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

/** Whether a button's work still goes on. It takes no second press meanwhile, or it would do that work twice. */
export function isWorking(button: Element): boolean {
  return button.ariaBusy === "true";
}
