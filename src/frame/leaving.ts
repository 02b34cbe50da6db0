/** The way out by a stranger's link. */
import { hexEncode } from "../base/hex-text";
import type { LinkHost, Open } from "./links";

/** An installed mini-app may claim the address; else a window names it and warns. */
export async function askBeforeLeaving(
  { apps, widgets, localization }: Pick<LinkHost["services"], "apps" | "localization" | "widgets">,
  href: string,
  open: Open,
): Promise<void> {
  const host = await apps.host().catch(() => undefined);
  const manifest = host?.get.applicationsSearchOld(href)[0]?.manifest;
  const leave = () => open({ id: "anothersite", essenseData: { link: href }, inWnd: true });
  if (!host || !manifest) return leave();
  const { id, name } = manifest;
  const scope = manifest.scope.replace("https://", "");
  const rest = href
    .replace(/^https?:\/\//, "")
    .replace(scope, "")
    .replace(/^\//, "");
  const inApp = () => open({ href: `application?id=${id}${rest && `&p=${hexEncode(rest)}`}`, history: true });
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
