/**
 * One comment, as threads show it. What people press in it carries its meaning in `data-do`: whoever has the list listens once for all
 * of them.
 */
import { COIN } from "../base/amounts";
import { compressedNumber } from "../base/number-text";
import type { Application } from "../frame/application";
import type { Translate } from "../localization/texts";
import type { pComment } from "../payloads/shown-comment";
import type { ShortForm } from "../records/profiles";
import { html, icon, nothing, type Content, type Template } from "../ui/html";
import { allowedPicture } from "./allowed-picture";
import { authorHref, face, markUser, nameOf } from "./person";
import "../ui/kit/comments.css";
import "./comment-card.css";

export type CommentPress = "up" | "down" | "reply" | "replies" | "menu" | "show" | "answered" | "picture" | "again";

export interface CommentHost {
  readonly e: Translate;
  readonly app: Pick<Application, "reltime" | "sdk" | "zeltdisable" | "zsdk">;
  words(comment: pComment): Content;
}

/** What the thread knows of a comment. */
export interface CommentMarks {
  /** Tells it from the others of its thread. */
  readonly key: string;
  /** The post's author has written it. */
  readonly isAuthors: boolean;
  readonly isAnswer: boolean;
  /** The account of who wrote it is closed. */
  readonly isLocked: boolean;
  /** The reader has blocked who wrote it. */
  readonly isBlocked: boolean;
  /** Why it is covered until the reader wants to see it. */
  readonly covered: string | undefined;
  /** Has the thumbs with which people rate it. */
  readonly hasThumbs: boolean;
  readonly canRate: boolean;
  readonly canReply: boolean;
  readonly answers: number;
  readonly showsAnswers: boolean;
  /** The reader was led to this comment, so it stands out. */
  readonly isMarked: boolean;
  /** Stands in the place of the words while the reader changes them. */
  readonly editor: Template | undefined;
}

export function commentCard(comment: pComment, host: CommentHost, marks: CommentMarks): Template {
  const { e, app } = host;
  const form = app.zsdk.userInfo.getShortForm(comment.address);
  const isDeleted = form.deleted !== false && form.deleted !== "temp";
  const name = isDeleted ? e("deletedAccountName") : nameOf(form);
  const href = authorHref(form);
  const card = JSON.stringify({ id: "channel", essenseData: { id: form.address, openprofilebutton: true } });
  const names = [
    "comment",
    marks.isAnswer && "comment-answer",
    marks.isMarked && "comment-marked",
    comment.amount > 0 && "comment-giver",
  ];
  return html`
    <article class="${names.filter(Boolean).join(" ")}" data-key="${marks.key}" aria-label="${e("commentBy", name)}">
      <a class="avatar avatar-small" href="${href}" mobilepreview="${card}" tabindex="-1" aria-hidden="true"
        >${isDeleted ? name.charAt(0) : face(form)}</a
      >
      <div class="stack comment-body">
        ${head(comment, host, marks, { name, href, card, form })} ${marks.editor ?? body(comment, host, marks)}
      </div>
      ${marks.editor ? nothing : actions(comment, host, marks)}
    </article>
  `;
}

function head(
  { amount, relay, temp, rejected, deleted, time, timeUpd }: pComment,
  { e, app }: CommentHost,
  { isAuthors }: CommentMarks,
  { name, href, card, form }: { name: string; href: string; card: string; form: ShortForm },
): Template {
  const when = rejected
    ? html`<span class="note comment-wait">${icon("prohibit", "small")}${e("error")}</span>`
    : relay || temp
      ? html`<span class="note">${e("ntnow").toLowerCase()}</span>`
      : html`<time class="note realtime" time="${time.toISOString()}">${app.reltime(time)}</time>`;
  const isEdited = timeUpd > time && !deleted;
  return html`
    <p class="comment-head">
      <a class="comment-name" href="${href}" mobilepreview="${card}"><bdi>${name}</bdi>${markUser(form, { app, e })}</a>
      ${isAuthors ? html`<span class="label">${e("commentOfAuthor")}</span>` : nothing} ${when}
      ${isEdited ? html`<span class="note">${e("e13130")}</span>` : nothing}
      ${
        amount > 0 && !app.zeltdisable
          ? html`<span class="label label-accent">${icon("zelt")}${e("commentGift", String(amount / COIN))}</span>`
          : nothing
      }
    </p>
  `;
}

