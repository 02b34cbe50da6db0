/** A notice as the list and the pop-ups draw it: who, what they did, and one press to where it happened. */
import { allowedPicture } from "../cards/allowed-picture";
import { authorHref, face, markUser, nameOf } from "../cards/person";
import { html, icon, nothing, type Template } from "../ui/html";
import { timeOf, type Notice } from "./notice";
import type { NoticeHost, NoticeView } from "./notice-view";
import "../ui/kit/notice-rows.css";
import "./notice-row.css";

export interface RowOptions {
  readonly isNew?: boolean;
  /** The person has pressed it, and goes where it leads. */
  readonly left?: () => void;
}

/** What stands in a row or a pop-up; they have the ground around it. */
export function noticeRow(notice: Notice, view: NoticeView, host: NoticeHost, options: RowOptions = {}): Template {
  const { e } = host.localization;
  const { who, sign, given, stars, quote, holds, pictures = [] } = view;
  const images = pictures
    .map(allowedPicture)
    .filter(Boolean)
    .map((image) => html`<img class="notice-picture" src="${image}" alt="" loading="lazy" decoding="async" />`);
  return html`
    ${
      who
        ? html`<span class="notice-face ${given ? "given" : ""}">
            <a class="avatar" href="${authorHref(who)}" tabindex="-1" aria-hidden="true" @click=${() => leave(options)}
              >${face(withLetter(who))}</a
            >
            ${icon(sign)}
          </span>`
        : html`<span class="avatar">${icon(sign)}</span>`
    }
    <span class="notice-text">
      <span>${sentence(view, host, options)}</span>
      ${
        stars === undefined
          ? nothing
          : html`<span
              class="stars"
              role="img"
              aria-label="${e("starsCount", stars)}"
              style="--rating: ${stars}"
            ></span>`
      }
      ${quote ? html`<q class="clamp" style="--lines: 2" dir="auto">${quote}</q>` : nothing}
      ${images.length > 1 ? html`<span class="notice-pictures">${images}</span>` : nothing}
      ${holds ? html`<span class="notice-holds">${holds}</span>` : nothing} ${note(notice, view, host, options)}
    </span>
    ${images.length === 1 ? images : nothing}
  `;
}

function sentence({ who, says, href, opens }: NoticeView, host: NoticeHost, options: RowOptions): Template {
  const words = html`${
    who && !isMe(who, host)
      ? html`<strong><bdi>${nameOf(withLetter(who))}</bdi></strong
          >${markUser(who, { app: host, e: host.localization.e })}${" "}`
      : nothing
  }${says}`;
  if (!href) return words;
  const press = (event: MouseEvent) => {
    // With these keys browsers open the link in a tab or window of its own
    if (event.ctrlKey || event.metaKey || event.shiftKey) return;
    if (!opens) return leave(options);
    event.preventDefault();
    event.stopPropagation();
    // The second click of a double one would open it twice
    if (event.detail < 2) open(opens, host, options);
  };
  return html`<a class="notice-way" href="${href}" @click=${press}>${words}</a>`;
}

function note(notice: Notice, { about, answers }: NoticeView, host: NoticeHost, options: RowOptions) {
  const time = timeOf(notice);
  if (!time && !about) return nothing;
  const date = new Date(time * 1000);
  const { e } = host.localization;
  return html`<span class="note"
    >${options.isNew ? html`<span class="visually-hidden">${e("e13019")}, </span>` : nothing}${
      time ? html`<span class="realtime" time="${date.toISOString()}">${host.reltime(date)}</span>` : nothing
    }${about ? html`${time ? " · " : ""}<span dir="auto">${about}</span>` : nothing}${
      answers
        ? html` · <button class="text-button" @click=${() => open(answers, host, options)}>${e("reply")}</button>`
        : nothing
    }</span
  >`;
}

/** A moment later, as the press first has to reach the listener that follows links. */
function leave({ left }: RowOptions): void {
  if (left) setTimeout(left);
}

function open(record: NonNullable<NoticeView["opens"]>, { nav }: NoticeHost, { left }: RowOptions): void {
  left?.();
  // Navigation says by itself what went wrong
  void nav.api.load(record).catch(() => {});
}

/** The person with a `letter`, which notices lack that earlier versions have stored. */
function withLetter(who: NonNullable<NoticeView["who"]>) {
  return { ...who, letter: who.letter ?? Array.from(who.name || who.address)[0]?.toUpperCase() ?? "" };
}

function isMe({ address }: NonNullable<NoticeView["who"]>, { user }: NoticeHost): boolean {
  return address === user.address.value;
}
