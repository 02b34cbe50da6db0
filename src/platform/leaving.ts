/** Ways out of an account. Whoever has never kept the words that open it would lose it with them, so they are asked first. */
import type { Application } from "../frame/application";
import { copycleartext } from "../page/clipboard";
import { html, type Content } from "../ui/html";
import { forgetUnsent, hasUnsent } from "./posts/unsent";
import { noteReminder } from "./session/secret-question";

type App = Pick<Application, "localization" | "reload" | "sdk" | "settings" | "shell" | "user" | "widgets">;

/** The menu closes first. */
const EXIT_DELAY = 100;

/** `yes` names what happens then. Answers at once for people who have their words. */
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

/** What was written and not sent goes, too, so people are asked. Where nobody could ask them, it waits for the account. */
export async function signOut(app: App): Promise<void> {
  const { localization, settings, shell, user, widgets } = app;
  const { e } = localization;
  await localization.more("interface").catch(() => {});
  // There the way out of the application is here, too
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
  // No field is left that could write it down again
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
