/** The small mark beside one's own picture while the account isn't registered yet, or is locked. A press on it goes on with signing up. */
import type { Application } from "../../frame/application";
import { html, icon, type Template } from "../../ui/html";

type App = Pick<Application, "Actions" | "localization" | "nav" | "sdk" | "user" | "widgets">;

export function registrationProgressIcon(app: Pick<App, "localization" | "sdk" | "user">): Template | "" {
  const status = app.user.userRegistrationStatus();
  const isLocked = app.sdk.user.reputationBlockedMe();
  if (status === "registered" && !isLocked) return "";
  const text = textOf(app);
  return html`
    <span
      class="registrationProgressIcon ${isLocked ? "blocked" : status}"
      role="img"
      title="${text}"
      aria-label="${text}"
    >
      ${icon(isLocked ? "prohibit" : "hourglass-medium")}
    </span>
  `;
}

/**
 * Goes on with signing up where it has stopped. People without a name get one, a captcha that was closed comes again,
 * and all others hear what they wait for.
 */
export function goOnWithRegistration(app: App): void {
  const { Actions, nav, user, widgets } = app;
  if (!user.validate()) return void nav.api.load({ href: "registration", history: true }).catch(() => {});
  const account = Actions.getCurrentAccount();
  account?.releaseCheckInAnotherSession();
  void account?.processing();
  if (user.userRegistrationStatus() !== "not_in_progress") widgets.sitemessage(textOf(app));
}

function textOf({ localization, sdk, user }: Pick<App, "localization" | "sdk" | "user">): string {
  const key = sdk.user.reputationBlockedMe() ? "lockedaccount" : `registration_${user.userRegistrationStatus()}`;
  return String(localization.lookup(key));
}
