/** The small mark beside one's own name while the account isn't registered yet, or is locked. */
import type { Application } from "../../frame/application";
import { html, icon, type Template } from "../../ui/html";

type App = Pick<Application, "localization" | "sdk" | "user">;

export function registrationProgressIcon({ user, sdk, localization }: App): Template | "" {
  const status = user.userRegistrationStatus();
  const isLocked = sdk.user.reputationBlockedMe();
  if (status === "registered" && !isLocked) return "";
  const text = localization.lookup(isLocked ? "lockedaccount" : `registration_${status}`);
  return html`
    <span
      class="registrationProgressIcon ${isLocked ? "blocked" : status}"
      role="img"
      title="${text}"
      aria-label="${text}"
    >
      ${icon(isLocked ? "prohibit" : "hourglass-medium", "small")}
    </span>
  `;
}
