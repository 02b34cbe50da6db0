/** The editor of pictures as it looks: the picture, its frame, the filters and the bar below. */
import { Scope } from "../../base/scope";
import type { TemplateData } from "../../frame/screen";
import { html, icon, nothing, type Content, type Template } from "../../ui/html";
import type { IconName } from "../../ui/icon-names";
import { FILTER_NAMES } from "../../ui/picture-filters";
import type { Grip } from "./crop-box";
import type { PictureEditor } from "./editor";

export interface Data {
  readonly editor: PictureEditor;
}

type View = TemplateData<Data, "imageGalleryEdit">;

const GRIPS: readonly Grip[] = ([-1, 0, 1] as const).flatMap((y) =>
  ([-1, 0, 1] as const).filter((x) => x !== 0 || y !== 0).map((x) => ({ x, y })),
);
/** How far an arrow key moves the frame, as a part of the picture. */
const STEP = 0.02;

export function index(view: View): Template {
  const { e, editor } = view;
  const { state, hasFilters } = editor;
  const shown: Record<PictureEditor["state"], () => Content> = {
    loading: () => html`<span class="spinner" role="status" aria-label="${e("loading")}"></span>`,
    missing: () => html`<span class="empty">${icon("image")}<strong>${e("pictureMissing")}</strong></span>`,
    shown: () => picture(view),
  };
  return html`
    <div class="picture-editor">
      <div class="gallery-area gallery-edit">${shown[state]()}</div>
      ${hasFilters ? filters(view) : nothing} ${bar(view)}
    </div>
  `;
}

function picture(view: View): Template {
  const { e, editor } = view;
  const { canvas, num, size, box, options } = editor;
  const sides = Object.entries(box ?? {}).map(([side, part]) => `--${side}: ${part * 100}%`);
  canvas.role = "img";
  canvas.ariaLabel = e("pictureNumber", num + 1);
  return html`
    <div
      class="crop-picture ${options.crop?.style ?? ""}"
      style="${[`--width: ${size.width}`, `--height: ${size.height}`, ...sides].join("; ")}"
    >
      ${canvas}${box ? [html`<div class="crop-shade"></div>`, frame(view)] : nothing}
    </div>
  `;
}

function frame({ e, editor }: View): Template {
  const { isApply, options } = editor;
  const isFree = !options.crop?.aspectRatio;
  const confirm = ({ currentTarget }: Event) => {
    // The pressed button goes with the frame, so the focus goes to the tool
    focusIn(currentTarget, "[data-tool=crop]");
    editor.crop();
  };
  return html`
    <div
      class="crop-box"
      role="application"
      tabindex="0"
      aria-label="${e("pictureCropBox")}"
      @pointerdown=${(event: PointerEvent) => take(event, editor)}
      @keydown=${(event: KeyboardEvent) => press(event, editor)}
    >
      ${GRIPS.map(({ x, y }, place) =>
        isFree || (x !== 0 && y !== 0)
          ? html`<i class="crop-grip" data-grip=${place} style="--across: ${x}; --down: ${y}"></i>`
          : nothing,
      )}
      ${
        isApply
          ? nothing
          : html`<button class="icon-button crop-done" aria-label="${e("pictureCropDone")}" @click=${confirm}>
              ${icon("check")}
            </button>`
      }
    </div>
  `;
}

/** The frame follows the finger or the mouse until that lets go, wherever it is. */
function take(event: PointerEvent, editor: PictureEditor): void {
  const { box: from } = editor;
  const { target, pointerId, clientX, clientY } = event;
  const el = event.currentTarget as HTMLElement;
  if (!from || !event.isPrimary || event.button !== 0 || !(target instanceof Element) || target.closest("button"))
    return;
  const grip = GRIPS[Number(target.closest<HTMLElement>(".crop-grip")?.dataset["grip"])];
  const { width, height } = editor.canvas.getBoundingClientRect();
  const held = new Scope();
  el.setPointerCapture(pointerId);
  held.listen(el, "pointermove", (move) => {
    if (move.pointerId === pointerId)
      editor.drag(from, { right: (move.clientX - clientX) / width, down: (move.clientY - clientY) / height }, grip);
  });
  held.listen(el, "lostpointercapture", () => {
    held.close();
    if (editor.box !== from) editor.mean();
  });
}

