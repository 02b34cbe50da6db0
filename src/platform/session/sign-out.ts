/** Leaving an account. Who has never seen the words that open it would lose it with this step, and is asked first. */
import type { Application } from "../../frame/application";
import { copycleartext } from "../../page/clipboard";
import { html } from "../../ui/html";

type App = Pick<Application, "localization" | "reload" | "sdk" | "shell" | "user" | "widgets">;

export async function signOut(app: App): Promise<void> {
  const { localization, sdk, shell, user, widgets } = app;
  await localization.more("interface").catch(() => {});
  const { e } = localization;
  // There the way out of the application is here, too
  if (shell.kind === "phone" && !shell.ios && !(await wantsToLeaveAccount(app))) return;
  if (!sdk.registrations.showprivate()) return leave(app);
  const copy = async () => {
    const secret = await user.secret();
    const isCopied = secret !== undefined && (await copycleartext(secret));
    widgets.sitemessage(e(isCopied ? "successfullycopied" : "secretLocked"));
  };
  widgets.dialog({
    header: e("rtip1"),
    html: html`
      <p>${e("signoutKey")}</p>
      <button class="button" @click=${() => void copy()}>${e("copyprivkey")}</button>
    `,
    btn1text: e("signout"),
    btn1kind: "danger",
    btn2text: e("dcancel"),
    success: () => void leave(app),
  });
}

async function leave({ user, reload }: App): Promise<void> {
  try {
    await user.signout();
  } finally {
    await reload({ href: "authorization" });
  }
}

function wantsToLeaveAccount({ localization: { e }, shell, widgets }: App): Promise<boolean> {
  return new Promise((resolve) => {
    const item = (text: string, isWanted: boolean, act = () => {}) => ({
      text,
      action: (close: () => void) => {
        close();
        act();
        resolve(isWanted);
      },
    });
    const close = () => void setTimeout(() => (shell.plugins.exit ? shell.plugins.exit() : window.close()), 100);
    widgets.menuDialog({
      items: [item(e("logoutaccount"), true), item(e("closeapplication"), false, close)],
    });
  });
}
