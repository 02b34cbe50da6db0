/** Asks for what the first screen will most likely show while the rest of the start is still going on. */
import { splitHref } from "../frame/href";
import { PAGE } from "../platform/feeds/query";
import type { CorvellaApplication } from "./application";

export async function loadEarly({ api, nav, sdk, zsdk, deviceStorage }: CorvellaApplication): Promise<void> {
  await api.wait.ready("use", 1000);
  if (!api.ready.use()) return;
  void api.getPeertubeserversList();
  const { parameters } = splitHref(location.search);
  const isHome = nav.get.href() === "index";
  const own = deviceStorage.getItem("useraddress") ?? "";
  const post = ["v", "s", "p", "i"].map((name) => parameters[name]).find(Boolean);
  const people = [own, parameters["address"] ?? ""].filter(Boolean);
  await Promise.allSettled([
    // Who is signed in may get posts of followed people first
    isHome && !own && sdk.node.shares[sdk.lentaMethod.get()]({ count: PAGE }),
    post && zsdk.share.load([post]),
    own && zsdk.userState.load([own]),
    people.length > 0 && zsdk.userInfo.load(people, true),
  ]);
}
