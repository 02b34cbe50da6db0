/** How a collection looks: its head, its posts below it, and what else its author has collected. */
import { keyed } from "lit-html/directives/keyed.js";
import { canOpen, collectionHref, countOf, pile, stateSign } from "../../cards/collection";
import { authorHref, face, markUser, nameOf } from "../../cards/person";
import type { OpeningOf, TemplateData } from "../../frame/screen";
import { text } from "../../payloads/reading";
import type { pCollection } from "../../payloads/shown-collection";
import { modesFor, sideLinks } from "../../platform/feeds/feed-links";
import { html, icon, nothing, type Content, type Template } from "../../ui/html";
import { notReached } from "../../ui/not-reached";
import type { IconName } from "../../ui/icon-names";

export interface View {
  readonly txid: string;
  readonly collection: pCollection | undefined;
  /** Why there is no collection. */
  readonly lack: "loading" | "failed" | "unknown" | undefined;
  readonly stands: OpeningOf["stands"];
  /** Part of another screen or site: nothing can be done with it. */
  readonly isEmbedded: boolean;
  readonly isPreview: boolean;
  readonly isJury: boolean;
  /** The whole card leads to the collection's page. */
  readonly leads: boolean;
  readonly isMine: boolean;
  readonly canComplain: boolean;
  readonly edit: "editing" | "rejected" | undefined;
  /** The collection is being deleted. */
  readonly isBusy: boolean;
  readonly posts: readonly string[] | undefined;
  readonly hasFailed: boolean;
  /** All collections of the author, this one among them. */
  readonly others: readonly pCollection[];
  readonly on: Readonly<Record<"again" | "share" | "edit" | "remove" | "complain" | "open", () => void>>;
}

export interface Data {
  readonly view: View;
}

type Shown = TemplateData<Data, "collection">;

export function index(data: Shown): Template {
  const { view, app, e } = data;
  if (view.stands !== "page")
    return html`<div class="collection-screen" aria-busy="${view.isBusy}">${whole(data)}</div>`;
  return html`
    <div class="columns">
      <div class="column-left">${sideLinks({ e, modes: modesFor(app), counts: app.sdk.newmaterials.storage })}</div>
      <div class="column-main" aria-busy="${view.isBusy}">${whole(data)}</div>
    </div>
  `;
}

function whole(data: Shown): Content {
  const { view, e, zsdk } = data;
  const { collection, lack, on } = view;
  if (!collection && lack === "loading") return html`<div class="card collection-head">${shape()}</div>`;
  if (!collection && lack === "failed")
    return said(view, "plugs", e("e13230"), html`<button class="button" @click=${on.again}>${e("tryagain")}</button>`);
  if (!collection) return said(view, "question", e("collectionNotFound"));
  if (collection.deleted) {
    const form = zsdk.userInfo.getShortForm(collection.address);
    return said(
      view,
      "trash",
      e("collectionDeleted"),
      html`<a class="button" href="${authorHref(form)}">${nameOf(form)}</a>`,
    );
  }
  if (view.isPreview) return preview(collection, data);
  return html`${head(collection, data)}${view.isJury ? nothing : html`${posts(collection, data)}${strip(data)}`}`;
}

function shape(): Template {
  return html`
    <span class="pile" aria-hidden="true"><span class="drop skeleton"></span></span>
    <span class="stack" aria-hidden="true">
      <span class="skeleton" style="width: 30%"></span><span class="skeleton"></span><span class="skeleton"></span>
    </span>
  `;
}

function said({ stands }: View, sign: IconName, words: string, way: Content = nothing): Template {
  return html`
    <section class="card empty">
      ${icon(sign)}${stands === "page" ? html`<h1>${words}</h1>` : html`<h3>${words}</h3>`}${way}
    </section>
  `;
}

// ---------- Its head ----------

function head(collection: pCollection, { view, app, e, zsdk }: Shown): Template {
  const { stands, posts: readable } = view;
  const { caption, contentIds, settings } = collection;
  const form = zsdk.userInfo.getShortForm(collection.address);
  const missing = readable ? contentIds.length - readable.length : 0;
  const about = text(settings["m"]);
  return html`
    <section class="card collection-head">
      <div class="collection-ground" aria-hidden="true"></div>
      ${pile(collection)}
      <div class="stack" style="--gap: var(--space-2)">
        ${label(e("collectionLabel"))}
        ${stands === "page" ? html`<h1 dir="auto">${caption}</h1>` : html`<h2 dir="auto">${caption}</h2>`}
        <div class="person">
          <a class="avatar" style="--avatar: 1.75rem" href="${authorHref(form)}" tabindex="-1" aria-hidden="true">
            ${face(form)}
          </a>
          <a class="person-name" href="${authorHref(form)}">
            <span>${nameOf(form)}</span>${markUser(form, { app, e })}
          </a>
        </div>
        <p class="row note" style="--gap: var(--space-1)">
          ${icon("file-text", "small")}${e("collectionCount", readable?.length ?? contentIds.length)}
        </p>
      </div>
      ${about ? html`<p class="collection-about" dir="auto">${about}</p>` : nothing}${buttons(view, e)}
      ${
        missing > 0
          ? html`<p class="note collection-about">
              ${missing} / ${contentIds.length} — ${e("collectionMaterialsUnavailable")}
            </p>`
          : nothing
      }
    </section>
  `;
}

