/** The makers' code host lists what belongs to their latest release. Updates and all download buttons read it here. */
import { CodedError } from "../../base/coded-error";
import type { Services } from "../../frame/services";

export interface Release {
  readonly prerelease?: boolean;
  readonly name?: string;
  /** A letter and the release's number. */
  readonly tag_name?: string;
  readonly assets?: readonly { readonly name?: string; readonly browser_download_url?: string }[];
}

export interface ReleaseSource {
  /** Of the list. */
  readonly url: string;
  /** The page with all releases, for whoever can't have this one. */
  readonly page?: string;
}

const PATIENCE = 15_000;
/** Milliseconds: one press starts one download, however long its file is looked for. */
const PAUSE = 1000;
/** From when on a press counts again. */
let free = 0;

export async function latestRelease(url: string): Promise<Release> {
  const answer = await fetch(url, { signal: AbortSignal.timeout(PATIENCE) });
  if (!answer.ok) throw new CodedError(answer.status);
  return (await answer.json()) as Release;
}

/** Nothing for a file that isn't there, or that could be another one by the time it arrives. */
export function fileIn({ assets }: Release, isWanted: (name: string) => boolean): string | undefined {
  const files = Array.isArray(assets) ? (assets as NonNullable<Release["assets"]>) : [];
  const address = files.find(({ name = "" }) => isWanted(name))?.browser_download_url ?? "";
  return isTrustworthy(address) ? address : undefined;
}

/** Lets the browser load a file of the latest release. Where that can't be had people hear so. Answers whether it has begun. */
export async function download(
  { widgets, localization }: Pick<Services, "widgets" | "localization">,
  { page, url }: ReleaseSource,
  isWanted: (name: string) => boolean,
): Promise<boolean> {
  if (performance.now() < free) return false;
  free = Infinity;
  const { e } = localization;
  // Otherwise the sign would go before a slow answer has come
  widgets.globalpreloader(true, false, true);
  try {
    const address = fileIn(await latestRelease(url), isWanted);
    if (!address) throw new CodedError("notfound");
    const link = document.createElement("a");
    link.href = address;
    link.download = "download";
    link.click();
    return true;
  } catch {
    const all = page && { text: e("popupApplicationPage"), do: () => window.open(page, "_blank", "noopener") };
    widgets.sitemessage(e("popupApplicationFailed"), all ? { action: all } : {});
    return false;
  } finally {
    free = performance.now() + PAUSE;
    widgets.globalpreloader(false);
  }
}

/** On the way from this computer to itself nobody changes anything. */
function isTrustworthy(address: string): boolean {
  if (!URL.canParse(address)) return false;
  const { hostname, protocol } = new URL(address);
  return (
    protocol === "https:" || (protocol === "http:" && hostname === "localhost" && location.hostname === "localhost")
  );
}
