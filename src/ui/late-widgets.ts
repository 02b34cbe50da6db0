/**
 * The application's widgets. Their code and styles come after the first screen, or with the first that somebody asks for; from then on
 * each opens at once.
 */
import { CodedError } from "../base/coded-error";
import type { WidgetHost, Widgets } from "./widgets";

export function lateWidgets(host: WidgetHost): Widgets {
  let widgets: Widgets | undefined;
  let loading: Promise<Widgets> | undefined;
  const load = () =>
    (loading ??= import("./create-widgets").then(
      ({ createWidgets }) => (widgets = createWidgets(host)),
      (error: unknown) => {
        // The next one tries again
        loading = undefined;
        throw new CodedError("notloaded", { cause: error });
      },
    ));

  /**
   * Shows something as soon as the code is there. `never` is called if it was closed before that, or if the code didn't
   * come: then the widget can't tell its own end.
   */
  const soon = <Shown>(show: (from: Widgets) => Shown, end: (shown: Shown) => void, never?: () => void) => {
    let shown: Shown | undefined;
    let isOver = false;
    const giveUp = () => {
      if (!isOver) never?.();
      isOver = true;
    };
    load().then((from) => {
      if (!isOver) shown = show(from);
    }, giveUp);
    return { get: () => shown, end: () => (shown === undefined ? giveUp() : end(shown)) };
  };
  const dialog = (open: (from: Widgets) => ReturnType<Widgets["dialog"]>, never?: () => void) => {
    const { get, end } = soon(open, (shown) => shown.destroy(), never);
    return {
      get el() {
        return get()?.el;
      },
      get nomoreask() {
        return get()?.nomoreask ?? false;
      },
      destroy: end,
      replacehtml: (html: Parameters<ReturnType<Widgets["dialog"]>["replacehtml"]>[0]) => {
        load().then(
          () => get()?.replacehtml(html),
          () => {},
        );
      },
    };
  };
  /** Shows or removes a sign of progress. To remove one that was never shown needs no code. */
  const sign = (isOn: boolean, show: (from: Widgets) => void) => {
    if (widgets) show(widgets);
    else (isOn ? load() : loading)?.then(show, () => {});
  };

  return {
    prepare: () => load().then(() => {}),
    wnd: (descriptor) => {
      if (!widgets) throw new CodedError("notloaded");
      return widgets.wnd(descriptor);
    },
    ask: async (question, options) => (await load()).ask(question, options),
    dialog: (options) => widgets?.dialog(options) ?? dialog((from) => from.dialog(options), options.onDestroy),
    stepOut: () => widgets?.stepOut() ?? false,
    // Questions that wait for the code are shown first, and then closed
    closeQuestions: () => sign(false, (from) => from.closeQuestions()),
    tooltipMobileDialog: (options) =>
      widgets?.tooltipMobileDialog(options) ?? dialog((from) => from.tooltipMobileDialog(options)),
    menuDialog: (options) => {
      if (widgets) return widgets.menuDialog(options);
      const { get, end } = soon(
        (from) => from.menuDialog(options),
        (menu) => menu.destroy(),
      );
      return {
        get el() {
          return get()?.el;
        },
        destroy: end,
      };
    },
    tooltip: (options) => {
      if (widgets) return widgets.tooltip(options);
      const { get, end } = soon(
        (from) => from.tooltip(options),
        (popover) => popover.close(),
        options.destroy,
      );
      return { el: () => get()?.el(), close: end };
    },
    sitemessage: (message, options) =>
      widgets?.sitemessage(message, options) ??
      soon(
        (from) => from.sitemessage(message, options),
        (end) => end(),
        options?.func,
      ).end,
    successCheck: (options) => sign(true, (from) => from.successCheck(options)),
    globalpreloader: (on, ...more) => sign(on, (from) => from.globalpreloader(on, ...more)),
    topPreloader2: (percent, text) => sign(percent > 0 && percent < 100, (from) => from.topPreloader2(percent, text)),
  };
}
