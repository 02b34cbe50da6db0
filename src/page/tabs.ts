/** Other sites that the application itself opens; links do so by themselves. */
import { announcedShell } from "./system";

/**
 * Opens another site in a tab, which gets no hold of this page. The browsers inside other applications often have no
 * tabs: there the site takes this page's place.
 */
export function openTab(address: string, features = ""): void {
  // Not with "noopener": then browsers don't say whether they have opened one
  const tab = window.open(address, "_blank", features);
  if (tab) tab.opener = null;
  // The desktop application has opened the site outside by now
  else if (announcedShell()?.kind !== "desktop") location.assign(address);
}
