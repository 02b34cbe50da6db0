/** The applications for phones and computers: invitations, downloads and updates. */
import type { Catalogue } from "../../texts";

export const texts = (): Catalogue => ({
  loc_caption: "Hallo",
  popupApplicationTitle: "Besser auf dem Computer",
  popupApplicationText: "Die Anwendung hebt Videos für später auf, geht durch Tor und spricht selbst mit dem Netzwerk.",
  popupApplicationDownload: (application) => `${application} herunterladen`,
});
