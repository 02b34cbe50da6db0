/** The viewer as it looks: one picture with its neighbours beside it, out of sight, and the bar below. */
import { repeat } from "lit-html/directives/repeat.js";
import type { TemplateData } from "../../frame/screen";
import { html, icon, nothing, type Content, type Template } from "../../ui/html";

export interface Slide {
  /** The same as long as the picture stands in the page. */
  readonly key: number;
  /** 0 is shown, -1 and 1 wait beside it. */
  readonly side: number;
  /** The picture's place in the list, from 1. */
  readonly number: number;
  /** Missing while the picture is being prepared. */
  readonly address: string | undefined;
  readonly state: "loading" | "loaded" | "failed";
}

export interface View {
  readonly slides: readonly Slide[];
  readonly count: number;
  readonly step: (by: -1 | 1) => void;
  readonly share: () => void;
  readonly close: () => void;
  readonly settled: (address: string, picture: HTMLImageElement, isLoaded: boolean) => void;
}

export interface Data {
  readonly view: View;
}

export function index({ e, view }: TemplateData<Data, "imagegallery">): Template {
  const { slides, count, step, share, close } = view;
  const shown = slides.find(({ side }) => side === 0);
  const press = ({ target }: Event) => {
    if (target instanceof Element && !target.closest("button, .gallery-shown img")) close();
  };
  const arrow = (by: -1 | 1) => html`
    <button
      class="icon-button gallery-side ${by > 0 ? "next" : ""}"
      aria-label="${e(by > 0 ? "nextPicture" : "previousPicture")}"
      @click=${() => step(by)}
    >
      ${icon(by > 0 ? "caret-right" : "caret-left")}
    </button>
  `;
  const place = html`
    <span class="number" role="status">${shown?.number} <span class="note">${e("ofPictures", count)}</span></span>
  `;
  return html`
    <div class="gallery" @click=${press}>
      <div class="gallery-area">
        ${repeat(
          slides,
          ({ key }) => key,
          (slide) => picture(slide, { e, view }),
        )}
        ${shown ? nothing : missing(e("e13121"))}
      </div>
      <div class="gallery-bar">
        ${count > 1 ? [arrow(-1), place, arrow(1)] : nothing}
        ${
          shown?.address && shown.state !== "failed"
            ? html`<button class="icon-button push" aria-label="${e("share")}" @click=${share}>
                ${icon("share-fat")}
              </button>`
            : nothing
        }
      </div>
    </div>
  `;
}

function picture(slide: Slide, { e, view }: Pick<TemplateData<Data, "imagegallery">, "e" | "view">): Template {
  const { side, number, address, state } = slide;
  const settled = (isLoaded: boolean) => (event: Event) =>
    view.settled(address ?? "", event.target as HTMLImageElement, isLoaded);
  const instead: Record<Slide["state"], Content> = {
    loading: html`<span class="spinner" role="status" aria-label="${e("loading")}"></span>`,
    loaded: nothing,
    failed: missing(e("pictureMissing")),
  };
  return html`
    <div
      class="gallery-slide ${side === 0 ? "gallery-shown" : ""}"
      style="--side: ${side}"
      aria-hidden="${side === 0 ? nothing : "true"}"
    >
      ${
        address
          ? html`<img
              class="${state}"
              src="${address}"
              alt="${e("pictureOf", { index: number, count: view.count })}"
              decoding="async"
              draggable="false"
              @load=${settled(true)}
              @error=${settled(false)}
            />`
          : nothing
      }
      ${instead[state]}
    </div>
  `;
}

function missing(words: string): Template {
  return html`<span class="empty">${icon("image")}<strong>${words}</strong></span>`;
}
