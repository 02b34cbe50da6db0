/** Asks for what the first screen will most likely show while the rest of the start is still going on. */
import { splitHref } from "../frame/href";
import type { CorvellaApplication } from "./application";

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
