/** A server no longer accepts the sign-in: signs out, opens the sign-in screen and says so. */
import { Shared } from "../base/async";
import type { Application } from "./application";

/** Several requests may hear it at the same time. */
const running = new Shared<void>();

export function unathorizated(
  app: Pick<Application, "user" | "reload" | "widgets" | "localization">,
  ignoreDialog = false,
): Promise<void> {
  return running.run("", async () => {
    if (!(await app.user.isState())) return;
    await app.user.signout();
    await app.reload({ href: "authorization" });
    if (ignoreDialog) return;
    const { e } = app.localization;
    app.widgets.dialog({ html: e("id189_1"), btn1text: e("okay"), btn2text: e("dcancel"), class: "accepting one" });
  });
}
