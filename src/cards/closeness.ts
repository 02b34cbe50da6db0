/** Who is close to the reader stands first where they look for people. */
import type { Application } from "../frame/application";
import { addressOf, type pUserInfo } from "../payloads/shown-profile";

/** The higher, the closer. For many people at once: the reader's own lists, which may be long, are read through only here. */
export function commonuserpoints(
  { zsdk, sdk }: Pick<Application, "sdk" | "zsdk">,
  me: pUserInfo | undefined,
): (address: string) => number {
  const [follows, followers] = [me?.subscribes, me?.subscribers].map((list) => new Set(list?.map(addressOf)));
  return (address) => {
    // Who looks for themselves shouldn't have to search
    if (address === me?.address) return Infinity;
    let points = 1;
    if (follows?.has(address)) points += 100;
    if (followers?.has(address)) points += 20;
    if (zsdk.userInfo.get(address)) points += 40;
    return (points * sdk.activity.points(address)) / 10;
  };
}
