/** How the editor of collections looks. */
import { repeat } from "lit-html/directives/repeat.js";
import { shortened } from "../../base/text";
import type { TemplateData } from "../../frame/screen";
import type { Translate } from "../../localization/texts";
import type { pShare } from "../../payloads/shown-post";
import { html, icon, nothing, type Content, type Template } from "../../ui/html";
import { takenOf } from "../../ui/picture-steps";
import { pictureAddress } from "../../ui/pictures";
import { publicationOf, type Publication } from "./publication";
import type { CollectionWriting, Problem } from "./writing";

export interface Data {
  readonly writing: CollectionWriting;
  readonly on: {
    pick(): void;
    /** Moves a card up or down among those that are shown. */
    move(shown: readonly string[], txid: string, step: -1 | 1, pressed: HTMLElement): void;
  };
}

type View = TemplateData<Data, "newcollection">;

/** A button's name holds so many letters of its post. */
const FEW = 40;

export function title({ editing, ids }: CollectionWriting, e: Translate): Template {
  return html`<span>${e(editing ? "edcollectionex" : "newcollectionex")}</span>
    ${ids.length > 0 ? html`<span class="note">${ids.length}</span>` : nothing}`;
}

export function index(view: View): Template {
  const { writing } = view;
  return html`
    <div
      class="stack"
      style="--gap: var(--space-5)"
      aria-busy="${writing.isBusy}"
      ?inert=${writing.isBusy}
      @paste=${writing.pasteCover}
      @drop=${writing.dropCover}
    >
      <div class="collection-form">
        <div class="field">${cover(view)}${error(writing.problem, "image")}</div>
        <div class="stack">
          <div class="stack" style="--gap: var(--space-1)">
            ${writing.drawField("caption")}${error(writing.problem, "caption")}
          </div>
          ${writing.drawField("message")}
        </div>
      </div>
      ${publications(view)}${error(writing.problem ?? (writing.isUnkept ? { of: "", words: view.e("draftNotSaved") } : undefined), "")}
    </div>
  `;
}

function error(problem: Problem | undefined, part: Problem["of"]): Content {
  if (problem?.of !== part) return nothing;
  return html`<span class="field-error" role="alert">${icon("warning-circle")}${problem.words}</span>`;
}

function cover({ writing, e }: View): Template {
  const { cover: field, chooseCover, problem } = writing;
  const { id = 0, preview = "", step } = field.pictures.at(-1) ?? {};
  const shown = preview || pictureAddress(writing.collection.image.v);
  const ofCover = (deed: "collectionCoverChange" | "collectionEdit") =>
    e("labelled", { label: e(deed), value: e("collectionInputImage") });
  const drag = ({ type }: DragEvent) => field.over(type === "dragover");
  return html`
    <button
      type="button"
      class="drop collection-pick ${field.isOver ? "over" : ""}"
      aria-label="${shown ? ofCover("collectionCoverChange") : nothing}"
      aria-invalid="${problem?.of === "image" ? "true" : nothing}"
      @click=${chooseCover}
      @dragover=${drag}
      @dragleave=${drag}
    >
      ${
        shown
          ? html`<img src="${shown}" alt="" /> <span class="button button-small">${e("collectionCoverChange")}</span>`
          : html`${icon("image")}<strong>${e("collectionCoverAdd")}</strong>
              <span class="note wide-only">${e("collectionCoverHint")}</span>`
      }
      ${step?.is === "new" ? html`<span class="spinner"></span>` : nothing}
    </button>
    ${
      field.options.edit && takenOf(step)
        ? html`<button
            type="button"
            class="button button-small"
            aria-label="${ofCover("collectionEdit")}"
            @click=${() => field.edit(id)}
          >
            ${icon("crop")}${e("collectionEdit")}
          </button>`
        : nothing
    }
    ${field.problem ? html`<span class="field-error" role="alert">${icon("warning-circle")}${field.problem}</span>` : nothing}
  `;
}

// ---------- Posts ----------

