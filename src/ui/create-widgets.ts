/** Puts all widgets together for one page. */
import { WidgetDialog } from "./dialog";
import { WidgetMenu } from "./menu";
import { pagePreloader, sitemessage, successCheck, topPreloader2 } from "./notes";
import { tooltipMobileDialog, WidgetPopover } from "./popover";
import type { WidgetHost, Widgets } from "./widgets";
import { WidgetWindow } from "./window";

export function createWidgets(host: WidgetHost): Widgets {
  return {
    wnd: (descriptor) => new WidgetWindow(host, descriptor),
    dialog: (options) => new WidgetDialog(host, options),
    ask: (question, options) =>
      new Promise((resolve) => {
        let answer = false;
        const dialog = new WidgetDialog(host, {
          ...options,
          html: question,
          success: () => (answer = true),
          onDestroy: () => resolve(answer),
        });
        if (!dialog.el) resolve(false);
      }),
    menuDialog: (options) => new WidgetMenu(host, options),
    tooltipMobileDialog: (options) => tooltipMobileDialog(host, options),
    tooltip: (options) => WidgetPopover.at(host, options),
    sitemessage,
    successCheck,
    globalpreloader: pagePreloader(host),
    topPreloader2,
  };
}
