/** A post as feeds show it. */
import { shortened } from "../base/text";
import type { pShare } from "../payloads/shown-post";
import type { ShortForm } from "../records/profiles";
import { html, icon, nothing, type Content, type Template } from "../ui/html";
import type { CardHost } from "./host";
import { nameOf, person } from "./person";
import { barrier } from "./post-barrier";
import { postBody, postHref, wordsIn } from "./post-body";
import { figures } from "./post-figures";
import { videoLink } from "./post-link";

/** Why the post is in the feed. */
export interface PostMarks {
  readonly boosted?: boolean;
  readonly recommended?: boolean;
  readonly pinned?: boolean;
  /** Whether the card offers to follow the author. */
  readonly canFollow?: boolean;
}

/** `below`: stands at its end, also where the post itself can't be read. */
export function postCard(post: pShare, host: CardHost, marks: PostMarks = {}, below: Content = nothing): Template {
  const form = host.app.zsdk.userInfo.getShortForm(post.address);
  const wall = barrier(post, host);
  const why = label(post, marks, host);
  const menu = menuButton(post, host);
  // In the place of a post for followers stands the same button
  const beside = why === nothing && marks.canFollow && !wall ? followButton(form, host) : why;
  const aside = beside === nothing ? menu : html`${beside}${menu}`;
  return html`
    <article
      class="card post share_common"
      id="${post.txid}"
      tabindex="-1"
      aria-label="${host.e("postBy", nameOf(form))}${wall ? "" : beginning(post, host)}"
    >
      ${person(form, host, since(post, host), aside)}
      ${wall ?? html`${postBody(post, host, "card")}${figures(post, host)}`}${below}
    </article>
  `;
}

/** The beginning of the post's words. People who hear the page know by it whether to stay. */
function beginning(post: pShare, host: CardHost): string {
  const { caption, message } = wordsIn(post, host);
  const words = caption || shortened(message, 80);
  return words && `: ${words}`;
}

/** When it was written, or that it isn't out yet. */
export function since(post: pShare, { e, app }: CardHost): Content {
  const wait = (words: string) => html`<span class="post-wait">${words}</span>`;
  const due = post.delayed();
  if (due) return wait(e("postWaitDelayed", app.reltime(due)));
  if (post.relay) return wait(e("postInRelay2"));
  if (post.temp) return wait(e("postWaitConf"));
  const link = html`
    <a class="reach" href="${postHref(post)}"
      ><time class="realtime" time="${post.time.toISOString()}">${app.reltime(post.time)}</time></a
    >
  `;
  return post.edit ? html`${link} · ${e("e13130")}` : link;
}

function label(post: pShare, { boosted, recommended, pinned }: PostMarks, { e, controls }: CardHost): Content {
  if (boosted) return html`<span class="label label-accent">${icon("lightning-fill")}${e("boosted")}</span>`;
  const { why } = controls;
  if (recommended && why)
    return html`<button class="label reach" @click=${() => why(post)}>${e("recommended")}</button>`;
  return recommended || pinned ? html`<span class="label">${e(pinned ? "pinned" : "recommended")}</span>` : nothing;
}

/** The button to follow the author. Members get it, once it is known whom they follow. */
function followButton(form: ShortForm, { app, controls, e }: CardHost): Content {
  const { address, deleted, itisme } = form;
  const { follow } = controls;
  if (!follow || itisme || deleted || !app.zsdk.userInfo.getmy()) return nothing;
  const { follows, blocked } = app.platform.api.bond(address);
  if (follows || blocked) return nothing;
  const name = e("labelled", { label: e("sub"), value: nameOf(form) });
  const press = ({ currentTarget }: Event) => follow(address, currentTarget as Element);
  return html`<button class="button button-small" aria-label="${name}" @click=${press}>${e("sub")}</button>`;
}

/** The way to everything else. */
export function menuButton(post: pShare, { e, controls, place }: CardHost): Content {
  const { menu } = controls;
  // What is on its way can't be changed, shared or kept yet
  if (!menu || post.temp || post.relay) return nothing;
  const open = ({ currentTarget }: Event) => menu(post, currentTarget as HTMLElement, place(currentTarget));
  return html`<button class="icon-button" aria-label="${e("more")}" @click=${open}>${icon("dots-three")}</button>`;
}

/** One of many videos side by side. `below` stands at its end. */
export function videoCard(post: pShare, host: CardHost, marks: PostMarks = {}, below: Content = nothing): Template {
  const form = host.app.zsdk.userInfo.getShortForm(post.address);
  const { caption, message } = wordsIn(post, host);
  const wall = barrier(post, host);
  const time = post.temp || post.relay ? since(post, host) : host.app.reltime(post.time);
  return html`
    <article
      class="card post video-card share_common"
      id="${post.txid}"
      tabindex="-1"
      aria-label="${host.e("postBy", nameOf(form))}${wall ? "" : beginning(post, host)}"
    >
      ${
        wall ??
        html`
          ${post.url ? videoLink(post, host, "card") : nothing}
          <h2 class="clamp" style="--lines: 2" dir="auto">
            <a class="reach" href="${postHref(post)}">${caption || shortened(message, 80)}</a>
          </h2>
        `
      }
      ${person(form, host, time, label(post, marks, host))}${host.collecting(post)}${below}
    </article>
  `;
}
