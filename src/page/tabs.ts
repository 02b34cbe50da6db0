/** Other sites that the application itself opens; links do so by themselves. */
import { announcedShell } from "./system";

/**
 * Opens another site in a tab, which gets no hold of this page. The browsers inside other applications often have no
 * tabs: there the site takes this page's place.
 */
export function openTab(address: string, features = ""): void {
  // Not with "noopener": then browsers don't say whether they have opened one
  const tab = window.open(address, "_blank", features);
  if (tab) separate(tab);
  // The desktop application has opened the site outside by now
  else if (announcedShell()?.kind !== "desktop") location.assign(address);
}

/**
 * Without "noopener" the new tab begins with a copy of what this one keeps for itself: whoever came back from that site would be signed in,
 * also to an account that was to end with this tab.
 */
function separate(tab: Window): void {
  tab.opener = null;
  // Some phones open the site in this very tab
  if (tab === window) return;
  try {
    tab.sessionStorage.clear();
  } catch {
    // Forbidden by the person's settings: then there is no copy
  }
}
