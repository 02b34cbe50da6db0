/** The feed of saved posts goes with what is saved and deleted, in whichever window. */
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
  /** Whoever was in it with the keyboard goes on at the next post, or at the heading of the empty list. */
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
  // Its words about files come later than the feed
  await localization.more("interface");
  if (!scope.closed) say((sign) => sign);
}
