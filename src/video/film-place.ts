/** Films whose own server may not have them any more: another one of the network has taken them over, or nobody has. */
import { CodedError, codeOf } from "../base/coded-error";
import { composeLink, parselink } from "../base/peertube-link";
import type { Application } from "../frame/application";
import { statusOf } from "./requests";

type App = { readonly sdk: Pick<Application["sdk"], "peertubeHandler" | "videos"> };

/** The server doesn't know the film. */
function isUnknown(error: unknown): boolean {
  const cause = codeOf(error) === "removeerror" && error instanceof Error ? error.cause : error;
  return statusOf(cause) === 404;
}

/** The server doesn't belong to the network any more. One that only doesn't answer may be back in a minute. */
export async function hasLeft({ sdk }: App, host: string): Promise<boolean> {
  if (sdk.videos.archivedServers.includes(host)) return false;
  return sdk.peertubeHandler.allServers().then(
    (servers) => !servers.includes(host),
    () => false,
  );
}

/**
 * Does something to a film where it is: on the server that its link names or, if that has lost it for good, on the one
 * that answers for it now. Other failures are passed on: the film may still play from there.
 */
export async function whereItIs<Answer>(
  app: App,
  link: string,
  act: (link: string) => Promise<Answer>,
): Promise<Answer> {
  try {
    return await act(link);
  } catch (error) {
    const { host, id } = parselink(link);
    if (!isUnknown(error) && !(await hasLeft(app, host))) throw error;
    const { videos } = app.sdk;
    // What is known may be old: the film may have moved a moment ago
    await videos.clearstorage(link);
    await videos.info([link], true, true);
    // Nobody says whether another server has the film: then it doesn't count as gone
    if (!videos.storage.has(link)) throw new CodedError("network", { cause: error });
    const from = videos.storage.get(link)?.data?.original?.from;
    if (!from || from === host) throw error;
    return await act(composeLink(from, id));
  }
}

/** Deletes a film, and what this device remembers of it. One that its server doesn't know is gone already. */
export async function removeFilm(app: App, link: string): Promise<void> {
  const { peertubeHandler } = app.sdk;
  await whereItIs(app, link, (place) => peertubeHandler.remove(place)).catch((error: unknown) => {
    if (!isUnknown(error)) throw error;
  });
  await forgetFilm(app, link);
}

export async function forgetFilm({ sdk: { videos } }: App, link: string): Promise<void> {
  await Promise.all([videos.forgetUnposted(link), videos.clearstorage(link)]);
}

/** For a film that couldn't be removed: its server has left the network, and no other one has taken it over. */
export async function isOutOfReach(app: App, link: string): Promise<boolean> {
  const { host } = parselink(link);
  const { storage } = app.sdk.videos;
  const from = storage.get(link)?.data?.original?.from;
  return storage.has(link) && (!from || from === host) && hasLeft(app, host);
}
