/** Opens what a link from outside names: from another app, from a site, from the desktop's own process. Only links to the network's sites do. */
import { OwnLinks } from "../../../base/own-links";
import { schemeOf } from "../../../base/safe-url";
import { waitPromise } from "../../../base/wait";
import type { Application } from "../../../frame/application";
import { splitHref } from "../../../frame/href";
import { withoutWindows } from "../../../frame/open-windows";

/** Milliseconds until the chat comes over the page that was opened. */
const CHAT = 500;
/** The network's own scheme, beside the application's. */
const NETWORK = /^tessarine:/i;

/** From the desktop's own process. */
export async function navigate(
  app: Application,
  { type, msg }: { readonly type?: string; readonly msg?: string },
): Promise<void> {
  if (type === "action") await openLink(app, { url: msg });
}

export async function openLink(
  app: Application,
  { url: link = "" }: { readonly url?: string | undefined },
): Promise<void> {
  await app.appready;
  if (!(await app.sdk.pinlock.gate("nav"))) return;
  const route = routeOf(app, link);
  if (route === undefined) return;
  const { path, parameters } = splitHref(route);
  const { ext, connect, publicroom, ps, ref } = parameters;
  const isSignedIn = (await app.user.isState()) === 1;
  if (ext) void app.sdk.external.open(ext).catch(reportError);
  // Whoever looks over the person's shoulder may have sent it
  else if (path === app.map.pkview.href && isSignedIn) app.platform.ui.showmykey({ showsavelabel: false });
  else if (route && !(isSignedIn && path === "welcome" && route.includes("?")))
    void app.nav.api.load({ href: withoutWindows(route), history: true }).catch(() => {});

  const { matrixchat } = app.platform;
  matrixchat.connectWith = connect;
  matrixchat.joinRoom = publicroom;
  if (ref) app.setref(ref);
  if (ps === undefined && !publicroom && !connect) matrixchat.backtoapp();
  await waitPromise(CHAT);
  await matrixchat.connect();
}

export async function openRoom(app: Application, { roomid }: { readonly roomid?: string }): Promise<void> {
  if (roomid && (await app.sdk.pinlock.gate("chat"))) await app.platform.matrixchat.gopage?.(`/chat?id=${roomid}`);
}

/** Without what names one of our sites; nothing for links to others. */
function routeOf({ meta, shell }: Pick<Application, "meta" | "shell">, link: string): string | undefined {
  const { protocol, publicPath, url, turl } = meta;
  const text = link.trim().replace(NETWORK, `${protocol}:`);
  if (schemeOf(text) === "" && !text.startsWith("//")) return text.replace(/^\//, "");
  for (const host of [turl, url]) {
    const site = { protocol, publicPath, host: host ?? "", page: location, shell: shell.kind !== "web" };
    const route = new OwnLinks(site).inApp(text);
    // The web page hands its visitors over to the desktop's application in this way
    if (route !== undefined) return route.replace(/^electron\//, "");
  }
  return undefined;
}
