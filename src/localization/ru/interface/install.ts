/** The applications for phones and computers: invitations, downloads and updates. */
import type { Catalogue } from "../../texts";

export const texts = (): Catalogue => ({
  loc_caption: "Здравствуйте",
  popupApplicationTitle: "На компьютере удобнее",
  popupApplicationText: "Приложение сохраняет видео на потом, работает через Tor и само общается с сетью.",
  popupApplicationDownload: (application) => `Скачать ${application}`,
});
