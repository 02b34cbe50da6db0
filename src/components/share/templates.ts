/** How the field for a new post looks: one line until somebody touches it, then everything that belongs to a post. */
import { audiences } from "../../cards/audiences";
import { inset, pollBlock } from "../../cards/post-body";
import { postLink, postVideo } from "../../cards/post-link";
import { face, nameOf } from "../../cards/person";
import type { TemplateData } from "../../frame/screen";
import { takesKey } from "../../ui/deliberate";
import { emojiButton } from "../../ui/emoji-button";
import { repeat } from "lit-html/directives/repeat.js";
import type { LabelKey } from "../../localization/texts";
import { parseUrl } from "../../base/video-link";
import type { PostPart } from "../../payloads/arrangement";
import { pShare } from "../../payloads/shown-post";
import { html, icon, nothing, type Content, type Template } from "../../ui/html";
import type { IconName } from "../../ui/icon-names";
import type { Composer } from "./composer";
import { earliestTime, fieldTime } from "./time";

export interface Data {
  readonly composer: Composer;
}

type View = TemplateData<Data, "share">;

export function index(view: View): Template {
  const { composer, e } = view;
  if (!composer.isPage) return field(view);
  return html`
    <div class="columns">
      <div class="column-main">
        <h1 class="page-title">${e(composer.name)}</h1>
        ${field(view)}
      </div>
    </div>
  `;
}

function field(view: View): Template {
  const { isOpen, isOpening } = view.composer;
  return html`${isOpen && !isOpening ? nothing : opener(view)}${isOpen ? writing(view) : nothing}`;
}

const avatarOf = ({ zsdk, user }: View) =>
  html`<span class="avatar" aria-hidden="true">${face(zsdk.userInfo.getShortForm(user.address.value))}</span>`;

function opener(view: View): Template {
  const { composer, e } = view;
  return html`
    <button class="${composer.isOpen ? "visually-hidden" : "card write-closed"}" @click=${() => composer.open()}>
      ${avatarOf(view)}<span class="note">${composer.content.isEmpty ? e("whatsnew") : e("draftGoOn")}</span
      >${icon("pencil-simple")}
    </button>
  `;
}

function writing(view: View): Template {
  const { composer, e, zsdk, user } = view;
  const me = zsdk.userInfo.getShortForm(user.address.value);
  const { content, isBusy } = composer;
  const { arranging, pictures, post } = content;
  const submit = (event: Event) => {
    event.preventDefault();
    // The time's field is read when it loses the focus. So one that is still being typed counts as it stands
    const { activeElement } = document;
    if (activeElement instanceof HTMLInputElement && activeElement.type === "datetime-local") activeElement.blur();
    void composer.send();
  };
  return html`
    <form
      class="card stack write-post"
      aria-label="${e(composer.name)}"
      tabindex="-1"
      aria-busy="${isBusy}"
      ?inert=${isBusy}
      @submit=${submit}
      @paste=${pictures.paste}
      @drop=${pictures.drop}
      @beforeinput=${content.noteWay}
      @keydown=${(event: KeyboardEvent) => {
        if (event.key !== "Enter" || !(event.ctrlKey || event.metaKey)) return;
        const button = (event.currentTarget as Element).querySelector<HTMLElement>("[deliberate]");
        if (button && takesKey(button, event)) submit(event);
      }}
    >
      <div class="person">
        ${avatarOf(view)}
        <div class="person-text">
          <span class="person-name"><span>${nameOf(me)}</span></span>
          <span class="person-note" role="status">
            ${composer.kept === "yes" ? e("draftSaved") : composer.kept === "no" ? e("draftNotSaved") : nothing}
          </span>
        </div>
      </div>
      <div class="stack write-parts">
        ${repeat(
          arranging.parts,
          (part) => part,
          (part) => arranged(part, view),
        )}
      </div>
      ${post.repost.v ? nothing : html`<div data-tags></div>`}${settings(view)}${bar(view)}
    </form>
  `;
}

/**
 * How each part looks. Words and pictures have their elements even if there are none yet: what was typed, and what was
 * said of a file, stays while other parts move.
 */
