/** Pictures that may fail to load. */
import { isPictureHost, replaceArchiveInImage } from "../base/addresses-of-pictures";
import { safeUrl } from "../base/safe-url";
import { showsStrangers } from "./strangers";

/** Where pictures really are. The start fills in which hosts have moved. */
export const pictureHosts = {
  moved: new Map<string, string>(),
  /** The network's own domains. */
  own: [] as readonly string[],
  youtube: "youtube.com",
  youtubeThumbnails: "img.youtube.com",
};

/** The archive's host, by those of the video servers whose pictures it keeps. */
let archived: ReadonlyMap<string, string> = new Map();

/**
 * Pictures of posts that are saved on this device, by the addresses that the posts name. The picture of a saved video
 * stands there under its own data address.
 */
export const savedPictures = new Map<string, string>();

/** Runs when failed pictures get another chance: for code that shows some in its own way. */
export const retries = new Set<() => void>();

/**
 * Shows what the elements inside name in their attribute `image`, as `background-pictures.ts` says. Few screens have such elements: its
 * code comes with the first.
 */
export async function showBackgrounds(el: ParentNode): Promise<void> {
  if (el.querySelector("[image]")) await (await import("./background-pictures")).bgImagesCl(el);
}

/** Called when the connection is back: failed pictures are loaded again. */
export function forgetFailedPictures(): void {
  for (const retry of retries) retry();
  for (const picture of document.querySelectorAll("img")) {
    // What was on its way through the former network may break off only now
    if (!picture.complete) picture.addEventListener("error", loadAgain, { once: true });
    else if (picture.naturalWidth === 0) loadAgain({ target: picture });
  }
}

function loadAgain({ target }: Pick<Event, "target">): void {
  if (!(target instanceof HTMLImageElement) || !target.hasAttribute("src")) return;
  // Nobody can come near a hidden picture, so it would never be loaded
  if (target.hidden) target.loading = "eager";
  target.setAttribute("src", target.getAttribute("src") ?? "");
}

/**
 * Takes the pictures of these servers from the archive. Proxies name the servers so late that the first pictures may
 * stand already: those are changed, too.
 */
export function archivePictures(servers: readonly string[], archive: string): void {
  archived = new Map(servers.map((server) => [server.toLowerCase(), archive]));
  for (const retry of retries) retry();
  for (const picture of document.querySelectorAll("img")) takeFromArchive(picture);
  document.addEventListener("error", followFailed, true);
}

function followFailed(event: Event): void {
  if (event.target instanceof HTMLImageElement && takeFromArchive(event.target)) event.stopPropagation();
}

/** Loads a picture from the archive if it lay on such a server. Answers whether it did. */
function takeFromArchive(picture: HTMLImageElement): boolean {
  const before = picture.getAttribute("src") ?? "";
  const now = replaceArchiveInImage(before, archived);
  if (now === before) return false;
  if (picture.hidden) picture.loading = "eager";
  picture.src = now;
  return true;
}

/** For `<img @error=…>`: stands in the picture's place until it can be loaded after all. */
export const showInstead =
  (content: () => Element | string) =>
  ({ target }: Event): void => {
    if (!(target instanceof HTMLImageElement) || target.hidden) return;
    const made = content();
    const instead = typeof made === "string" ? document.createTextNode(made) : made;
    const back = () => {
      instead.remove();
      target.hidden = false;
    };
    target.before(instead);
    target.hidden = true;
    target.addEventListener("load", back, { once: true });
  };

/** The address to load: what is saved here, moved hosts put right, a thumbnail in place of a video, the empty text for what is not allowed. */
export function pictureAddress(address: string): string {
  // A few hundred letters of an embedded drawing keep a browser busy for seconds
  if (/^data:image\/svg/i.test(address) && !savedPictures.has(address)) return "";
  const moved = replaceArchiveInImage(savedPictures.get(address) ?? address, pictureHosts.moved);
  const place = safeUrl(replaceArchiveInImage(moved, archived), "media");
  if (!/^https?:/i.test(place) || !URL.canParse(place)) return place;
  const { hostname, pathname } = new URL(place);
  const id = /^\/(?:shorts|embed)\/([^/]+)/.exec(pathname)?.[1];
  const { own, youtube, youtubeThumbnails } = pictureHosts;
  const isVideo = id !== undefined && hostname.replace(/^(?:www|m)\./, "") === youtube;
  if (isVideo) return `https://${youtubeThumbnails}/vi/${id}/maxresdefault.jpg`;
  return isPictureHost(hostname, [...own, youtubeThumbnails]) || showsStrangers() ? place : "";
}
