/** Below a post in the frame: how people have liked it, and the way to the site. Neither is a control. */
import type * as whole from "../../../cards/post-figures";
import { compressedNumber } from "../../../base/number-text";
import { postHref } from "../../../cards/post-body";
import { tenths } from "../../../page/tenths";
import { html, icon, nothing } from "../../../ui/html";
import { wayToSite } from "../../way";

export const averageOf: typeof whole.averageOf = ({ score, scnt }) => (scnt > 0 ? score / scnt : 0);

export const stars: typeof whole.stars = () => html``;

export const figures: typeof whole.figures = (post, { e }) => {
  const { scnt, comments } = post;
  const average = tenths(averageOf(post));
  const says = [
    ...(scnt > 0 ? [`${average}, ${e("ratingsCount", scnt)}`] : [e("notRated")]),
    e("commentsCount", comments),
  ].join(". ");
  return html`
    <footer class="embed-end">
      <a class="embed-figures" href="${postHref(post)}" aria-label="${says}">
        ${scnt > 0 ? html`${icon("star-fill")}<strong>${average}</strong>` : nothing} ${icon("chat-circle")}<span
          >${compressedNumber(comments, 1) || "0"}</span
        >
      </a>
      ${wayToSite(postHref(post))}
    </footer>
  `;
};