const PARTS: Readonly<Record<PostPart, (view: View) => Content>> = {
  cm: ({ composer: { content } }) => html`
    ${content.hasCaption ? html`<div class="write-title">${content.drawField("caption")}</div>` : nothing}
    <div class="write-text">${content.drawField("message")}</div>
  `,
  i: ({ composer: { content } }) =>
    html`<div class="write-pictures" @click=${content.showPicture}>${content.pictures.draw()}</div>`,
  u: ({ composer, e }) => {
    const { content, videos } = composer;
    const { host, link, post } = content;
    if (!post.url.v) return nothing;
    const url = post.url.v.trim();
    // The player knows a film by its post's id. This post has none yet, so the link takes its place
    const preview = parseUrl(url).type
      ? html`<div @keydown=${keepEnter}>${postVideo(pShare.from({ url, txid: url }), host, "own")}</div>`
      : resting(postLink(content.shown, host, "card"));
    const shown = removable(e("linkRemove"), () => composer.removeLink(), preview);
    const button = (sign: IconName, words: string, press: () => void) =>
      html`<button type="button" class="button button-small" aria-busy="${videos.isChangingCover}" @click=${press}>
        ${icon(sign)}${words}
      </button>`;
    const isStream = /^peertube:.*\/stream$/.test(post.url.v);
    const buttons = [
      link.hasPicture ? button("x", e("linkPictureRemove"), () => link.removePicture()) : nothing,
      videos.canHaveCover ? button("image", e("art_changecover"), () => videos.changeCover()) : nothing,
      isStream ? button("broadcast", e("streamInfo"), () => videos.showStream()) : nothing,
    ].filter((one) => one !== nothing);
    // A picture that is dropped on a film becomes its cover, and none of the post's own
    const drop = (event: DragEvent) => {
      const files = [...(event.dataTransfer?.files ?? [])];
      if (!videos.canHaveCover || files.length === 0) return;
      event.preventDefault();
      videos.changeCover(files);
    };
    return html`<div class="stack" @drop=${drop}>
      ${shown}${buttons.length > 0 ? html`<div class="row">${buttons}</div>` : nothing}
    </div>`;
  },
  p: ({ composer: { content }, e }) => {
    const shown = pollBlock(content.post.poll.v);
    return shown === nothing ? nothing : removable(e("pollRemove"), () => content.removePoll(), resting(shown));
  },
  r: ({ composer, e }) => {
    const { host, repost } = composer.content;
    if (!repost) return nothing;
    return removable(e("repostRemove"), () => void composer.removeRepost(), resting(inset(repost, host)));
  },
};

/** A part as readers will see it, but inert: its links would lead away from what is being written. */
const resting = (content: Content): Template => html`<div inert>${content}</div>`;

/** In the player's own fields Enter would send the post. */
function keepEnter(event: KeyboardEvent): void {
  if (event.key === "Enter" && event.target instanceof HTMLInputElement) event.preventDefault();
}

function removable(words: string, remove: () => void, content: Content): Template {
  return html`
    <div class="write-removable">
      ${content}
      <button type="button" class="icon-button" aria-label="${words}" @click=${remove}>${icon("x")}</button>
    </div>
  `;
}

const NAMES = {
  cm: "partText",
  i: "partPictures",
  u: "partLink",
  p: "collectionTypePoll",
  r: "partRepost",
} as const satisfies Record<PostPart, LabelKey>;

/** A part of the post. It has a grip as soon as there is another part beside it. */
function arranged(part: PostPart, view: View): Template {
  const { composer, e } = view;
  const { arranging } = composer.content;
  const { movable } = arranging;
  const place = movable.indexOf(part);
  const isMovable = place >= 0;
  const isTaken = isMovable && arranging.taken === part;
  const step = (by: -1 | 1) => html`
    <button
      type="button"
      class="icon-button"
      aria-label="${e(by === -1 ? "collectionMoveUp" : "collectionMoveDown")}"
      aria-disabled="${by === -1 ? place === 0 : place === movable.length - 1}"
      @click=${({ currentTarget }: Event) => arranging.move(part, by, currentTarget as HTMLElement)}
    >
      ${icon(by === -1 ? "caret-up" : "caret-down")}
    </button>
  `;
  return html`
    <div class="write-part ${isMovable ? "write-movable" : ""}" data-id="${part}">
      <div class="stack">${PARTS[part](view)}</div>
      ${
        isMovable
          ? html`<button
              type="button"
              class="icon-button write-grip"
              aria-label="${e("collectionMove", { name: e(NAMES[part]), place: place + 1, count: movable.length })}"
              aria-pressed="${isTaken}"
              @click=${() => arranging.take(part)}
            >
              ${icon("dots-six-vertical")}
            </button>`
          : nothing
      }
      ${isTaken ? html`<div class="write-steps">${step(-1)}${step(1)}</div>` : nothing}
    </div>
  `;
}

