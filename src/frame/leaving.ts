/** What happens when somebody follows a link that a stranger has written. */
import { appHref } from "./app-links";
import type { LinkHost, Open } from "./links";

/** If an installed mini-app is made for the link's site, it may open it. Else a window names the address and warns. */
export async function askBeforeLeaving(
  { apps, widgets, localization }: Pick<LinkHost["services"], "apps" | "localization" | "widgets">,
  href: string,
  open: Open,
): Promise<void> {
  const host = await apps.host().catch(() => undefined);
  const [app] = host?.get.applicationsSearchOld(href) ?? [];
  const leave = () => open({ id: "anothersite", essenseData: { link: href }, inWnd: true });
  if (!host || !app) return leave();
  const { id, name } = app;
  const { host: scope, pathname, search, hash } = new URL(href);
  const inApp = () => open({ href: appHref(id, `${pathname}${search}${hash}`.slice(1)), history: true });
  await localization.more("interface").catch(() => {});
  const { e } = localization;
  if (host.get.applicationExternalLink(scope) === id) {
    widgets.sitemessage(e("redirectminiappsuccess", name));
    return inApp();
  }
  widgets.dialog({
    header: e("askdefaultapplink", name),
    btn1text: e("dyes"),
    btn2text: e("dno"),
    nomoreask: e("nomoreaskdefaultapplink", { scope, name }),
    success: (dialog) => {
      if (dialog.nomoreask) host.set.applicationExternalLink(scope, id);
      inApp();
    },
    fail: leave,
  });
}
