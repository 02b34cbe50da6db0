/**
 * Own links in articles show what they lead to: a post, somebody, a collection. Each is loaded when the reader comes
 * near.
 */
import { CodedError } from "../../base/coded-error";
import { shownLink, type ShownLink } from "../../base/shown-links";
import type { Scope } from "../../base/scope";
import { siteOf } from "../../frame/links";
import type { Screen } from "../../frame/screen";
import { near } from "../../ui/near";

type App = Pick<Screen, "app" | "platform" | "sdk">;
type Show = (screen: App, shown: ShownLink, el: HTMLElement, url: string) => Promise<unknown>;

/** Fails for a post that isn't there: then the link stays as its writer has put it. */
async function findPost({ sdk }: App, id: string): Promise<void> {
  const posts = await sdk.node.shares.getbyid(id);
  if (posts.length === 0) throw new CodedError("notfound");
}

const CARDS: Readonly<Partial<Record<ShownLink["action"], Show>>> = {
  async channel({ app, platform, sdk }, { id }, el, url) {
    const isPage = Object.values(app.map).some(({ href }) => href === id);
    if (!isPage && !(await sdk.users.addressByName(id))) throw new CodedError("notfound");
    await platform.papi.channel(id, el, {}, { url });
  },
  async collectionpreview({ platform, sdk }, { id }, el) {
    await sdk.collections.byid(id);
    await platform.papi.collectionpreview(id, el, { openonclick: true });
  },
  async comment(screen, { id, additional }, el) {
    await findPost(screen, id);
    const { commentid, parentid } = additional.commentPs ?? {};
    const commentPs = { commentid: commentid ?? "", parentid: parentid ?? "" };
    await screen.platform.papi.comment(id, el, { openapi: true, commentPs });
  },
  connect: ({ platform }, { id }, el) => platform.papi.connect(id, el),
  async lenta(screen, { id }, el) {
    await findPost(screen, id);
    await screen.platform.papi.lenta(id, el, { openapi: true, comments: "no" });
  },
  transaction: ({ platform }, { id, additional: { node } }, el) =>
    platform.papi.transaction(id, el, node ? { node } : {}),
};

const taken = new WeakSet<Element>();

/**
 * Puts a card in the place of each own link. A link stays if what it leads to has no card, or the card can't be loaded.
 */
export function showLinkedCards(el: HTMLElement, screen: App, scope: Scope): void {
  for (const place of el.querySelectorAll<HTMLElement>("[data-own-link]")) {
    const href = place.dataset["ownLink"] ?? "";
    const [path = "", query = ""] = href.split("?", 2);
    const shown = shownLink(path, new URLSearchParams(query));
    const show = CARDS[shown.action];
    if (taken.has(place) || !show || !shown.id) continue;
    taken.add(place);
    void near(place, scope)
      .then(() => show(screen, shown, place, `${siteOf(screen.app.options)}/${href}`))
      .catch(() => taken.delete(place));
  }
}
