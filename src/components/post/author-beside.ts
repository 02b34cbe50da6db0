/** Beside a post on a wide page: who has written it, and what else. */
import { averageOf } from "../../cards/post-figures";
import { postHref, wordsIn } from "../../cards/post-body";
import { nameOf, person } from "../../cards/person";
import { relationButtons } from "../../cards/relation";
import { shortened } from "../../base/text";
import { tenths } from "../../page/tenths";
import type { pShare } from "../../payloads/shown-post";
import { html, nothing, type Template } from "../../ui/html";
import { pictureAddress } from "../../ui/pictures";
import type { View } from "./templates";

const TITLE = 60;

export function authorBeside(post: pShare, { host, others, canFollow }: View): Template {
  const { app, e } = host;
  const form = app.zsdk.userInfo.getShortForm(post.address);
  const { about = "", subscribers_count: followers = 0 } = app.zsdk.userInfo.get(post.address) ?? {};
  if (!canFollow) return html``;
  return html`
    <section class="card stack post-author" style="--gap: var(--space-3)">
      ${person(form, host, e("followersCount", followers))}
      ${about ? html`<p class="clamp" style="--lines: 6" dir="auto">${about}</p>` : nothing}
      ${relationButtons(form, { e, people: app.platform.api })}
    </section>
    ${
      others.length > 0
        ? html`
            <section class="stack" style="--gap: var(--space-3)">
              <h2 class="section-title">${e("moreFrom", nameOf(form))}</h2>
              ${others.map((other) => small(other, host))}
            </section>
          `
        : nothing
    }
  `;
}

function small(post: pShare, host: View["host"]): Template {
  const { e } = host;
  const { caption, message } = wordsIn(post, host);
  const picture = pictureAddress(post.images[0] ?? "");
  const figures = [post.scnt > 0 ? tenths(averageOf(post)) : "", e("commentsCount", post.comments)];
  return html`
    <a class="small-post ${picture ? "" : "small-post-words"}" href="${postHref(post)}">
      ${picture ? html`<img src="${picture}" alt="" loading="lazy" decoding="async" />` : nothing}
      <span class="stack" style="--gap: 0">
        <strong class="clamp" style="--lines: 2" dir="auto">${caption || shortened(message, TITLE)}</strong>
        <span class="note">${figures.filter(Boolean).join(" · ")}</span>
      </span>
    </a>
  `;
}