/** Arrow keys move the frame, with Shift its right and lower edges. */
function press(event: KeyboardEvent, editor: PictureEditor): void {
  const { box } = editor;
  const { key, shiftKey, target, currentTarget } = event;
  const [right, down] = { ArrowLeft: [-1, 0], ArrowRight: [1, 0], ArrowUp: [0, -1], ArrowDown: [0, 1] }[key] ?? [0, 0];
  if (!box || target !== currentTarget || (!right && !down)) return;
  event.preventDefault();
  editor.drag(box, { right: (right ?? 0) * STEP, down: (down ?? 0) * STEP }, shiftKey ? { x: 1, y: 1 } : undefined);
  editor.mean();
}

function filters({ e, editor }: View): Template {
  const { previews, filter } = editor;
  return html`
    <div class="filters" role="group" aria-label="${e("filters")}">
      ${FILTER_NAMES.map(
        (name) => html`
          <button class="filter" aria-pressed="${name === filter}" @click=${() => editor.setFilter(name)}>
            <span class="filter-preview">${previews.get(name) ?? nothing}</span>${e(`filter_${name}`)}
          </button>
        `,
      )}
    </div>
  `;
}

function bar({ e, editor }: View): Template {
  const { pictures, num, isApply, hasFilters, box, state, isSaving, hasChanges } = editor;
  const isShown = state === "shown";
  const arrow = (by: -1 | 1) => html`
    <button
      class="icon-button"
      aria-label="${e(by > 0 ? "nextPicture" : "previousPicture")}"
      @click=${() => void editor.move(by)}
    >
      ${icon(by > 0 ? "caret-right" : "caret-left")}
    </button>
  `;
  const place = html`<span class="number" role="status">${String(num + 1).padStart(2, "0")}</span>`;
  const hasMore = pictures.length > 1 && !isApply;
  const tool = (name: string, label: string, { shape, isOn, toggle }: Tool) => html`
    <button
      class="icon-button ${hasMore && name === "filters" ? "push" : ""}"
      data-tool=${name}
      aria-label="${label}"
      aria-pressed="${isOn}"
      ?disabled=${!isShown}
      @click=${toggle}
    >
      ${icon(shape)}
    </button>
  `;
  const isSave = hasChanges && !isApply;
  const cancel = ({ currentTarget }: Event) => {
    // The pressed button goes with the changes, so the focus goes to another one
    focusIn(currentTarget, ".button-strong");
    void editor.show();
  };
  return html`
    <div class="gallery-bar">
      ${hasMore ? [arrow(-1), place, arrow(1)] : nothing}
      ${tool("filters", e("filters"), { shape: "magic-wand", isOn: hasFilters, toggle: () => editor.toggleFilters() })}
      ${tool("crop", e("pictureCrop"), { shape: "crop", isOn: box !== undefined, toggle: () => editor.toggleCrop() })}
      <span class="gallery-done">
        ${isSave ? html`<button class="button" ?disabled=${isSaving} @click=${cancel}>${e("cancel")}</button>` : nothing}
        <button
          class="button button-strong"
          aria-busy="${isSaving ? "true" : nothing}"
          ?disabled=${isApply && !box}
          @click=${() => void (isSave ? editor.saveAndShow() : editor.done())}
        >
          ${e(isSave ? "save" : "pictureDone")}
        </button>
      </span>
    </div>
  `;
}

interface Tool {
  readonly shape: IconName;
  readonly isOn: boolean;
  readonly toggle: () => void;
}

function focusIn(from: EventTarget | null, selector: string): void {
  if (from instanceof Element) from.closest(".picture-editor")?.querySelector<HTMLElement>(selector)?.focus();
}
