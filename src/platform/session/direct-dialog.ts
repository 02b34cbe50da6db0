/** The question that a start without network ends with. */
import type { Application } from "../../frame/application";

/** No server answers, but this computer has a proxy of its own. The question goes when one does. */
export async function directdialog(
  { api, widgets, localization }: Pick<Application, "api" | "localization" | "widgets">,
  id: string,
): Promise<void> {
  const { e } = localization;
  await new Promise<void>((resolve) => {
    const dialog = widgets.dialog({
      class: "zindexsplash",
      html: e("pdirectdialog"),
      btn1text: e("dyes"),
      btn2text: e("dno"),
      success: () => {
        void api.set.current(id).catch(() => {});
        return true;
      },
      onDestroy: resolve,
    });
    void api.wait.ready("useexternal").then(() => dialog.destroy());
  });
}
