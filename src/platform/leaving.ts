/**
 * Signing out. Without its secret words an account is lost once it has left the device, so people who may not have kept
 * theirs are asked first.
 */
import type { Application } from "../frame/application";
import { copycleartext } from "../page/clipboard";
import { html, type Content } from "../ui/html";
import { forgetUnsent, hasUnsent } from "./posts/unsent";
import { noteReminder } from "./session/secret-question";

type App = Pick<Application, "localization" | "reload" | "sdk" | "settings" | "shell" | "user" | "widgets">;

/** Milliseconds before the application ends, so that the menu can close first. */
const EXIT_DELAY = 100;

/**
 * Asks people who may not have kept their secret words whether they go on all the same; `yes` is that button's text.
 * Answers true at once for everybody else.
 */
export async function goesWithoutWords(
  { localization, sdk, user, widgets }: Omit<App, "reload" | "settings" | "shell">,
  yes: Content,
): Promise<boolean> {
  if (!sdk.registrations.showprivate()) return true;
  noteReminder(user.address.value);
  const { e } = localization;
  const copy = async () => {
    const secret = await user.secret();
    const isCopied = secret !== undefined && (await copycleartext(secret));
    widgets.sitemessage(e(isCopied ? "successfullycopied" : "secretLocked"));
  };
  const question = html`
    <div class="stack">
      <p>${e("signoutKey")}</p>
      <button class="button" @click=${() => void copy()}>${e("copyprivkey")}</button>
    </div>
  `;
  return widgets.ask(question, { header: e("rtip1"), btn1text: yes, btn1kind: "danger", btn2text: e("dcancel") });
}

/**
 * Signs out. That also deletes words that were written and not sent, so people are asked about them. When an account
 * ends in another way, nobody can be asked: then they stay until it is back.
 */
export async function signOut(app: App): Promise<void> {
  const { localization, settings, shell, user, widgets } = app;
  const { e } = localization;
  await localization.more("interface").catch(() => {});
  // On Android the same button also closes the application, so a menu asks which of the two is meant
  if (shell.kind === "phone" && !shell.ios && !(await wantsToLeaveAccount(app))) return;
  if (!(await goesWithoutWords(app, e("signout")))) return;
  const answers = { btn1text: e("signout"), btn1kind: "danger", btn2text: e("dcancel") } as const;
  const address = user.address.value;
  if (hasUnsent(settings, address) && !(await widgets.ask(e("signoutUnsent"), answers))) return;
  try {
    await user.signout();
  } finally {
    await app.reload({ href: "authorization" });
  }
  // Only now: a field that was still open would store its words again
  await forgetUnsent(settings, address);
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
    const end = () => void setTimeout(() => (shell.plugins.exit ? shell.plugins.exit() : window.close()), EXIT_DELAY);
    widgets.menuDialog({ items: [item(e("logoutaccount"), true), item(e("closeapplication"), false, end)] });
  });
}
