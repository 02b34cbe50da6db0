/**
 * Keeps the feed of saved posts up to date: what is saved comes in, what is deleted goes, also when another tab does
 * it.
 */
import type { Scope } from "../../base/scope";
import type { Screen } from "../../frame/screen";
import { focused, takeFocus } from "../../ui/focus";
import type { LongList } from "../../ui/long-list";
import { entryOf, type FeedEntry } from "./entries";
import type { Sign } from "./templates";

/** `say` changes what stands below the posts. */
export async function followSaved(
  { localization, sdk }: Pick<Screen, "localization" | "sdk">,
  { el, list }: { readonly el: HTMLElement; readonly list: LongList<FeedEntry> },
  scope: Scope,
  say: (change: (sign: Sign) => Sign) => void,
): Promise<void> {
  const add = async (txid: string) => {
    const { posts } = await sdk.node.shares.getsavedbyids({ txids: [txid] });
    if (scope.closed) return;
    for (const post of posts) list.insert(entryOf(post));
    say((sign) => (sign === "nothing" ? "end" : sign));
  };
  /**
   * Takes a post out of the list. If it had the focus, that goes to the next post, or to the heading if the list is
   * empty.
   */
  const forget = (txid: string) => {
    const posts = [...el.querySelectorAll<HTMLElement>("article")];
    const index = posts.findIndex(({ id }) => id === txid);
    list.remove([txid]);
    const next = posts[index + 1] ?? posts[index - 1] ?? document.querySelector("h1");
    if (next && !focused()) takeFocus(next);
  };
  scope.hear(sdk.localshares.changed, (txid, state) => {
    if (state === "cansave") forget(txid);
    say((sign) => sign);
    if (state === "saved") void add(txid).catch(reportError);
  });
  // The texts about files are in a part that is loaded later: once it is here, what stands below the posts is drawn
  // again
  await localization.more("interface");
  if (!scope.closed) say((sign) => sign);
}
