/** Opens posts over the screen that lists or names them, which stays as it is. */
import type { Application } from "../frame/application";
import { splitHref, type Parameters } from "../frame/href";
import type { EssenseData } from "../frame/load-record";
import type { Nav } from "../frame/nav";

/** The id of the post that an address names: by itself, or by its picture, its film or its stars. */
export const postNamedBy = ({ s, i, v, p }: Parameters): string | undefined => s ?? i ?? v ?? p;

/** Settles in any case: navigation tells the person when it fails. */
export async function openPost(
  { api }: Pick<Nav, "api">,
  href: string,
  options: EssenseData<"post"> = {},
): Promise<void> {
  await api.load({ id: "post", href, inWnd: true, history: true, essenseData: options }).catch(() => {});
}

/** Fetches what opening a post or its author needs, so that it takes no time and no network later. */
export async function preparePosts(app: Application): Promise<void> {
  const code = (["post", "comments", "authorn"] as const).map((id) => app.nav.api.load({ id, open: false }));
  await Promise.allSettled([...code, app.widgets.prepare()]);
  if (app.user.getstate())
    await app
      .module("comments")
      ?.hooks?.preparewriting()
      .catch(() => {});
}

/**
 * The own address of the post to which a pressed link leads; the click is used up then. Nothing for other links, and when the person
 * wants a tab for it.
 */
export function pressedPost(event: MouseEvent, nav: Pick<Nav, "thisSiteLink">): string | undefined {
  const { target, defaultPrevented, ctrlKey, metaKey, shiftKey, detail } = event;
  const link = target instanceof Element && !defaultPrevented ? target.closest("a[href]") : null;
  if (!link || ctrlKey || metaKey || shiftKey) return undefined;
  const href = nav.thisSiteLink(link.getAttribute("href") ?? "");
  const { path, parameters } = splitHref(href);
  if (path !== "post" || !parameters["s"]) return undefined;
  event.preventDefault();
  // With a double click the second one would open the post twice
  return detail > 1 ? undefined : href;
}
