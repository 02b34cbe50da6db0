/** Below a post: its stars, how many have commented, and what people can do with it. */
import { compressedNumber } from "../base/number-text";
import { tenths } from "../page/tenths";
import { rifticker } from "../page/ticker";
import type { pShare } from "../payloads/shown-post";
import { html, icon, joined, nothing, type Content, type Template } from "../ui/html";
import type { IconName } from "../ui/icon-names";
import { focused, stepAside } from "../ui/focus";
import type { CardHost, PostPlace } from "./host";
import { postHref } from "./post-body";

export function figures(post: pShare, host: CardHost): Template {
  const { e, controls, app } = host;
  // Others can't open a post that the chain doesn't have yet, so it can't be shared
  const isOut = post.editing || !(post.temp || post.relay);
  const isMine = post.address === app.zsdk.userInfo.getmy()?.address;
  const { donate, repost, share } = controls;
  // In a list, a repost of a repost passes on the original post
  const passedOn = (!host.own && post.repost) || post.txid;
  const isOwnWork = isMine && passedOn === post.txid;
  const button = (sign: IconName, words: string, press: (place: PostPlace) => void) => html`
    <button
      class="icon-button"
      aria-label="${words}"
      @click=${({ currentTarget }: Event) => press(host.place(currentTarget))}
    >
      ${icon(sign)}
    </button>
  `;
  return html`
    ${host.collecting(post)}
    <footer class="post-actions">
      ${stars(post, host, isMine)}${ratings(post, host)}${comments(post, host)}${
        repost && !isOwnWork ? button("repeat", e("repost"), () => repost(passedOn)) : nothing
      }${
        donate && !isMine ? button("hand-coins", e("donate"), () => donate(post)) : nothing
      }${share && isOut ? button("share-fat", e("share"), (place) => share(post, place)) : nothing}
    </footer>
  `;
}

export function averageOf({ score, scnt }: pShare): number {
  return scnt > 0 ? score / scnt : 0;
}

/**
 * The post's stars: their average, or what the reader has given. They can be pressed while the reader may still rate
 * the post.
 */
export function stars(
  post: pShare,
  { e, controls, place }: Pick<CardHost, "e" | "controls" | "place">,
  isMine: boolean,
): Template {
  const { scnt, myVal } = post;
  const { rate } = controls;
  const average = averageOf(post);
  const says = myVal ? e("ownRating", myVal) : scnt > 0 ? e("averageRating", tenths(average)) : e("notRated");
  const canRate = rate !== undefined && !myVal && !isMine;
  const give = async (value: number, pressed: Element) => {
    const row = pressed.parentElement;
    if (!(await rate?.(post, value, place(pressed)))) return;
    // The star that has the focus goes when the card is drawn again. Then the row gets the focus, as its name says what
    // was given
    await rifticker.frame();
    await rifticker.frame();
    // Meanwhile the card has the focus, or nothing has it. If it is elsewhere, the person has moved it
    if (row && (focused()?.contains(row) ?? true)) row.focus({ preventScroll: true });
  };
  const star = (value: number) => html`
    <button
      class="star"
      aria-label="${e("starsCount", value)}"
      tabindex="${value === 1 ? "0" : "-1"}"
      @click=${({ currentTarget }: Event) => void give(value, currentTarget as Element)}
    ></button>
  `;
  return html`
    <div
      class="stars ${myVal ? "" : "stars-average"}"
      role="${canRate ? "group" : "img"}"
      aria-label="${says}"
      tabindex="-1"
      @keydown=${canRate ? stepAside : nothing}
      style="--rating: ${myVal ?? average.toFixed(2)}"
    >
      ${canRate ? joined([1, 2, 3, 4, 5].map(star)) : nothing}
    </div>
  `;
}

/** How often it was rated. Leads to the people who have done so. */
function ratings(post: pShare, { e, controls, place }: CardHost): Content {
  if (post.scnt === 0) return nothing;
  const { scores } = controls;
  const average = tenths(averageOf(post));
  const count = e("ratingsCount", post.scnt);
  const words = html`<strong>${average}</strong> <span class="wide-post">${count}</span>`;
  if (!scores) return html`<span class="count-button">${words}</span>`;
  const press = ({ currentTarget }: Event) => scores(post, place(currentTarget));
  return html`<button class="count-button" aria-label="${average}, ${count}" @click=${press}>${words}</button>`;
}

function comments(post: pShare, { e, own }: CardHost): Content {
  const short = compressedNumber(post.comments, 1) || "";
  const exact = e("commentsCount", post.comments);
  // People who steer the page by voice say what they can read: the name has to contain it
  const count = exact.includes(short) ? exact : `${short}: ${exact}`;
  const words = html`${icon("chat-circle")}${short}`;
  if (!own) return html`<a class="count-button push" href="${postHref(post)}" aria-label="${count}">${words}</a>`;
  const { toComments } = own;
  return toComments
    ? html`<button class="count-button push" aria-label="${count}" @click=${toComments}>${words}</button>`
    : html`<span class="count-button push" role="img" aria-label="${count}">${words}</span>`;
}
