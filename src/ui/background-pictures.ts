/**
 * Lazy background pictures. Templates name a picture in an element's attribute `image`; `bgImagesCl` loads each address once while the page
 * lives and shows it on every element that asks for it. "*" in `image` means that there is nothing to load.
 */
import { Directive, directive, type ElementPart } from "lit-html/directive.js";
import { Shared } from "../base/async";
import { safeUrl } from "../base/safe-url";
import { rifticker } from "../page/ticker";
import { pictureAddress, retries } from "./pictures";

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

retries.add(() => {
  for (const [address, outcome] of imagesLoadedCache) if (outcome === "*") imagesLoadedCache.delete(address);
  for (const el of document.querySelectorAll<HTMLElement>('[image="*"][data-image]')) {
    if (el.style.backgroundImage !== "") continue;
    el.setAttribute("image", el.dataset["image"] ?? "*");
    void show(el);
  }
});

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
  // Or its server has turned out to be archived, and the picture is elsewhere now
  if (pictureAddress(found) !== address) return show(el);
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
