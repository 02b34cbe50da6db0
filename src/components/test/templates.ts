/** How the editor of one's own profile looks. */
import { personRow } from "../../cards/person-row";
import type { OpeningOf, TemplateData } from "../../frame/screen";
import type { Translate } from "../../localization/texts";
import { html, icon, nothing, type Content, type Template } from "../../ui/html";
import { pictureAddress } from "../../ui/pictures";
import { donationList } from "./donations";
import type { ProfileEditorOptions } from "./options";
import type { ProfileWriting } from "./writing";

export interface Data {
  /** Missing if the account has a profile that couldn't be loaded. */
  readonly writing: ProfileWriting | undefined;
  readonly options: ProfileEditorOptions;
  readonly stands: OpeningOf["stands"];
  readonly on: { again(): void; signout(): void };
}

type View = TemplateData<Data, "test">;

export function index(view: View): Template {
  const { writing, stands, on, e, state } = view;
  if (!writing)
    return html`<div class="empty" role="alert">
      ${icon("plugs")}
      <p>${e("accountnotfound")}</p>
      <button class="button button-strong" @click=${on.again}>${e("tryagain")}</button>
    </div>`;
  const editor = html`
    ${editorForm(view, writing)}
    ${
      // The screen around it has a way to sign out
      stands === "part" || state === 0
        ? nothing
        : html`<div class="profile-leave">
            <button class="button button-plain" @click=${on.signout}>${icon("sign-out")}${e("signout")}</button>
          </div>`
    }
  `;
  if (stands !== "page") return editor;
  return html`
    <div class="columns">
      <div class="column-main">
        <h1 class="page-title">${e("e13186")}</h1>
        <section class="card">${editor}</section>
      </div>
    </div>
  `;
}

function editorForm(view: View, writing: ProfileWriting): Template {
  const { options, app, e } = view;
  const { form: fields, picture, isBusy } = writing;
  const submit = (event: Event) => {
    event.preventDefault();
    void writing.save();
  };
  const drag = ({ dataTransfer, type, currentTarget, relatedTarget }: DragEvent) => {
    if (type === "dragover") return picture.over(dataTransfer?.types.includes("Files") ?? false);
    const isInside = relatedTarget instanceof Node && (currentTarget as Element).contains(relatedTarget);
    if (!isInside) picture.over(false);
  };
  const bar = options.panel ? nothing : buttons(view, e);
  // An earlier change still waits: people should read that before they write, not below the form
  const isAbove = writing.isWaiting && !isBusy && !options.wizard;
  const list = { e, add: () => void writing.addAddress(), remove: writing.removeAddress };
  return html`
    <form
      class="stack profile-editor ${picture.isOver ? "over" : ""}"
      aria-busy="${isBusy}"
      ?inert=${isBusy}
      novalidate
      @submit=${submit}
      @paste=${picture.paste}
      @drop=${picture.drop}
      @dragover=${drag}
      @dragleave=${drag}
    >
      ${heading(view, writing)}${isAbove ? bar : nothing}${referrer(view, writing)}${face(view, writing)}
      ${
        options.wizard
          ? fields.draw("name", "about")
          : html`
              ${fields.draw("name", "about", "site", "language")}${donationList(writing.addresses, list)}
              ${app.meta.letters ? fields.draw("email") : nothing}
            `
      }
      ${isAbove ? nothing : bar}
    </form>
  `;
}

function face({ e }: View, { picture }: ProfileWriting): Template {
  const present = picture.pictures.at(-1);
  const shown = present && pictureAddress(present.preview);
  return html`
    <div class="field" role="group" aria-label="${e("upic")}">
      <div class="row">
        <span class="avatar avatar-large" aria-busy="${picture.isBusy}">
          ${picture.isBusy ? html`<span class="spinner"></span>` : shown ? html`<img src="${shown}" alt="" />` : icon("camera")}
        </span>
        <button type="button" class="button" id="${picture.id}-add" @click=${picture.choose}>
          ${e(present ? "uchangeicon" : "profilePictureChoose")}
        </button>
        ${
          present
            ? html`<button
                type="button"
                class="icon-button"
                aria-label="${e("profilePictureRemove")}"
                @click=${() => picture.remove(present.id)}
              >
                ${icon("trash")}
              </button>`
            : nothing
        }
      </div>
      ${
        picture.problem
          ? html`<span class="field-error" role="alert">${icon("warning-circle")}${picture.problem}</span>`
          : nothing
      }
    </div>
  `;
}

/** What stands above the fields. */
function heading({ options, e }: View, { isFirst, isWaiting }: ProfileWriting): Content {
  const { wizard, reason } = options;
  const caption = options.caption ?? (reason ? e(`reason_${reason}`) : "");
  const title = wizard ? e("signUpName") : "";
  const hint = wizard ? e("signUpNameHint") : isFirst ? e("utip1") : "";
  if (!title && !caption && !hint) return nothing;
  return html`
    <div class="stack" style="--gap: var(--space-2)">
      ${title ? html`<h1>${title}</h1>` : nothing}
      ${caption && !isWaiting ? html`<p class="notice notice-accent">${icon("info")}<span>${caption}</span></p>` : nothing}
      ${hint ? html`<p class="note">${hint}</p>` : nothing}
    </div>
  `;
}

function referrer({ app, e, zsdk }: View, writing: ProfileWriting): Content {
  if (!writing.referrer) return nothing;
  const remove = html`<button
    type="button"
    class="icon-button"
    aria-label="${e("profileReferrerRemove")}"
    @click=${() => writing.removeReferrer()}
  >
    ${icon("x")}
  </button>`;
  const form = zsdk.userInfo.getShortForm(writing.referrer);
  return html`<div role="list">${personRow(form, { app, e }, e("profileReferrer"), { beside: remove })}</div>`;
}

/** The buttons to save and cancel, as far as there is something to save or cancel. */
export function buttons({ writing, options }: Data, e: Translate): Content {
  if (!writing) return nothing;
  const { isBusy, isChanged, isFirst, isWaiting, picture } = writing;
  const save = html`
    <button
      class="button button-strong ${options.wizard ? "button-wide" : ""}"
      type=${options.panel ? "button" : "submit"}
      ?disabled=${isBusy}
      @click=${options.panel ? writing.save : nothing}
    >
      ${isBusy ? html`<span class="spinner"></span>` : nothing}${e(options.wizard ? "createnewcontinue" : "usave")}
    </button>
  `;
  if (options.wizard) return save;
  if (isWaiting && !isBusy)
    return html`<p class="notice" role="status">${icon("clock")}<span>${e("uwaitb")}</span></p>`;
  const hasName = writing.form.values.name !== "";
  if (!isBusy && !((isChanged || picture.isBusy) && hasName)) return nothing;
  return html`
    <div class="row profile-buttons">
      ${save}
      ${
        isFirst
          ? nothing
          : html`<button type="button" class="button" ?disabled=${isBusy} @click=${() => writing.cancel()}>
              ${e("ucancel")}
            </button>`
      }
    </div>
  `;
}
