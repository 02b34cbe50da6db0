/** A post's pictures: a frame whose shape is known before they come, and a row to swipe under a finger. */
import { html, joined, nothing, type Template } from "../ui/html";
import { pictureAddress } from "../ui/pictures";
import type { pShare } from "../payloads/shown-post";
import type { CardHost } from "./host";
import { postHref } from "./post-body";
import { picturesBeside } from "./post-link";
import "../ui/kit/carousel.css";

/** Width by height of pictures that have been seen; the frame of a single one takes its shape. */
const shapes = new Map<string, number>();
const SHOWN = 5;

/** Addresses of pictures, and the shapes of their frames. */
export type Shapes = readonly (readonly [address: string, ratio: number])[];

export function postPictures(post: pShare, host: CardHost): Template {
  const { e, app, controls } = host;
  const images = picturesBeside(post, host)
    .map((image) => ({ image, address: pictureAddress(image) }))
    .filter(({ address }) => address);
  const [first] = images;
  if (!first) return html``;
  const count = images.length;
  const isRow = app.mobileview && count > 1;
  const hidden = isRow ? 0 : count - SHOWN;
  const open = (image: string) => (event: MouseEvent) => {
    if (!controls.pictures || event.ctrlKey || event.metaKey || event.shiftKey) return;
    event.preventDefault();
    controls.pictures(post, image);
  };
  const picture = ({ image, address }: (typeof images)[number], index: number) => html`
    <a
      class="picture ${isRow ? "carousel_item" : ""}"
      href="${postHref(post)}"
      @click=${open(image)}
      aria-label="${e("pictureOf", { index: index + 1, count })}"
      data-more="${index === SHOWN - 1 && hidden > 0 ? `+${hidden + 1}` : nothing}"
    >
      <img src="${address}" alt="" loading="lazy" decoding="async" @load=${measure} />
    </a>
  `;
  if (isRow) return html`<div class="picture-row"><div class="carousel">${joined(images.map(picture))}</div></div>`;
  return html`
    <div class="pictures" style="${count === 1 ? `--ratio: ${shapes.get(first.address) ?? 1.5}` : ""}">
      ${joined(images.map(picture))}
    </div>
  `;
}

/**
 * The shapes of single pictures in an element. Whoever returns to a place within a post needs the post as tall as it
 * was.
 */
export function standingShapes(el: Element): Shapes {
  return [...el.querySelectorAll<HTMLElement>(".pictures")].flatMap((frame) => {
    const ratio = Number(frame.style.getPropertyValue("--ratio"));
    const address = frame.querySelector("img")?.getAttribute("src");
    return address && ratio > 0 ? [[address, ratio] as const] : [];
  });
}

export function takeShapes(known: Shapes = []): void {
  for (const [address, ratio] of known) shapes.set(address, ratio);
}

/**
 * Notes the shape of a picture that has loaded. Its frame takes this shape at once if nobody sees it, else when the
 * card is drawn the next time.
 */
function measure({ target }: Event): void {
  if (!(target instanceof HTMLImageElement) || target.naturalHeight === 0) return;
  const ratio = target.naturalWidth / target.naturalHeight;
  shapes.set(target.getAttribute("src") ?? "", ratio);
  const frame = target.closest<HTMLElement>(".pictures");
  if (frame?.childElementCount !== 1) return;
  // An observer says whether the frame is in sight. To measure that here would make the browser lay the page out once
  // more
  const observer = new IntersectionObserver(([seen]) => {
    observer.disconnect();
    if (seen?.isIntersecting === false) frame.style.setProperty("--ratio", String(ratio));
  });
  observer.observe(frame);
}
