/** The way out by a stranger's link. */
import { hexEncode } from "../base/hex-text";
import type { LinkHost, Open } from "./links";

/** An installed mini-app may claim the address; else a window names it and warns. */
export async function askBeforeLeaving(
  { apps, widgets, localization }: Pick<LinkHost["services"], "apps" | "localization" | "widgets">,
  href: string,
  open: Open,
): Promise<void> {
  const [app] = await apps.get.applicationsSearchOld(href).catch(() => []);
  const leave = () => open({ id: "anothersite", essenseData: { link: href }, inWnd: true });
  if (!app) return leave();
  const { id, name } = app.manifest;
  const scope = app.manifest.scope.replace("https://", "");
  const rest = href
    .replace(/^https?:\/\//, "")
    .replace(scope, "")
    .replace(/^\//, "");
  const inApp = () => open({ href: `application?id=${id}${rest && `&p=${hexEncode(rest)}`}`, history: true });
  await localization.more("interface").catch(() => {});
  const { e } = localization;
  if (apps.get.applicationExternalLink(scope) === id) {
    widgets.sitemessage(e("redirectminiappsuccess", name));
    return inApp();
  }
  widgets.dialog({
    header: e("askdefaultapplink", name),
    btn1text: e("dyes"),
    btn2text: e("dno"),
    nomoreask: e("nomoreaskdefaultapplink", { scope, name }),
    success: (dialog) => {
      if (dialog.nomoreask) apps.set.applicationExternalLink(scope, id);
      inApp();
    },
    fail: leave,
  });
}