const label = (words: string) => html`<span class="label">${icon("stack")}${words}</span>`;

function buttons(view: View, e: Shown["e"]): Content {
  const { isEmbedded, isJury, isMine, isBusy, edit, on, canComplain } = view;
  const row = (content: Content) =>
    html`<div class="row collection-about" style="--gap: var(--space-2)">${content}</div>`;
  if (isJury) return row(html`<button class="button" @click=${on.open}>${e("collectionOpen")}</button>`);
  if (isEmbedded) return nothing;
  const share = html`<button class="button ${isMine ? "" : "button-strong"}" @click=${on.share}>
    ${icon("share-fat")}${e("e13133")}
  </button>`;
  const complain = canComplain
    ? html`<button class="button button-plain" @click=${on.complain}>${e("complain")}</button>`
    : nothing;
  if (!isMine) return row(html`${share}${complain}`);
  return row(html`
    ${share}
    ${
      edit === "editing"
        ? html`<button class="button" aria-busy="true" disabled>${e("collectionEditing")}</button>`
        : html`<button class="button" @click=${on.edit}>${icon("pencil-simple")}${e("collectionEdit")}</button>`
    }
    <button class="button button-danger" ?disabled=${isBusy} @click=${on.remove}>${e("deletecollection")}</button>
    ${
      edit === "rejected"
        ? html`<span class="label label-bad">${icon("warning-circle")}${e("collectionPublishError")}</span>`
        : nothing
    }
  `);
}

/** The card inside somebody's post. All of it leads to the collection, but for its author's name. */
function preview(collection: pCollection, { view, e, zsdk }: Shown): Template {
  const form = zsdk.userInfo.getShortForm(collection.address);
  const about = text(collection.settings["m"]);
  const { caption } = collection;
  return html`
    <div class="inset collection-card">
      ${pile(collection)}
      <span class="stack" style="--gap: var(--space-1)">
        ${label(e("collectionLabel"))}
        <strong class="clamp" style="--lines: 2" dir="auto">
          ${view.leads ? html`<a class="collection-way" href="${collectionHref(collection)}">${caption}</a>` : caption}
        </strong>
        <span class="note">
          <a class="collection-author" href="${authorHref(form)}">${nameOf(form)}</a> ·
          ${e("collectionCount", collection.contentIds.length)}
        </span>
        ${about ? html`<span class="note clamp" style="--lines: 2" dir="auto">${about}</span>` : nothing}
      </span>
    </div>
  `;
}

// ---------- Below it ----------

function posts(collection: pCollection, { view, e }: Shown): Content {
  const { posts: readable, hasFailed, on } = view;
  if (hasFailed) return notReached(e, on.again, { isCard: true });
  if (!readable && collection.contentIds.length > 0)
    return html`<div class="feed-end"><span class="spinner"></span></div>`;
  if (!readable || readable.length === 0)
    return html`<section class="card empty">
      ${icon("stack")}
      <h3>${e("collectionMaterialsEmpty")}</h3>
    </section>`;
  // Another list of posts gets a feed of its own
  return html`${keyed(`${view.txid} ${readable.join(" ")}`, html`<div class="bleed" data-feed></div>`)}`;
}

function strip({ view, e }: Shown): Content {
  const { others, txid } = view;
  if (others.length === 0) return nothing;
  const tile = (one: pCollection) => {
    const inside = html`
      ${pile(one, stateSign(one))}<strong class="clamp" style="--lines: 2" dir="auto">${one.caption}</strong>
      <span class="note">${countOf(one, e)}</span>
    `;
    if (one.txid === txid) return html`<span class="tile" aria-current="page">${inside}</span>`;
    if (!canOpen(one)) return html`<span class="tile">${inside}</span>`;
    return html`<a class="tile" href="${collectionHref(one)}" handler>${inside}</a>`;
  };
  return html`
    <section class="card stack" style="--gap: var(--space-3)">
      <h2 class="section-title">${e("collectionAuthorCollections")}</h2>
      <div class="collection-strip" tabindex="0" role="region" aria-label="${e("collectionAuthorCollections")}">
        ${others.map(tile)}
      </div>
    </section>
  `;
}
