/**
 * Looks at one video server after the other step of a film's way: does it answer, does it list films, can one of them
 * be played?
 */
import { safeUrl } from "../../base/safe-url";
import { listOf, record, text } from "../../payloads/reading";
import { failureNote } from "../../video/failure-text";
import type PeerTubeTessarine from "../../video/peertubeHandler.service";
import { ServerRefusal } from "../../video/requests";
import type { OnDemand } from "../../base/on-demand";

export interface ServerReport {
  readonly reachability?: { readonly reachable: boolean; readonly time: string; readonly error?: string };
  /** Missing when the server has no films. */
  readonly videos?: { readonly gotVideos: boolean; readonly error?: string };
  readonly finished?: true;
}

type Servers = Pick<OnDemand<PeerTubeTessarine>, "serverStatistics" | "latestVideos" | "getDirectVideoInfo">;

const SKIPPED = "Server unreachable, thus this step is skipped.";
const PLAYLIST = "#EXTM3U";
const MOST_SAID = 300;

/** What may be noted down and shown of a failure: no address, no token, and the server's own words as text. */
export function errorText(error: unknown): string {
  const said = error instanceof ServerRefusal ? error.said?.slice(0, MOST_SAID) : undefined;
  return [failureNote(error), said].filter(Boolean).join(": ");
}

/** Never fails: each step that does is part of the report. */
export async function checkServer(servers: Servers, host: string): Promise<ServerReport> {
  const begin = performance.now();
  const reached = await servers.serverStatistics(host).then(
    () => ({ reachable: true }),
    (error: unknown) => ({ reachable: false, error: errorText(error) }),
  );
  const time = `${((performance.now() - begin) / 1000).toFixed(2)} s.`;
  const reachability = { ...reached, time };
  if (!reached.reachable) return { reachability, videos: { gotVideos: false, error: SKIPPED }, finished: true };
  const videos = await checkFilms(servers, host).catch((error: unknown) => ({
    gotVideos: false,
    error: errorText(error),
  }));
  return { reachability, ...(videos && { videos }), finished: true };
}

async function checkFilms(servers: Servers, host: string): Promise<ServerReport["videos"]> {
  const answer = await servers.latestVideos(host);
  const { data } = answer;
  const failed = (error: string) => ({ gotVideos: false, error });
  if (!Array.isArray(data))
    return failed(`Wrong response from server: no video list. Response: ${JSON.stringify(answer).slice(0, MOST_SAID)}`);
  const [first] = data.map(record);
  if (!first) return undefined;
  const film = await servers.getDirectVideoInfo(text(first["uuid"]), { host });
  const [playlist] = listOf((film["streamingPlaylists"] ?? []) as readonly unknown[]).map(record);
  const address = safeUrl(text(playlist?.["playlistUrl"]), "frame");
  if (!address)
    return failed(`Error getting master playlist - no information. Url: ${text(film["url"]) || "No video url"}`);
  const response = await fetch(address);
  if (!response.ok) return failed(String(response.status));
  // Some servers answer everything with a page
  return (await response.text()).startsWith(PLAYLIST) ? { gotVideos: true } : failed("garbage");
}

export function hasErrors({ reachability, videos }: ServerReport): boolean {
  return reachability?.reachable === false || videos?.gotVideos === false;
}
