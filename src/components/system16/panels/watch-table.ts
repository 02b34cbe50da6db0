/**
 * A table of what a server looks after: nodes, video servers. There may be a thousand: at first only some of them are
 * drawn, with all that are marked; the others come when somebody asks for them.
 */
import { repeat } from "lit-html/directives/repeat.js";
import type { Some } from "../../../net/server-report";
import { html, nothing, type Content, type Template } from "../../../ui/html";
import { SERVICES } from "../captions";
import { written } from "./written";
import "./watch-table.css";

interface Column {
  readonly label: string;
  /** The column's width in a wide table, as a CSS grid takes it. */
  readonly width: string;
  readonly kind?: "number" | "state" | "action";
}

export interface Row {
  readonly name: Content;
  /** One for each column after the first. */
  readonly cells: readonly Content[];
  /** What is opened below the row. */
  readonly below?: Content;
  readonly isMarked?: boolean;
}

interface Group<Item> {
  readonly caption?: string;
  readonly some: Some<Item>;
  key(item: Item): string;
  isMarked?(item: Item): boolean;
  row(item: Item): Row;
}

/** How many rows stand there at first. All rows are drawn anew with every report, also those that nobody sees. */
const FIRST = 20;
const MORE = 200;

export class WatchTable {
  readonly #label: string;
  readonly #columns: readonly Column[];
  readonly #draw: () => void;
  /** How many rows of each group are drawn. */
  readonly #shown = new Map<string, number>();

  constructor(label: string, columns: readonly Column[], draw: () => void) {
    this.#label = label;
    this.#columns = columns;
    this.#draw = draw;
  }

  draw(...groups: readonly Content[]): Template {
    const columns = this.#columns;
    return html`
      <div class="watch-table">
        <div
          class="watch-lines"
          role="table"
          aria-label="${this.#label}"
          style="--columns: ${columns.map(({ width }) => width).join(" ")}"
        >
          <div role="rowgroup">
            <div class="watch-row watch-head" role="row">
              ${columns.map(
                ({ kind, label }) =>
                  html`<div role="columnheader" class="${kind === "number" ? kind : ""}">
                    ${kind === "action" ? html`<span class="visually-hidden">${label}</span>` : label}
                  </div>`,
              )}
            </div>
          </div>
          ${groups}
        </div>
      </div>
    `;
  }

  /** `id` tells the groups of a table apart. */
  group<Item>(id: string, { caption, some: { isCut, items }, key, isMarked, row }: Group<Item>): Content {
    if (items.length === 0) return nothing;
    const most = this.#shown.get(id) ?? FIRST;
    const shown = items.length > most ? items.filter((item, place) => place < most || isMarked?.(item)) : items;
    const keys = distinct(shown.map(key));
    const more = () => {
      this.#shown.set(id, most + MORE);
      this.#draw();
    };
    return html`
      <div class="watch-rows" role="rowgroup">
        ${caption ? html`<div class="watch-group" role="row"><span role="rowheader">${caption}</span></div>` : nothing}
        ${repeat(
          shown,
          (_, place) => keys[place],
          (item) => this.#row(row(item)),
        )}
        ${
          isCut || shown.length < items.length
            ? html`<div class="watch-more" role="row">
                <div class="row" role="cell">
                  <span class="note">${SERVICES.part(written(shown.length), written(items.length), isCut)}</span>
                  ${
                    shown.length < items.length
                      ? html`<button class="button button-small" @click=${more}>${SERVICES.more}</button>`
                      : nothing
                  }
                </div>
              </div>`
            : nothing
        }
      </div>
    `;
  }

  #row({ name, cells, below, isMarked }: Row): Template {
    return html`
      <div class="watch-row ${isMarked ? "marked" : ""}" role="row">
        <div role="rowheader">${name}</div>
        ${cells.map((cell, place) => this.#cell(cell, this.#columns[place + 1]))}
        ${below ? html`<div class="watch-below" role="cell">${below}</div>` : nothing}
      </div>
    `;
  }

  #cell(cell: Content, { kind, label }: Partial<Column> = {}): Template {
    const style = `${kind === "number" ? kind : `watch-${kind}`} ${cell === nothing ? "watch-none" : ""}`;
    return html`<div role="cell" class="${style}" data-label=${kind === "number" ? label : nothing}>${cell}</div>`;
  }
}

/** Each key once: servers may name two things alike. */
function distinct(keys: readonly string[]): readonly string[] {
  const known = new Map<string, number>();
  return keys.map((key) => {
    const count = known.get(key) ?? 0;
    known.set(key, count + 1);
    return count === 0 ? key : `${key}\n${count}`;
  });
}
