/**
 * A table of figures whose rows open: a month shows its weeks, a week its posts. There may be thousands of posts; each is loaded when its row
 * comes near. What somebody earns and what they spend is shown with it.
 */
import type { Scope } from "../base/scope";
import type { Application } from "../frame/application";
import type { pShare } from "../payloads/shown-post";
import { bringTo } from "../ui/bring-to";
import { html, icon, nothing, type Content, type Template } from "../ui/html";
import { clear, draw } from "../ui/insert";
import { LongList, type Card } from "../ui/long-list";
import { openPost, pressedPost } from "./post-opening";
import { face, markUser, nameOf } from "./person";
import { postLine } from "./post-line";
import "../ui/kit/figure-table.css";
import "../ui/kit/open-row.css";

export interface Column {
  readonly label: string;
  /** Phones have no room for it: their rows say it under the name. */
  readonly isWide?: boolean;
}

export interface FigureRow {
  readonly key: string;
  /** How deep it lies under others. */
  readonly level: 0 | 1 | 2;
  /** What it is about; posts are called by their words. */
  readonly name?: string;
  /** Under the name. */
  readonly note?: Content;
  /** The same on phones, with the figures that have no column there. */
  readonly shortNote?: Content;
  /** One for each column after the first. */
  readonly figures: readonly Content[];
  readonly post?: string;
  /** Also shows the ratings and comments of the post, and its author. "again": the row above is about the same post. */
  readonly about?: "post" | "again";
  /** Set apart from the others. */
  readonly isQuiet?: boolean;
  readonly isOpen?: boolean;
  /** The rows that it opens. */
  inside?(): readonly FigureRow[];
}

export interface FigureTableOptions {
  readonly el: HTMLElement;
  readonly scope: Scope;
  readonly caption: string;
  /** The first one is that of the names. */
  readonly columns: readonly Column[];
  readonly rows: readonly FigureRow[];
  readonly total: FigureRow;
}

type App = Pick<Application, "localization" | "nav" | "sdk" | "zsdk">;

/** Pixels that a row is about tall. */
const ROW = 56;

/** Fills the element. Its rows live as long as the scope. */
export function showFigures(app: App, options: FigureTableOptions): void {
  new FigureTable(app, options).arrange();
}

class FigureTable {
  readonly #app: App;
  readonly #options: FigureTableOptions;
  readonly #list: LongList<FigureRow>;
  readonly #open = new Set<string>();
  readonly #inside = new Map<string, readonly FigureRow[]>();
  /** Number of each row's line. Screen readers need it, because not all rows stand in the page. */
  #lines = new Map<string, number>();
  /** Posts to be loaded, each with the rows that have come near and wait for it. */
  #wanted = new Map<string, Set<string>>();
  /** Posts that couldn't be loaded. */
  readonly #lacking = new Set<string>();

