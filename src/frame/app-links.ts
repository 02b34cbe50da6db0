/** The ways into mini-apps from elsewhere in the application. */
import { hexEncodePath } from "../base/whole-hex-text";
import type { Services } from "./services";

/** The mini-app that shows the chain's blocks and transactions. */
export const EXPLORER = "app.tessarine.blockexplorer";

/** The href that opens a mini-app. `path` is the place inside the app, in plain letters. */
export function appHref(id: string, path = ""): string {
  return `application?id=${encodeURIComponent(id)}${path && `&p=${hexEncodePath(path)}`}`;
}

/**
 * Opens the block explorer in a window; without a place it begins with the newest blocks. If it can't open, the person
 * is told.
 */
export function openExplorer(
  { apps, platform }: Pick<Services, "apps" | "platform">,
  place?: `address/${string}` | `transaction/${string}`,
): void {
  apps
    .host()
    .then((host) => host.openInWndById(EXPLORER, place))
    .catch(platform.errorHandler);
}
