/** How the phone's pictures and its camera look. */
import type { TemplateData } from "../../frame/screen";
import type { LibraryPhoto } from "../../page/shell";
import { html, icon, nothing, type Template } from "../../ui/html";
import type { IconName } from "../../ui/icon-names";

export interface Data {
  readonly hasCamera: boolean;
  /** The library is shown; otherwise the camera. */
  readonly isGallery: boolean;
  readonly isSingle: boolean;
  readonly isBusy: boolean;
  /** Something is marked, perhaps a picture that can't be seen yet. */
  readonly hasMarks: boolean;
  readonly taken: string;
  /** Missing before the system has answered. */
  readonly access: string | undefined;
  readonly isReadable: boolean;
  readonly isEmpty: boolean;
  readonly tiles: readonly { readonly photo: LibraryPhoto; readonly address: string; readonly isMarked: boolean }[];
  readonly on: {
    turnFace(): void;
    files(): void;
    grant(): void;
    manage(): void;
    mark(photo: LibraryPhoto): void;
    use(): void;
    take(): void;
    turnCamera(): void;
    again(): void;
    useTaken(): void;
  };
}
type View = TemplateData<Data, "camerapreview">;

export function index(view: View): Template {
  const { e, hasMarks, isBusy, isGallery, on } = view;
  return html`
    <div class="camera">
      <div class="camera-library" ?hidden=${!isGallery}>${library(view)}</div>
      ${isGallery ? nothing : face(view)}
      <div class="camera-bar">
        ${button(isGallery ? "camera" : "images", e(isGallery ? "cameraOpen" : "imagegallery"), on.turnFace)}
        ${button("folder-open", e("cameraFiles"), on.files)}
        ${
          isGallery && hasMarks
            ? html`<button class="button button-strong push" aria-busy=${isBusy ? "true" : nothing} @click=${on.use}>
                ${e("useselected")}
              </button>`
            : nothing
        }
      </div>
    </div>
  `;
}

function library({ access, e, isEmpty, isReadable, isSingle, on, tiles }: View): Template {
  return html`
    <h1 class="section-title">${e("imagegallery")}</h1>
    ${
      access !== undefined && !isReadable
        ? html`<div class="empty">
            <button class="button button-strong" @click=${on.grant}>
              ${icon("lock-simple")}${e("addAccessToLibrary")}
            </button>
          </div>`
        : nothing
    }
    ${
      access === "limited"
        ? html`<div class="row">
            <span class="note">${e("photolibrarylimited")}</span>
            <button class="button button-small" @click=${on.manage}>${e("photolibrarymanage")}</button>
          </div>`
        : nothing
    }
    ${
      isEmpty
        ? html`<div class="empty">
            ${icon("images")}
            <p>${e(access === "limited" ? "photolibrarylimitedempty" : "photolibraryempty")}</p>
          </div>`
        : nothing
    }
    <ul class="camera-tiles">
      ${tiles.map(
        ({ address, isMarked, photo }, place) => html`
          <li>
            <button
              class="camera-tile"
              aria-label="${e("pictureNumber", place + 1)}"
              aria-pressed=${isSingle ? nothing : String(isMarked)}
              @click=${() => on.mark(photo)}
            >
              <img src="${address}" alt="" />
              ${isSingle ? nothing : html`<span class="camera-mark">${isMarked ? icon("check") : nothing}</span>`}
            </button>
          </li>
        `,
      )}
    </ul>
  `;
}

function face({ e, hasCamera, isBusy, on, taken }: View): Template {
  if (!hasCamera) return html`<div class="camera-face"><p class="empty">${e("cameranotavailable")}</p></div>`;
  if (taken)
    return html`
      <div class="camera-face">
        <img class="camera-taken" src="${taken}" alt="${e("image")}" />
        <div class="camera-shutters">
          ${button("arrow-clockwise", e("cameraAgain"), on.again)} ${button("check", e("cameraUse"), on.useTaken)}
        </div>
      </div>
    `;
  return html`
    <div class="camera-face">
      <div class="camera-shutters">
        ${button("arrows-clockwise", e("cameraTurn"), on.turnCamera)}
        <button
          class="icon-button camera-shutter"
          aria-label="${e("cameraTake")}"
          aria-busy=${isBusy ? "true" : nothing}
          @click=${on.take}
        >
          ${icon("camera")}
        </button>
      </div>
    </div>
  `;
}

const button = (sign: IconName, label: string, action: () => void): Template =>
  html`<button class="icon-button" aria-label="${label}" @click=${action}>${icon(sign)}</button>`;
