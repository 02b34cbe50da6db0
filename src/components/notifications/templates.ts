/** The list's markup. Its own caption and the way to all notices show only where it drops from the bell. */
import { repeat } from "lit-html/directives/repeat.js";
import type { OpeningOf, TemplateData } from "../../frame/screen";
import type { Notice } from "../../notify/notice";
import { noticeRow } from "../../notify/notice-row";
import type { NoticeView } from "../../notify/notice-view";
import { html, icon, nothing, type Template } from "../../ui/html";
import type { Group } from "./groups";

interface Row {
  readonly key: string;
  readonly notice: Notice;
  readonly view: NoticeView;
}

export interface Data {
  readonly stands: OpeningOf["stands"];
  readonly groups: readonly Group<Row>[];
  readonly look: "waits" | "shown" | "empty" | "offline";
  readonly isOffline: boolean;
  readonly isFresh: (notice: Notice) => boolean;
  /** Called when the person goes where a notice leads. */
  readonly left: () => void;
  readonly close: () => void;
  readonly showAll: () => void;
}

type View = TemplateData<Data, "notifications">;

export function index(view: View): Template {
  const { e, stands } = view;
  if (stands === "page")
    return html`
      <div class="columns">
        <div class="column-main">
          <section class="card stack notice-page">
            <h1 class="page-title">${e("notifications")}</h1>
            ${content(view)}
          </section>
        </div>
      </div>
    `;
  if (stands === "part")
    return html`
      <section class="card stack notice-page">
        <h2>${e("notifications")}</h2>
        ${content(view)}
      </section>
    `;
  return html`
    <div class="bell">
      <h2 class="section-title">
        ${e("notifications")}
        <button class="icon-button" aria-label="${e("close")}" @click=${view.close}>${icon("x")}</button>
      </h2>
      <div class="bell-list stack">${content(view)}</div>
      <button class="button button-plain" @click=${view.showAll}>${e("showall")}</button>
    </div>
  `;
}

function content(view: View): Template {
  const { app, e, groups, isFresh, isOffline, left, look } = view;
  if (look === "waits") return html`<div class="list" aria-busy="true">${[85, 65, 75].map(waitingRow)}</div>`;
  if (look === "offline")
    return html`<div class="empty" role="status">
      ${icon("wifi-slash")}<strong>${e("e13230")}</strong>
      <p>${e("noticesOffline")}</p>
    </div>`;
  if (look === "empty")
    return html`<div class="empty">
      ${icon("bell")}<strong>${e("e13141")}</strong>
      <p>${e("noticesWillStand")}</p>
    </div>`;
  return html`
    ${isOffline ? html`<p class="notice" role="status">${icon("wifi-slash")}<span>${e("e13230")}</span></p>` : nothing}
    ${repeat(
      groups,
      ({ age }) => age,
      ({ age, rows }) => html`
        <section class="notice-group group" index="${age}">
          <h3>${e(age)}</h3>
          <div class="list groupContent" role="list">
            ${repeat(
              rows,
              ({ key }) => key,
              ({ notice, view: shown }) => html`
                <div
                  class="list-row notification ${isFresh(notice) ? "new" : "seen"}"
                  role="listitem"
                  notification="${notice.txid ?? ""}"
                >
                  ${noticeRow(notice, shown, app, { isNew: isFresh(notice), left })}
                </div>
              `,
            )}
          </div>
        </section>
      `,
    )}
  `;
}

const waitingRow = (width: number) => html`
  <div class="list-row">
    <span class="avatar skeleton"></span>
    <span class="stack notice-waiting">
      <span class="skeleton" style="width: ${width}%"></span><span class="skeleton" style="width: ${width / 2}%"></span>
    </span>
  </div>
`;
