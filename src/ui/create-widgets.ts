/** Puts all widgets together for one page. `late-widgets.ts` fetches them with their styles. */
import { guardPresses } from "./deliberate";
import { closeDialogs, WidgetDialog } from "./dialog";
import { stepOut } from "./layers";
import { WidgetMenu } from "./menu";
import { tooltipMobileDialog, WidgetPopover } from "./popover";
import { pagePreloader, topPreloader } from "./preloaders";
import { successCheck } from "./success-mark";
import { toasts } from "./toasts";
import type { WidgetHost, Widgets } from "./widgets";
import { WidgetWindow } from "./window";
import "./kit/layers.css";
import "./kit/windows.css";
import "./kit/choices.css";
import "./kit/dialogs.css";
import "./kit/menus.css";
import "./kit/notes.css";

export function createWidgets(host: WidgetHost): Widgets {
  guardPresses();
  return {
    prepare: () => Promise.resolve(),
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
    stepOut,
    closeQuestions: closeDialogs,
    menuDialog: (options) => new WidgetMenu(host, options),
    tooltipMobileDialog: (options) => tooltipMobileDialog(host, options),
    tooltip: (options) => WidgetPopover.at(host, options),
    sitemessage: toasts(),
    successCheck,
    globalpreloader: pagePreloader(host),
    topPreloader2: topPreloader(host),
  };
}