function publications(view: View): Template {
  const { writing, zsdk, on, e } = view;
  const { ids, isLoading, problem } = writing;
  const add = html`
    <button type="button" class="button button-small" @click=${on.pick}>
      ${icon("plus")}${e("collectionMaterialsAdd")}
    </button>
  `;
  if (ids.length === 0)
    return html`
      <section class="card empty">
        ${icon("stack")}
        <h3>${e("collectionMaterialsEmpty")}</h3>
        <p>${e("collectionMaterialsEmptyHint")}</p>
        ${add}${error(problem, "contentIds")}
      </section>
    `;
  const posts = ids.flatMap((id) => zsdk.share.get(id) ?? []);
  const missing = ids.length - posts.length;
  return html`
    <section class="stack" style="--gap: var(--space-2)">
      <h3 class="section-title row">${e("collectionMaterials")}${add}</h3>
      ${posts.length > 1 ? html`<p class="note">${e("collectionMaterialsDragHint")}</p>` : nothing}
      <ol class="sort-list">
        ${repeat(
          posts,
          ({ txid }) => txid,
          (post, place) => card(post, { place, posts, view }),
        )}
      </ol>
      ${isLoading ? html`<span class="skeleton sort-waiting"></span>` : nothing}
      ${
        missing > 0 && !isLoading
          ? html`<p class="note">${missing} / ${ids.length} — ${e("collectionMaterialsUnavailable")}</p>`
          : nothing
      }
    </section>
  `;
}

interface Around {
  readonly place: number;
  readonly posts: readonly pShare[];
  readonly view: View;
}

function card(post: pShare, { place, posts, view }: Around): Template {
  const { writing, on, app, e } = view;
  const { txid } = post;
  const shown = publicationOf(post, app);
  const name = shown.isPaid ? e("collectionTypePaid") : shown.words || e(shown.kind as "video");
  const called = shortened(name, FEW);
  const isMoving = writing.moving === txid;
  const step = (by: -1 | 1, { currentTarget }: Event) =>
    on.move(
      posts.map((one) => one.txid),
      txid,
      by,
      currentTarget as HTMLElement,
    );
  const button = (by: -1 | 1) => {
    const isEnd = by === -1 ? place === 0 : place === posts.length - 1;
    return html`
      <button
        type="button"
        class="icon-button"
        aria-label="${e(by === -1 ? "collectionMoveUp" : "collectionMoveDown")}"
        aria-disabled="${isEnd}"
        @click=${(event: Event) => !isEnd && step(by, event)}
      >
        ${icon(by === -1 ? "caret-up" : "caret-down")}
      </button>
    `;
  };
  return html`
    <li class="sort-card" data-id="${txid}">
      <button
        type="button"
        class="icon-button sort-grip"
        aria-label="${e("collectionMove", { name: called, place: place + 1, count: posts.length })}"
        aria-pressed="${isMoving}"
        @click=${() => writing.takeUp(isMoving ? "" : txid)}
      >
        ${icon("dots-six-vertical")}
      </button>
      ${picture(shown)}
      <span class="person-text">
        <strong class="person-name"><span dir="auto">${name}</span></strong>
        <span class="person-note">
          ${[shown.isRepost ? e("partRepost") : "", e(shown.kind as "video"), shown.author, shown.time].filter(Boolean).join(" · ")}
        </span>
      </span>
      ${
        isMoving
          ? html`${button(-1)}${button(1)}`
          : html`<button
              type="button"
              class="icon-button"
              aria-label="${e("collectionMaterialRemove", called)}"
              @click=${() => writing.remove(txid)}
            >
              ${icon("x", "small")}
            </button>`
      }
    </li>
  `;
}

function picture({ cover: address, sign, images }: Publication): Template {
  const shown = pictureAddress(address);
  return html`
    <span class="sort-picture">
      ${shown ? html`<img src="${shown}" alt="" loading="lazy" draggable="false" />` : nothing}${icon(sign)}
      ${images > 1 ? html`<span class="sort-count number">${images}</span>` : nothing}
    </span>
  `;
}
