/**
 * Pictures that may fail to load, and lazy background pictures. Templates name a picture in an element's attribute `image`; `bgImagesCl` loads each address once
 * while the page lives and shows it on every element that asks for it. "*" in `image` means that there is nothing to load.
 */
import { Directive, directive, type ElementPart } from "lit-html/directive.js";
import { replaceArchiveInImage } from "../base/addresses-of-pictures";
import { Shared } from "../base/async";
import { safeUrl } from "../base/safe-url";
import { rifticker } from "../page/ticker";

/** Where pictures really are. The start fills in which hosts have moved. */
export const pictureHosts = {
  moved: new Map<string, string>(),
  youtube: "youtube.com",
  youtubeThumbnails: "img.youtube.com",
};

/** What became of an address: the address itself, or "*" when it could not be loaded. */
const imagesLoadedCache = new Map<string, string>();
const imagesLoadingCache = new Shared<void>();

/** Settles when every picture inside the element is shown or has failed. */
export async function bgImagesCl(el: ParentNode): Promise<void> {
  const waiting = el.querySelectorAll<HTMLElement>('[image]:not([image="*"][imageloaded])');
  await Promise.all([...waiting].map(show));
}

export { bgImagesCl as bgImages };

/**
 * For templates: `<span class="avatar" ${bgImagesClApplyTemplate(address)}></span>`. A picture that was loaded before is
 * there at once, others are left to `bgImagesCl`.
 */
export const bgImagesClApplyTemplate = directive(
  class extends Directive {
    #address: string | undefined;

    render(_address: string | undefined): void {}

    override update({ element }: ElementPart, [address = ""]: [string | undefined]): void {
      if (address === this.#address || !(element instanceof HTMLElement)) return;
      if (this.#address !== undefined) bgImagesClear(element);
      this.#address = address;
      const known = address && imagesLoadedCache.get(pictureAddress(address));
      if (known && known !== "*") return bgImagesClApply(element, known);
      element.removeAttribute("imageloaded");
      element.setAttribute("image", known || address || "*");
    }
  },
);

export function bgImagesClApply(el: HTMLElement, src: string): void {
  el.setAttribute("image", "*");
  el.setAttribute("imageloaded", "true");
  background(el, cssUrl(safeUrl(src, "media")));
}

export function bgImagesClear(el: HTMLElement): void {
  el.removeAttribute("data-image");
  background(el, "");
}

/** Failed pictures get another chance, for when the connection is back. */
export function forgetFailedPictures(): void {
  for (const [address, outcome] of imagesLoadedCache) if (outcome === "*") imagesLoadedCache.delete(address);
  for (const el of document.querySelectorAll<HTMLElement>('[image="*"][data-image]')) {
    if (el.style.backgroundImage !== "") continue;
    el.setAttribute("image", el.dataset["image"] ?? "*");
    void show(el);
  }
  for (const picture of document.querySelectorAll("img")) {
    if (!picture.complete || picture.naturalWidth > 0 || !picture.hasAttribute("src")) continue;
    // Nobody can come near one that is hidden
    if (picture.hidden) picture.loading = "eager";
    picture.setAttribute("src", picture.getAttribute("src") ?? "");
  }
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

async function show(el: HTMLElement): Promise<void> {
  const found = el.getAttribute("image");
  if (!found || found === "*") {
    await rifticker.frame();
    el.setAttribute("imageloaded", "true");
    return;
  }
  rifticker.add(() => el.setAttribute("data-image", found));
  const address = pictureAddress(found);
  if (!imagesLoadedCache.has(address)) await imagesLoadingCache.run(address, () => load(address));
  await rifticker.frame();
  // Meanwhile the element may have got another picture
  if (el.getAttribute("image") !== found) return;
  const outcome = imagesLoadedCache.get(address) ?? "*";
  if (outcome === "*") el.setAttribute("image", "*");
  else bgImagesClApply(el, outcome);
}

async function load(address: string): Promise<void> {
  const loaded = address !== "" && (await canLoad(address));
  imagesLoadedCache.set(address, loaded ? address : "*");
}

function canLoad(address: string): Promise<boolean> {
  return new Promise((resolve) => {
    const picture = new Image();
    picture.addEventListener("load", () => resolve(true));
    picture.addEventListener("error", () => resolve(false));
    picture.src = address;
  });
}

/** The address to load: moved hosts put right, a thumbnail in place of a video, the empty text for what is not allowed. */
export function pictureAddress(address: string): string {
  const place = safeUrl(replaceArchiveInImage(address, pictureHosts.moved), "media");
  if (!/^https?:/i.test(place) || !URL.canParse(place)) return place;
  const { hostname, pathname } = new URL(place);
  const id = /^\/(?:shorts|embed)\/([^/]+)/.exec(pathname)?.[1];
  const isVideo = id !== undefined && hostname.replace(/^(?:www|m)\./, "") === pictureHosts.youtube;
  return isVideo ? `https://${pictureHosts.youtubeThumbnails}/vi/${id}/maxresdefault.jpg` : place;
}

function background(el: HTMLElement, picture: string): void {
  Object.assign(el.style, {
    backgroundImage: picture,
    backgroundSize: "cover",
    backgroundPosition: "center center",
    backgroundRepeat: "no-repeat",
  });
}

/** Escapes whatever could end the quotes. */
function cssUrl(address: string): string {
  if (address === "") return "";
  return `url("${address.replace(/["\\\n\r\f]/g, (character) => `\\${character.charCodeAt(0).toString(16)} `)}")`;
}
