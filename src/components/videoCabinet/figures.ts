/** The views that all films of somebody have had together, on all servers. */
import type { Application } from "../../frame/application";
import { DeviceRecord } from "../../page/device-record";
import { statusOf } from "../../video/requests";

type App = Pick<Application, "api" | "deviceStorage" | "sdk" | "user">;

export interface Views {
  /** Nothing when nobody could say. */
  readonly total: number | undefined;
  /** Servers that didn't say theirs. */
  readonly silent: readonly string[];
}

/** The most that each account has ever had: a server that is away takes none back. */
const VIEWS = "aggregatedVideoViews_v2";

export function knownViews({ deviceStorage, user }: App, address = user.address.value): number {
  return Number(new DeviceRecord(VIEWS, deviceStorage).read()[address]) || 0;
}

/** Fails when nobody can name the servers. */
export async function allViews(app: App): Promise<Views> {
  const { api, deviceStorage, sdk, user } = app;
  const address = user.address.value;
  const groups = Object.values(await api.fetch("peertube/allservers"));
  // Servers of a group count for each other
  const hosts = groups.flatMap(([first]) => first ?? []);
  const answers = await Promise.allSettled(hosts.map((host) => sdk.peertubeHandler.totalViews({ host })));
  const sum = answers.reduce((total, answer) => total + (answer.status === "fulfilled" ? answer.value : 0), 0);
  // A refusal is an answer, too: that server isn't silent
  const isSilent = (answer?: PromiseSettledResult<number>) =>
    answer?.status === "rejected" && !(Number(statusOf(answer.reason)) < 500);
  const known = knownViews(app, address);
  // Whoever has signed in meanwhile has other films
  if (sum > known && user.isItMe(address)) {
    const views = new DeviceRecord(VIEWS, deviceStorage);
    views.write({ ...views.read(), [address]: sum });
  }
  const isKnown = known > 0 || hosts.length === 0 || answers.some(({ status }) => status === "fulfilled");
  return {
    total: isKnown ? Math.max(sum, known) : undefined,
    silent: hosts.filter((_, place) => isSilent(answers[place])),
  };
}
