/** The ways into mini-apps from elsewhere in the application. */
import { hexEncodePath } from "../base/hex-text";
import type { Services } from "./services";

/** Looks into the chain. */
export const EXPLORER = "app.tessarine.blockexplorer";

/** `path` leads on inside the app, as people read it. */
export function appHref(id: string, path = ""): string {
  return `application?id=${encodeURIComponent(id)}${path && `&p=${hexEncodePath(path)}`}`;
}

/** Over the page; without a place it begins with the newest blocks. Says by itself when it can't open. */
export function openExplorer(
  { apps, platform }: Pick<Services, "apps" | "platform">,
  place?: `address/${string}` | `transaction/${string}`,
): void {
  apps
    .host()
    .then((host) => host.openInWndById(EXPLORER, place))
    .catch(platform.errorHandler);
}
