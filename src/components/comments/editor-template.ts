/** How the field for comments looks: the words with what can be added to them in one frame, all else below. */
import { canuseimagesincomments } from "../../platform/people/judgements";
import { emojiButton } from "../../ui/emoji-button";
import { html, icon, nothing, type Template } from "../../ui/html";
import { face } from "../../cards/person";
import type { CommentEditor } from "./editor";

/** The writer hears how many characters are left only when it could matter. */
const ENOUGH = 500;

export function drawEditor(editor: CommentEditor, words: Template): Template {
  const { screen, about, host, pictures, isOpen, isSending, coins, room, hasContent } = editor;
  const { e, app, localization, widgets, sdk, zsdk, user } = screen;
  const isNew = about.key === "new";
  const hasPictures = app.test || canuseimagesincomments(sdk.user);
  const hasCoins = host.receiver !== "" && !about.id && !app.zeltdisable;
  const submit = (event: Event) => {
    event.preventDefault();
    void editor.send();
  };
  const press = (event: KeyboardEvent) => {
    if (event.key !== "Enter" || !(event.ctrlKey || event.metaKey) || event.isComposing) return;
    event.preventDefault();
    void editor.send();
  };
  const tools = html`
    ${
      hasPictures
        ? html`<button
            type="button"
            class="icon-button"
            aria-label="${e("picturesAdd")}"
            ?disabled=${isSending}
            @click=${pictures.choose}
          >
            ${icon("image")}
          </button>`
        : nothing
    }
    ${emojiButton({ e, language: localization.key, widgets, field: () => editor.control })}
    ${
      hasCoins
        ? html`<button
            type="button"
            class="icon-button comment-coins"
            aria-label="${e("commentCoins")}"
            @click=${editor.give}
          >
            ${coins > 0 ? html`<strong>+${coins}</strong>` : icon("hand-coins")}
          </button>`
        : nothing
    }
  `;
  const close = html`
    <button
      type="button"
      class="icon-button"
      aria-label="${e(about.id ? "commentCloseEdit" : "commentClose")}"
      ?disabled=${isSending}
      @click=${() => host.close()}
    >
      ${icon("x")}
    </button>
  `;
  // Safari gives pressed buttons no focus. A reply's form takes it then, or the field at the lower edge would come back over them
  return html`
    <form
      class="comment-form ${isNew ? "comment-new" : ""}"
      aria-label="${about.label}"
      tabindex="${isNew ? nothing : -1}"
      @submit=${submit}
      @keydown=${press}
      @focusin=${editor.open}
      @paste=${hasPictures ? pictures.paste : nothing}
      @drop=${hasPictures ? pictures.drop : nothing}
    >
      <div class="comment-editor">
        ${
          isNew
            ? html`<span class="avatar avatar-small wide-only"
                >${face(zsdk.userInfo.getShortForm(user.address.value))}</span
              >`
            : nothing
        }
        <div class="input">${words}${isOpen ? tools : nothing}${isNew ? nothing : close}</div>
        ${
          isOpen
            ? html`<button
                class="button ${isNew ? "button-strong" : ""} comment-send"
                aria-label="${e("send")}"
                aria-busy="${isSending ? "true" : nothing}"
                ?disabled=${!hasContent && !isSending}
              >
                <span class="wide-only">${e("send")}</span>${icon("paper-plane-tilt")}
              </button>`
            : nothing
        }
      </div>
      ${pictures.pictures.length > 0 || pictures.problem ? pictures.draw() : nothing}
      ${
        room < ENOUGH
          ? html`<p class="note ${room < 0 ? "comment-over" : ""}" role="status">
              ${room < 0 ? e("charactersOver", -room) : e("charactersLeft", room)}
            </p>`
          : nothing
      }
      ${editor.isUnkept ? html`<p class="note" role="status">${e("draftNotSaved")}</p>` : nothing}
      ${editor.warning ? html`<p class="field-error">${icon("warning-circle")}${editor.warning}</p>` : nothing}
    </form>
  `;
}
