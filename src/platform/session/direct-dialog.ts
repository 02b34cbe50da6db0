/** The question that a start without network ends with. */
import { retry, retryLazy } from "../../base/polling";
import type { Application } from "../../frame/application";

/** Milliseconds. */
const LOOK = 200;
const ASK = 3000;

/**
 * No server answers, and the person is asked whether to go on without one. The question closes when a server answers,
 * or when some request has gone the other way by itself.
 */
export async function directdialog(
  { api, widgets, localization }: Pick<Application, "api" | "localization" | "widgets">,
  id: string,
): Promise<void> {
  const { e } = localization;
  let isOver = false;
  const isSettled = () => isOver || api.ready.useexternal() || api.get.currentstring() === id;
  const settled = retry(isSettled, LOOK);
  // The start waits here, so nobody else would notice that they answer again
  const servers = api.get.proxies().filter((proxy) => !proxy.direct);
  void retryLazy(async () => {
    await Promise.allSettled(servers.map((proxy) => proxy.api.ping()));
    return isSettled();
  }, ASK);
  // Its words come after the start. Without them nobody can be asked
  const words = localization.more("interface").catch(() => (isOver = true));
  await Promise.race([words, settled]);
  if (isSettled()) return;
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
      onDestroy: () => {
        isOver = true;
        resolve();
      },
    });
    void settled.then(() => dialog.destroy());
  });
}