function settings({ composer: { audience, content }, e }: View): Content {
  const { post } = content;
  if (!audience.canChoose || post.repost.v || post.hasexchangetag()) return nothing;
  const { f, t } = post.settings;
  const seconds = Number(t);
  const isLater = seconds >= 1;
  const note = e(isLater ? "publishLaterStands" : "publishLaterHint");
  return html`
    <div class="write-settings">
      <label class="field">
        <span class="field-label">${e("whoSees")}</span>
        <select
          class="input"
          @change=${({ currentTarget }: Event) => audience.setVisibility((currentTarget as HTMLSelectElement).value)}
        >
          ${audiences(e, f || "0", audience.hasPrice).map(([value, words]) => html`<option value="${value}" ?selected=${value === (f || "0")}>${words}</option>`)}
        </select>
      </label>
      <label class="choice">
        <span>${e("publishLater")}<span class="note">${note}</span></span>
        <input
          class="switch"
          type="checkbox"
          role="switch"
          .checked=${isLater}
          @change=${({ currentTarget }: Event) => audience.setLater((currentTarget as HTMLInputElement).checked)}
        />
      </label>
      ${
        isLater
          ? html`<input
              class="input"
              type="datetime-local"
              aria-label="${e("publishLaterHint")}"
              min="${fieldTime(earliestTime())}"
              .value=${seconds > 1 ? fieldTime(new Date(seconds * 1000)) : ""}
              @blur=${({ currentTarget }: Event) => {
                // Read only when the field is left: while somebody types, the first digit of a month or a year makes a
                // date that nobody means
                const { value } = currentTarget as HTMLInputElement;
                audience.setTime(value ? new Date(value) : undefined);
              }}
            />`
          : nothing
      }
    </div>
  `;
}

function bar({ composer, e, app }: View): Template {
  const { content, isBusy, options } = composer;
  const { link, pictures, post, problem } = content;
  const hasRoom = !post.url.v || link.isWritten;
  const { localization, widgets } = app;
  const button = (sign: IconName, words: string, press: (event: Event) => void) =>
    html`<button type="button" class="icon-button" aria-label="${words}" @click=${press}>${icon(sign)}</button>`;
  const emoji = emojiButton({ e, widgets, language: localization.key, field: () => content.control() });
  return html`
    <div class="write-bar">
      ${problem ? html`<p class="field-error" role="alert">${icon("warning-circle")}${problem}</p>` : nothing}
      ${button("image", e("saddimages"), () => void pictures.choose())}
      ${
        options.share || post.repost.v || !hasRoom || composer.videos.kinds.length === 0
          ? nothing
          : button("video-camera", e("peertubeAddVideo"), ({ currentTarget }) =>
              composer.videos.choose(currentTarget as HTMLElement),
            )
      }
      ${options.share || post.repost.v ? nothing : button("article", e("sarticle"), () => composer.writeArticle())}
      ${button("list-bullets", e("pollAdd"), () => content.askForPoll())}${emoji}
      ${
        options.share || post.repost.v
          ? nothing
          : html`<span class="wide-only">
              ${button("translate", e("e14001"), ({ currentTarget }) =>
                content.tags.chooseLanguage(currentTarget as HTMLElement),
              )}
            </span>`
      }
      ${content.isEmpty || options.share ? nothing : button("trash", e("stimes"), () => void composer.clear())}
      ${options.share ? html`<button type="button" class="button push" @click=${() => void composer.cancel()}>${e("ucancel")}</button>` : nothing}
      <button class="button button-strong ${options.share ? "" : "push"}" deliberate ?disabled=${isBusy}>
        ${isBusy ? html`<span class="spinner"></span>` : nothing}${e(options.share ? "saveChanges" : "spost")}
      </button>
    </div>
  `;
}
