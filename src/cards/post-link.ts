/** What a post links to: a video to play, or a page with what it says of itself. */
import { parseUrl, videoImage } from "../base/video-link";
import type { VideoRecord } from "../net/wire/records";
import { text } from "../payloads/reading";
import type { pShare } from "../payloads/shown-post";
import { element, html, icon, nothing, type Template } from "../ui/html";
import { pictureAddress, showInstead } from "../ui/pictures";
import type { CardHost } from "./host";
import { hasPlayer } from "./outside-player";
import { postHref, type PostForm } from "./post-body";

export function postLink(post: pShare, host: CardHost, form: PostForm): Template {
  const link = post.url.trim();
  if (parseUrl(link).type) return postVideo(post, host, form);
  // A link that may not be opened is only words
  return /^https?:\/\//i.test(link) && URL.canParse(link) ? page(post, host) : html`<p class="note clamp">${link}</p>`;
}

/** Plays where it stands. */
export function postVideo(post: pShare, host: CardHost, form: PostForm): Template {
  const { app, e, play } = host;
  if (!play || !hasPlayer(post.url) || app.sdk.usersettings.meta.embedvideo.value === false)
    return videoLink(post, host, form);
  const { poster, time, ratio } = shownOf(post, host);
  const shape = form === "own" && ratio ? `--film: ${ratio}` : "";
  const press = (event: Event) => {
    // Presses in the player are the player's own affair. The button that was pressed there may have gone with this very
    // press
    const isInPlayer = event.composedPath().some((one) => one instanceof Element && one.className === "film-place");
    if (!isInPlayer) play(post, event.currentTarget as HTMLElement);
  };
  // The player stands behind the button, which comes last in this template. So drawing the rest anew never touches it
  return html`
    <div
      class="video"
      data-film="${post.txid}"
      ?data-sound=${post.url.endsWith("/audio")}
      style="${shape}"
      @click=${press}
    >
      ${poster}${time}<button type="button" class="video-play" aria-label="${e("playVideo")}">
        ${icon("play-fill")}
      </button>
    </div>
  `;
}

/** Leads to the post; on the post's own screen to where the video is. */
export function videoLink(post: pShare, host: CardHost, form: PostForm): Template {
  const { poster, time } = shownOf(post, host);
  const shown = html`
    <span class="visually-hidden">${host.e("playVideo")}</span>
    ${poster}<span class="video-play">${icon("play-fill")}</span>${time}
  `;
  return form === "own"
    ? html`<a class="video" href="${addressOf(post.url)}" donottrust>${shown}</a>`
    : html`<a class="video" href="${postHref(post)}">${shown}</a>`;
}

/** The post's pictures, but for one that stands on its video already. */
export function picturesBeside(post: pShare, host: CardHost): readonly string[] {
  if (!parseUrl(post.url).type) return post.images;
  const onVideo = posterOf(post, host);
  return post.images.filter((image) => pictureAddress(image) !== onVideo);
}

/** The picture that stands on the post's video. */
function posterOf({ url, images }: pShare, { app }: CardHost): string {
  return pictureAddress(videoPicture(url, app.zsdk.share.videos.get(url)) || images[0] || "");
}

function shownOf(post: pShare, host: CardHost) {
  const known = host.app.zsdk.share.videos.get(post.url);
  const poster = posterOf(post, host);
  return {
    poster: poster ? html`<img src="${poster}" alt="" loading="lazy" decoding="async" />` : nothing,
    time: known && !known.isLive ? html`<span class="video-time">${lengthOf(known.duration)}</span>` : nothing,
    ratio: known && shapeOf(known),
  };
}

/** The address at which a browser can watch the video. */
function addressOf(link: string): string {
  const { type, host_name, id, url = link } = parseUrl(link);
  return type === "peertube" && host_name && id ? `${serverOf(host_name)}/videos/watch/${id}` : url;
}

/** Base address of a video server. */
export function serverOf(host: string): string {
  return `${schemeOf(host)}//${host}`;
}

function schemeOf(host: string): string {
  return /^(?:localhost|127\.0\.0\.1)(?::|$)/.test(host) ? "http:" : "https:";
}

/** Address of the video's picture, from its server or else from what the link tells; may be empty. */
export function videoPicture(link: string, known?: VideoRecord): string {
  if (!known) return videoImage(link) ?? "";
  const path = known.previewPath ?? "";
  // Pictures of saved videos lie on the device
  return path === "" || path.startsWith("data:") ? path : `${serverOf(known.from)}${path}`;
}

/** Servers didn't know the shape of videos before this day. */
const FIRST_SHAPES = new Date(2021, 4, 19);
const USUAL_SHAPE = 1.78;

/**
 * A video's width by its height; nothing where its server doesn't tell. Some servers write the number as a text. It goes into codes for
 * other sites, so no other text may pass.
 */
export function shapeOf({
  aspectRatio,
  createdAt,
  isLive,
}: Pick<VideoRecord, "createdAt" | "isLive"> & { readonly aspectRatio: unknown }): number | undefined {
  if (isLive || new Date(createdAt) < FIRST_SHAPES) return USUAL_SHAPE;
  const shape = Number(text(aspectRatio));
  return shape > 0 && Number.isFinite(shape) ? shape : undefined;
}

/** "3:42", "1:03:42". */
export function lengthOf(seconds: number): string {
  const parts = [Math.floor(seconds / 3600), Math.floor(seconds / 60) % 60, Math.floor(seconds) % 60];
  const shown = parts[0] === 0 ? parts.slice(1) : parts;
  return shown.map((part, place) => (place === 0 ? String(part) : String(part).padStart(2, "0"))).join(":");
}

const LONG_HOST = 30;

/**
 * The host is written as the browser reads it, so that nobody takes one letter for another, and with its end, which tells whose it is.
 */
function page(post: pShare, host: CardHost): Template {
  const { settings, url } = post;
  const link = url.trim();
  const { hostname } = new URL(link);
  const owner = hostname.length > LONG_HOST ? `…${hostname.slice(1 - LONG_HOST)}` : hostname;
  const known = host.preview(link);
  // The post's author may have taken the picture away
  const image = settings.image === "r" ? "" : pictureAddress(known?.image ?? "");
  const enlarge = (event: MouseEvent) => {
    const { linkPicture } = host.controls;
    if (!linkPicture || event.ctrlKey || event.metaKey || event.shiftKey) return;
    event.preventDefault();
    linkPicture(post, image);
  };
  return html`
    <a class="link-card ${known === undefined ? "waiting" : ""}" href="${link}" donottrust>
      ${image ? html`<img src="${image}" alt="" loading="lazy" decoding="async" @error=${showMark} @click=${enlarge} />` : mark()}
      <span class="link-card-text">
        <span class="note clamp" style="--lines: 1">${owner}</span>
        <strong class="clamp" style="--lines: 2">${known?.title || link.replace(/^https?:\/\//i, "")}</strong>
        ${known?.description ? html`<span class="note clamp" style="--lines: 2">${known.description}</span>` : nothing}
      </span>
    </a>
  `;
}

const mark = () => html`<span class="link-card-mark">${icon("link-simple")}</span>`;
const showMark = showInstead(() => element(mark()));
