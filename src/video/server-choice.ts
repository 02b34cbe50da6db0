/** Which of the network's video servers suits a piece of work. The proxies know them. */
import { base58 } from "@scure/base";
import { CodedError } from "../base/coded-error";
import { randInt } from "../base/random";
import type { Api } from "../net/api";

/** What servers are chosen for: those that take uploads do all other work, too. */
const type = "upload";

/** One server of each group, in the order of the groups. The makers' `special` accounts have servers of their own. */
export async function roys(api: Pick<Api, "fetch">, special = false): Promise<readonly string[]> {
  const groups = Object.entries(await api.fetch("peertube/roys", { type, special }));
  return groups.toSorted(([one], [other]) => Number(one) - Number(other)).map(([, host]) => host);
}

/**
 * The best server of the account's own group, or of the next one that has any: so one account's videos stay together, and those of all spread
 * over the groups. Fails as the last group does, or with "host".
 */
export async function best(api: Pick<Api, "fetch">, address: string, special: boolean): Promise<string> {
  const groups = await roys(api, special);
  const first = address ? groupOf(address, groups.length) : randInt(0, groups.length);
  let failure: unknown = new CodedError("host");
  for (const roy of [...groups.slice(first), ...groups.slice(0, first)])
    try {
      const { host } = await api.fetch("peertube/best", { roy, type });
      if (host) return host;
    } catch (error) {
      failure = error;
    }
  throw failure;
}

/** All clients work it out alike, down to the rounding of each sum. */
export function groupOf(address: string, count: number): number {
  const bytes = base58.decode(address).toReversed();
  const value = bytes.reduce((sum, byte, place) => sum + byte * 256 ** place, 0);
  const digits = String(Math.round((value / 1e26) ** (1 / 3)));
  return count > 0 ? Number(digits.slice(9)) % count : 0;
}

/** Every server that belongs to the network. */
export async function allServers(api: Pick<Api, "fetch">): Promise<readonly string[]> {
  return Object.values(await api.fetch("peertube/allservers")).flat();
}
