/** Which of the network's video servers suits a piece of work. The proxies know them. */
import { base58 } from "@scure/base";
import { CodedError } from "../base/coded-error";
import { randInt } from "../base/random";
import type { Api } from "../net/api";

export interface Work {
  readonly type?: "upload" | "uploadVideo" | "importVideo" | "liveStream" | undefined;
  /** For the makers' own accounts, which have servers of their own. */
  readonly special?: boolean;
}

/** One server of each group, in the order of the groups. */
export async function roys(api: Pick<Api, "fetch">, work: Work): Promise<readonly string[]> {
  const groups = Object.entries(await api.fetch("peertube/roys", work));
  return groups.toSorted(([one], [other]) => Number(one) - Number(other)).map(([, host]) => host);
}

/**
 * The best server of the account's own group, or of the next one that has any: so one account's videos stay together, and those of all spread
 * over the groups. Fails as the last group does, or with "host".
 */
export async function best(api: Pick<Api, "fetch">, address: string, work: Work): Promise<string> {
  const groups = await roys(api, work);
  const first = address ? groupOf(address, groups.length) : randInt(0, groups.length);
  let failure: unknown = new CodedError("host");
  for (const roy of [...groups.slice(first), ...groups.slice(0, first)])
    try {
      const { host } = await api.fetch("peertube/best", { roy, ...(work.type && { type: work.type }) });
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
