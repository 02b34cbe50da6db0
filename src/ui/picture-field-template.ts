/** How a picture field looks: a place to drop pictures while it is empty, then a row of small frames, each with what becomes of its picture. */
import { guard } from "lit-html/directives/guard.js";
import { repeat } from "lit-html/directives/repeat.js";
import { html, icon, nothing, type Template } from "./html";
import type { PictureField } from "./picture-field";
import "./kit/fields.css";
import "./kit/progress.css";
import "./kit/writing.css";
import "./picture-field.css";
import { MOST, takenOf, type FieldPicture } from "./picture-steps";

export function drawPictures(field: PictureField): Template {
  const { options, pictures } = field;
  const isEmpty = pictures.length === 0;
  // The one before stays until the new one is ready, but nobody has to see both
  const shown = options.single ? pictures.slice(-1) : pictures;
  const drag = (event: DragEvent) => {
    const { type, currentTarget, relatedTarget } = event;
    if (type === "dragover") return field.over(event.dataTransfer?.types.includes("Files") ?? false);
    const isInside = relatedTarget instanceof Node && (currentTarget as Element).contains(relatedTarget);
    if (!isInside) field.over(false);
  };
  return html`
    <div
      class="picture-field"
      role="group"
      aria-label=${options.label}
      @paste=${field.paste}
      @drop=${field.drop}
      @dragover=${drag}
      @dragleave=${drag}
    >
      ${isEmpty && !options.isQuiet ? drawEmpty(field) : nothing}
      ${
        isEmpty
          ? nothing
          : html`<div class="thumbs">
              ${repeat(
                shown,
                ({ id }) => id,
                (picture, place) => drawPicture(field, picture, place + 1),
              )}
              ${options.single || pictures.length < MOST ? drawMore(field) : nothing}
            </div>`
      }
      ${drawProblem(field)}
      <span class="visually-hidden" role="status">${isDone(field) ? field.host.e("picturesUploaded") : ""}</span>
    </div>
  `;
}

function drawEmpty({ id, options, host, isOver, choose }: PictureField): Template {
  return html`
    <button type="button" class="drop ${isOver ? "over" : ""}" id="${id}-add" @click=${choose}>
      ${icon("image")}<span>${host.e(options.single ? "pictureDrop" : "picturesDrop")}</span>
    </button>
  `;
}

function drawMore({ id, options, host, isOver, choose, pictures }: PictureField): Template {
  return html`
    <button type="button" class="drop ${isOver ? "over" : ""}" id="${id}-add" @click=${choose}>
      ${icon(options.single ? "image" : "plus")}
      <span class="visually-hidden">${host.e(options.single ? "pictureReplace" : "picturesAdd")}</span>
      ${options.single ? nothing : html`<span class="note">${pictures.length} / ${MOST}</span>`}
    </button>
  `;
}

function drawPicture(field: PictureField, { id, preview, step }: FieldPicture, place: number): Template {
  const { e } = field.host;
  const isBusy =
    step.is === "new" || step.is === "sending" || (step.is === "made" && field.options.upload !== undefined);
  const done = step.is === "sending" ? step.done : undefined;
  return html`
    <div class="thumb ${step.is === "failed" ? "thumb-failed" : ""}" aria-busy=${isBusy}>
      ${guard([preview, place], () => (preview ? html`<img src="${preview}" alt=${e("pictureNumber", place)} />` : nothing))}
      ${isBusy && done === undefined ? html`<span class="spinner"></span>` : nothing}
      ${
        done === undefined
          ? nothing
          : html`<span
              class="progress"
              role="progressbar"
              aria-label=${e("pictureProgress", place)}
              aria-valuenow=${Math.round(done * 100)}
              style="--done: ${done}"
            ></span>`
      }
      ${
        step.is === "failed"
          ? html`<button
              type="button"
              class="thumb-again"
              aria-label=${e("pictureAgain", place)}
              @click=${() => field.again(id)}
            >
              ${icon("arrow-clockwise")}
            </button>`
          : nothing
      }
      ${
        (field.options.edit || field.options.editAll) && takenOf(step) !== undefined && step.is !== "failed"
          ? html`<button
              type="button"
              class="icon-button thumb-edit"
              aria-label=${e("pictureEdit", place)}
              @click=${() => field.edit(id)}
            >
              ${icon("pencil-simple")}
            </button>`
          : nothing
      }
      <button
        type="button"
        class="icon-button"
        id="${field.id}-${id}"
        aria-label=${e("pictureRemove", place)}
        @click=${() => field.remove(id)}
      >
        ${icon("x")}
      </button>
    </div>
  `;
}

/** One message at a time; what was refused just now comes first. */
function drawProblem(field: PictureField): Template | typeof nothing {
  const { e } = field.host;
  const failed = field.pictures.filter(({ step }) => step.is === "failed").length;
  if (field.problem)
    return html`<span class="field-error" role="alert">${icon("warning-circle")}${field.problem}</span>`;
  if (failed === 0) return nothing;
  return html`
    <div class="row">
      <span class="field-error" role="alert">${icon("warning-circle")}${e("picturesFailed", failed)}</span>
      <button type="button" class="button button-small" @click=${() => field.again()}>${e("tryagain")}</button>
    </div>
  `;
}

/** Only while somebody uploads: a draft that is opened again has nothing to tell. */
function isDone({ pictures }: PictureField): boolean {
  return pictures.some(({ step }) => takenOf(step)) && pictures.every(({ step }) => step.is === "there");
}
