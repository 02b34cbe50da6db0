/** Leads people to the words that open their account. Asks first: whoever looks over their shoulder must not see them. */
import type { Application } from "../../frame/application";
import type { SecretQuestion } from "../../frame/services";
import { quietMoment, undisturbed } from "./quiet-moment";

type App = Pick<Application, "localization" | "nav" | "widgets">;

let isAsking = false;
/** Address of who was reminded last: once is enough for a visit. */
let reminded = "";

/** Another question has just told them. */
export function noteReminder(address: string): void {
  reminded = address;
}

/** Settles when the words stand, or nobody wants to see them now. */
export function showmykey(app: App, question: SecretQuestion): Promise<void> {
  return undisturbed(() => ask(app, question));
}

async function ask({ localization, nav, widgets }: App, question: SecretQuestion): Promise<void> {
  const { showsavelabel, text = "e13188", success = "e13261", cancel = "e13262", refused } = question;
  if (isAsking) return;
  isAsking = true;
  try {
    await localization.more("interface").catch(() => {});
    const { e } = localization;
    if (!(await widgets.ask(e(text), { btn1text: e(success), btn2text: e(cancel) }))) return refused?.();
  } finally {
    isAsking = false;
  }
  const essenseData = { dumpkey: true, showsavelabel };
  await nav.api.load({ id: "pkview", inWnd: true, history: true, essenseData }).catch(() => {});
}

/** Who has never said that they have their words hears of it once a visit, but not while they are signing up: there they see them. */
export async function remindOfWords(app: App & Pick<Application, "sdk" | "user">): Promise<void> {
  const { registrations } = app.sdk;
  const isDue = () => {
    const me = app.user.address.value;
    return me !== "" && me !== reminded && !registrations.isSigningUp && registrations.showprivate();
  };
  if (!isDue()) return;
  await quietMoment();
  if (!isDue()) return;
  reminded = app.user.address.value;
  await showmykey(app, { showsavelabel: true });
}
