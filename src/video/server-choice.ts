/** Which of the network's video servers suits a piece of work. The proxies know them. */
import type { Api } from "../net/api";

export interface Work {
  readonly type?: "upload" | "uploadVideo" | "importVideo" | "liveStream";
  /** For the makers' own accounts, which have servers of their own. */
  readonly special?: boolean;
}

/** One server of each group, in the order of the groups. */
export async function roys(api: Pick<Api, "fetch">, work: Work): Promise<readonly string[]> {
  const groups = Object.entries(await api.fetch("peertube/roys", work));
  return groups.toSorted(([one], [other]) => Number(one) - Number(other)).map(([, host]) => host);
}