function body(comment: pComment, host: CommentHost, marks: CommentMarks): Content {
  const { e } = host;
  const { isLocked, isBlocked, covered } = marks;
  if (comment.deleted) return html`<p class="note">${e("e13033")}</p>`;
  if (isLocked) return html`<p class="note">${e("lockedaccountacomment")}</p>`;
  if (covered)
    return html`
      <p class="note">
        ${covered} <button type="button" class="text-button" data-do="show">${e("showhiddenComment")}</button>
      </p>
    `;
  const { message, images, relay, temp, rejected } = comment;
  const wait = html`<p class="comment-wait note">${icon("clock", "small")}${e("actionWaitConf")}</p>`;
  return html`
    ${message.trim() ? html`<p class="comment-text" dir="auto">${host.words(comment)}</p>` : nothing}
    ${isBlocked ? nothing : pictures(images, host)} ${(relay || temp) && !rejected ? wait : nothing}
    ${
      rejected
        ? html`<p class="note">
            ${e("commentFailed")}
            <button type="button" class="text-button" data-do="again">${e("tryagain")}</button>
          </p>`
        : nothing
    }
  `;
}

const SHOWN = 5;

function pictures(images: readonly string[], { e }: CommentHost): Template | typeof nothing {
  const shown = images.map((image) => ({ image, address: allowedPicture(image) })).filter(({ address }) => address);
  const count = shown.length;
  if (count === 0) return nothing;
  return html`
    <div class="pictures">
      ${shown.map(
        ({ image, address }, index) => html`
          <button
            type="button"
            class="picture"
            data-do="picture"
            data-picture="${image}"
            aria-label="${e("commentPicture", { index: index + 1, count })}"
            data-more="${index === SHOWN - 1 && count > SHOWN ? `+${count - SHOWN + 1}` : nothing}"
          >
            <img src="${address}" alt="" loading="lazy" decoding="async" />
          </button>
        `,
      )}
    </div>
  `;
}

function actions(comment: pComment, { e }: CommentHost, marks: CommentMarks): Template | typeof nothing {
  const { scoreUp, scoreDown, myScore, deleted, rejected, relay, temp } = comment;
  const { isLocked, isBlocked, canRate, canReply, answers, showsAnswers, isAnswer } = marks;
  const isWaiting = Boolean(relay || temp);
  const isClosed = deleted || isLocked;
  const thumb = (press: "up" | "down", count: number) => {
    const isMine = press === "up" ? myScore > 0 : myScore < 0;
    const sign = press === "up" ? "thumbs-up" : "thumbs-down";
    return html`
      <button
        type="button"
        class="count-button"
        data-do="${press}"
        aria-label="${e(press === "up" ? "commentGood" : "commentBad", count)}"
        aria-pressed="${isMine}"
        aria-disabled="${canRate && !myScore && !isWaiting ? nothing : "true"}"
      >
        ${icon(isMine ? `${sign}-fill` : sign, "small")}${count > 0 ? compressedNumber(count, 1) : ""}
      </button>
    `;
  };
  const hasThumbs = marks.hasThumbs && !isClosed && !isBlocked && !rejected;
  const hasReply = canReply && !isClosed && !isWaiting && !rejected;
  const hasAnswers = !isAnswer && answers > 0;
  const hasMenu = !deleted && !rejected;
  if (!hasThumbs && !hasReply && !hasAnswers && !hasMenu) return nothing;
  return html`
    <div class="comment-actions">
      ${hasThumbs ? html`${thumb("up", scoreUp)}${thumb("down", scoreDown)}` : nothing}
      ${
        hasAnswers
          ? html`<button type="button" class="count-button" data-do="replies" aria-expanded="${showsAnswers}">
              ${e("answersCount", answers)}
            </button>`
          : nothing
      }
      ${hasReply ? html`<button type="button" class="count-button" data-do="reply">${e("reply")}</button>` : nothing}
      ${
        hasMenu
          ? html`<button
              type="button"
              class="icon-button push"
              data-do="menu"
              aria-label="${e("more")}"
              aria-haspopup="menu"
            >
              ${icon("dots-three", "small")}
            </button>`
          : nothing
      }
    </div>
  `;
}
