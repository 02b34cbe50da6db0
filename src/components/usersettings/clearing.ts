/** The parts of the settings that delete something: waiting acts, what lies on the device, the account itself. */
import { codeOf } from "../../base/coded-error";
import type { Screen } from "../../frame/screen";
import type { LabelKey } from "../../localization/texts";
import { goesWithoutWords } from "../../platform/leaving";
import { clearDevice } from "../../platform/settings/clear-device";
import { html, type Template } from "../../ui/html";

type View = Screen<"usersettings">;

/**
 * Deletes waiting acts. Those that the network may have already stay: otherwise somebody would do them again, and pay
 * twice.
 */
export async function askToClearActs({ app, e, widgets }: View): Promise<void> {
  const account = app.Actions.getCurrentAccount();
  const question = twoLines(e("cleartempactions"), e("settingsActsStay"));
  const answers = { btn1text: e("dyes"), btn2text: e("dno"), btn1kind: "danger" } as const;
  if (!(await widgets.ask(question, answers))) return;
  if (!account) return;
  await account.inTurn(() => account.clear());
  // With its acts the account has forgotten its coins
  await account.updateUnspents().catch(() => undefined);
}

export async function askToClearDevice({ app, e, widgets }: View): Promise<void> {
  const question = twoLines(e("clearLocalGoes"), e("clearLocalStays"));
  const answers = { btn1text: e("yes"), btn2text: e("no"), btn1kind: "danger" } as const;
  if (!(await widgets.ask(question, { header: e("clearLocalQuestion"), ...answers }))) return;
  if (!(await goesWithoutWords(app, e("clearLocal")))) return;
  await clearDevice(app);
  location.reload();
}

function twoLines(goes: string, stays: string): Template {
  return html`
    <div class="stack" style="--gap: var(--space-2)">
      <p>${goes}</p>
      <p class="note">${stays}</p>
    </div>
  `;
}

const REASONS: readonly unknown[] = ["notprepared", "balance"];

export async function removeAccount({ app, e, sdk, user, widgets }: View): Promise<void> {
  const answers = { btn1text: e("removeAccountYes"), btn2text: e("ucancel"), btn1kind: "danger" } as const;
  if (!(await widgets.ask(e("removeAccountQuestion"), answers))) return;
  if (!(await goesWithoutWords(app, e("removeAccountYes")))) return;
  const address = user.address.value;
  let hide = () => {};
  const inform = (text: string) => widgets.dialog({ html: text, class: "one", btn1text: e("ok") });
  widgets.globalpreloader(true, false, true);
  try {
    const left = await sdk.user.deleteaccount((step) => {
      hide();
      hide = step ? widgets.sitemessage(e(`removeAccount_${step}`), { delay: "inf" }) : () => {};
    });
    widgets.globalpreloader(false);
    widgets.successCheck();
    await app.reload({ href: `authorn?address=${encodeURIComponent(address)}` });
    inform([e("removeAccount_success"), ...(left.length > 0 ? [e("removeAccount_left")] : [])].join(" "));
  } catch (error) {
    widgets.globalpreloader(false);
    const code = codeOf(error);
    const rest = code === "balance" ? app.Actions.getCurrentAccount()?.minutesOfRest : undefined;
    if (rest !== undefined) return void inform(e("removeAccountLater", rest));
    const text: LabelKey = REASONS.includes(code)
      ? `removeAccount_${code as "balance"}`
      : "removeAccount_undefinedError";
    inform(e(text));
  } finally {
    hide();
  }
}
