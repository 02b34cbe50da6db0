/** Tells mini-apps about the account they work for: its balance and the acts that they asked for. */
import type { Queue } from "../queue/queue";
import type { CorvellaApplication } from "./application";
import { laterApps } from "./later/mini-apps";

const KEY = "apps";
const heard = new WeakSet<Queue>();

/** Makes the host of mini-apps anew. Runs whenever an account's session begins. */
export function initApplications(app: CorvellaApplication): void {
  app.apps.destroy();
  app.apps = laterApps;
  app.apps.init();

  app.Actions.clbk("change", KEY, () => {
    const account = app.Actions.getCurrentAccount();
    if (account) app.apps.emit("balance", account.actualBalance([account.address]));
  });
  // The queue keeps these for good, so it hears of them once
  if (heard.has(app.Actions)) return;
  heard.add(app.Actions);
  app.Actions.on("actionFiltered", ({ action }) => {
    const application = action.settings?.application;
    if (application) app.apps.emit("action", action.export(), application);
  });
}
