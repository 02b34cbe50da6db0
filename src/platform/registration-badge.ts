/** The small mark beside one's own name while the account isn't registered yet, or is locked. */
import type { Application } from "../frame/application";
import type { TextKey } from "../localization/texts";
import { html, icon, type Template } from "../ui/html";

export function registrationProgressIcon({ user, sdk, localization }: Application): Template | "" {
  const status = user.userRegistrationStatus();
  const isLocked = sdk.user.reputationBlockedMe();
  if (status === "registered" && !isLocked) return "";
  const key = isLocked ? "lockedaccount" : (`registration_${status}` as TextKey);
  const text = localization.e(key as "lockedaccount");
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
