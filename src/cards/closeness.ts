/** People who are close to the reader come first where the reader looks for somebody. */
import type { Application } from "../frame/application";
import { addressOf, type pUserInfo } from "../payloads/shown-profile";

/**
 * Answers a function that says how close somebody is: the higher, the closer. The reader's own lists, which may be
 * long, are read only once for many people.
 */
export function commonuserpoints(
  { zsdk, sdk }: Pick<Application, "sdk" | "zsdk">,
  me: pUserInfo | undefined,
): (address: string) => number {
  const [follows, followers] = [me?.subscribes, me?.subscribers].map((list) => new Set(list?.map(addressOf)));
  return (address) => {
    // People who look for themselves shouldn't have to search
    if (address === me?.address) return Infinity;
    let points = 1;
    if (follows?.has(address)) points += 100;
    if (followers?.has(address)) points += 20;
    if (zsdk.userInfo.get(address)) points += 40;
    return (points * sdk.activity.points(address)) / 10;
  };
}