  constructor(app: App, options: FigureTableOptions) {
    this.#app = app;
    this.#options = options;
    const { el, rows, scope } = options;
    for (const { isOpen, key } of rows) if (isOpen) this.#open.add(key);
    // An earlier table's rows were put there by its list: no template knows of them, or would remove them
    clear(el);
    this.#draw();
    this.#list = new LongList({
      el: el.querySelector<HTMLElement>(".figure-rows") ?? el,
      scope,
      key: ({ key }) => key,
      draw: (row) => this.#row(row),
      near: (cards) => this.#near(cards),
      guess: ROW,
      scroller: el.closest(".customscroll") ?? undefined,
    });
  }

  #draw(): void {
    const { caption, columns, el, total } = this.#options;
    const head = columns.map(
      ({ label, isWide }, place) =>
        html`<div role="columnheader" class="${place > 0 ? "number" : ""} ${isWide ? "wide-only" : ""}">${label}</div>`,
    );
    const lines = this.#lines.size + 2;
    draw(
      el,
      html`
        <div
          class="figure-table"
          role="table"
          aria-label="${caption}"
          aria-rowcount="${lines}"
          style="--wide: ${columns.length - 1}"
        >
          <div role="rowgroup">
            <div class="figure-row figure-head" role="row" aria-rowindex="1">${head}</div>
          </div>
          <div class="figure-rows" role="rowgroup"></div>
          <div role="rowgroup">
            <div class="figure-row figure-total" role="row" aria-rowindex="${lines}">
              <div role="rowheader">${this.#named(total)}</div>
              ${this.#figures(total)}
            </div>
          </div>
        </div>
      `,
    );
  }

  arrange(): void {
    const rows = this.#options.rows.flatMap((row) => this.#shown(row));
    this.#lines = new Map(rows.map(({ key }, place) => [key, place + 2]));
    this.#draw();
    bringTo(this.#list, rows);
    this.#list.redraw();
  }

  #shown(row: FigureRow): readonly FigureRow[] {
    if (!row.inside || !this.#open.has(row.key)) return [row];
    const inside = this.#inside.get(row.key) ?? row.inside();
    this.#inside.set(row.key, inside);
    return [row, ...inside.flatMap((one) => this.#shown(one))];
  }

  #toggle({ key }: FigureRow): void {
    if (!this.#open.delete(key)) this.#open.add(key);
    this.arrange();
  }

  #row(row: FigureRow): Template {
    const { inside, isQuiet, key, level, post } = row;
    const isOpen = this.#open.has(key);
    const name = inside
      ? html`<button class="open-row" aria-expanded="${isOpen}" @click=${() => this.#toggle(row)}>
          ${icon("caret-right")}${this.#named(row)}
        </button>`
      : post
        ? this.#post(row, post)
        : this.#named(row);
    return html`
      <div
        class="figure-row ${isQuiet ? "quiet" : ""}"
        role="row"
        data-level="${level}"
        ?data-open=${isOpen}
        ?data-post=${post !== undefined}
        aria-rowindex="${this.#lines.get(key) ?? nothing}"
      >
        <div role="rowheader">${name}</div>
        ${this.#figures(row)}
      </div>
    `;
  }

  #named({ name, note = nothing, shortNote = nothing }: FigureRow): Template {
    return html`<span>${name}${notes(note, shortNote)}</span>`;
  }

  #figures({ figures }: FigureRow): readonly Template[] {
    const { columns } = this.#options;
    return figures.map(
      (figure, place) =>
        html`<div role="cell" class="number ${columns[place + 1]?.isWide ? "wide-only" : ""}">${figure}</div>`,
    );
  }

  #post(row: FigureRow, txid: string): Template {
    const { note = nothing, shortNote = nothing, about } = row;
    const post = this.#app.zsdk.share.get(txid);
    const says = notes(note, shortNote);
    if (!post)
      return this.#lacking.has(txid)
        ? html`<span class="post-line"><span>${says}</span></span>`
        : html`<span class="post-line"><span class="skeleton">${"…".repeat(12)}</span></span>`;
    const open = (event: MouseEvent) => {
      const href = pressedPost(event, this.#app.nav);
      if (href !== undefined) void openPost(this.#app.nav, href);
    };
    return html`
      <div class="figure-post" @click=${open}>
        ${postLine(post, this.#app, [says, about ? this.#about(post, about) : nothing])}
        ${about === "post" ? this.#author(post) : nothing}
      </div>
    `;
  }

  #about({ comments, scnt }: pShare, about: "post" | "again"): Template {
    const { e } = this.#app.localization;
    return about === "again"
      ? html`<span class="note">—</span>`
      : html`<span class="note">${e("ratingsCount", scnt)} · ${e("commentsCount", comments)}</span>`;
  }

  #author({ address }: pShare): Template {
    const app = this.#app;
    const form = app.zsdk.userInfo.getShortForm(address);
    return html`<span class="avatar avatar-small" role="group" aria-label="${nameOf(form)}" title="${nameOf(form)}"
      >${form.image || form.letter ? face(form) : icon("user")}${markUser(form, { app, e: app.localization.e })}</span
    >`;
  }

  /** Rows come near a few at a time; their posts are asked for together. */
  #near(cards: readonly Card<FigureRow>[]): void {
    const { share } = this.#app.zsdk;
    const isFirst = this.#wanted.size === 0;
    for (const { entry } of cards) {
      const { key, post = "" } = entry;
      if (post && !share.get(post)) this.#wanted.set(post, (this.#wanted.get(post) ?? new Set()).add(key));
    }
    if (isFirst && this.#wanted.size > 0) queueMicrotask(() => void this.#load());
  }

  async #load(): Promise<void> {
    const { shares } = this.#app.sdk.node;
    const wanted = this.#wanted;
    this.#wanted = new Map();
    const posts = await shares.getbyid([...wanted.keys()]).catch(() => []);
    await shares.users(posts, true).catch(() => {});
    if (this.#options.scope.closed) return;
    // Rows without their post still have their figures. They ask for it again when they come near once more
    const found = new Set(posts.map(({ txid }) => txid));
    for (const txid of wanted.keys()) {
      if (found.has(txid)) this.#lacking.delete(txid);
      else this.#lacking.add(txid);
    }
    this.#list.redraw([...wanted.values()].flatMap((keys) => [...keys]));
  }
}

function notes(note: Content, shortNote: Content): Content {
  if (shortNote === nothing) return note === nothing ? nothing : html`<span class="note">${note}</span>`;
  return html`<span class="note wide-only">${note}</span><span class="note touch-only">${shortNote}</span>`;
}
