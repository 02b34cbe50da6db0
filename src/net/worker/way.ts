/** What the worker does about a request. Whatever has no way here the browser does by itself, as if there were no worker. */

export type Platform = "web" | "phone" | "desktop";
/**
 * "kept": from the device, and only what isn't there from the network; "new": the other way round; "network": never kept, asked by the worker since
 * it may have to go through Tor.
 */
export type Way = "kept" | "new" | "network";

/** `folder`: address of the one in which the application lies. */
export function wayOf(
  { url, destination, mode }: Pick<Request, "url" | "destination" | "mode">,
  platform: Platform,
  folder: string,
): Way | undefined {
  const { protocol, origin } = new URL(url);
  const isOwn = origin === new URL(folder).origin;
  // The phone has the application's own files at hand
  if (!/^https?:$/.test(protocol) || mode === "navigate" || (isOwn && platform === "phone")) return undefined;
  const isWeb = platform === "web";
  switch (destination) {
    case "image":
      // Nobody may read, so nor keep, what other sites show to everybody
      return isWeb && !isOwn && mode === "no-cors" ? undefined : "kept";
    case "style":
    case "script":
    case "worker":
      if (isWeb && !isOwn) return undefined;
      // Only there names change with their content
      return url.startsWith(`${folder}assets/`) ? "kept" : "new";
    default:
      return isWeb || isOwn ? undefined : "network";
  }
}
