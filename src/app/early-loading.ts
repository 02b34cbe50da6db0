/** Asks for what the first screen will most likely show while the rest of the start is still going on. */
import { splitHref } from "../frame/href";
import { fieldsOf } from "../page/device-record";
import { PAGE } from "../platform/feeds/query";
import { ACTS } from "../queue/host";
import type { CorvellaApplication } from "./application";

/**
 * Loads the home feed without waiting until a proxy has answered. Not for signed-in people without topics: their feed
 * may begin with posts of people they follow.
 */
export async function loadHome({ nav, sdk, deviceStorage }: CorvellaApplication): Promise<void> {
  const { categories, lentaMethod, node } = sdk;
  const topics = categories.load();
  if (nav.get.href() !== "index") return;
  await topics;
  const query = { count: PAGE, tagsfilter: categories.gettags(), tagsexcluded: categories.gettagsexcluded() };
  const hasTopics = query.tagsfilter.length + query.tagsexcluded.length > 0;
  if (deviceStorage.getItem("useraddress") && !hasTopics) return;
  const { shares } = node;
  await shares[lentaMethod.get()](query)
    .then(({ posts }) => shares.users(posts))
    .catch(() => {});
}

export async function loadEarly({ api, zsdk, deviceStorage }: CorvellaApplication): Promise<void> {
  await api.wait.ready("use", 1000);
  if (!api.ready.use()) return;
  void api.getPeertubeserversList();
  const { parameters } = splitHref(location.search);
  const own = deviceStorage.getItem("useraddress") ?? "";
  const post = ["v", "s", "p", "i"].map((name) => parameters[name]).find(Boolean);
  const people = [own, parameters["address"] ?? ""].filter(Boolean);
  await Promise.allSettled([
    post && zsdk.share.load([post]),
    own && zsdk.userState.load([own]),
    people.length > 0 && zsdk.userInfo.load(people, true),
  ]);
}

/**
 * Whether the home feed may be shown before the person's keys and queue are there. Not if they have just written,
 * deleted or blocked something: nodes may not know that yet, and only the queue can lay it over the posts.
 */
export function mayReadFirst({ nav, deviceStorage }: CorvellaApplication, address: string): boolean {
  const { [address]: account } = (fieldsOf(deviceStorage.getItem(ACTS)) ?? {}) as Readonly<Record<string, NotedActs>>;
  const waits = account?.actions?.value?.some(({ completed, keep }) => !completed || keep);
  return nav.get.href() === "index" && !waits;
}

interface NotedActs {
  readonly actions?: { readonly value?: readonly { readonly completed?: boolean; readonly keep?: boolean }[] };
}
