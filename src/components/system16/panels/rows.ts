/**
 * Lists of a server that may be endless: addresses, transactions. They scroll by themselves, and only the rows in sight
 * have their elements, so what stands below a list stays in reach. Names are loaded only of people who are in sight.
 */
import { ref } from "lit-html/directives/ref.js";
import type { Scope } from "../../../base/scope";
import { html, type Content, type Template } from "../../../ui/html";
import { LongList } from "../../../ui/long-list";
import "./rows.css";

interface Row {
  readonly key: string;
  readonly value: string;
}

interface Options {
  readonly scope: Scope;
  /** Draws a row as exactly one element. `place`: counted from 1. */
  draw(value: string, place: number, count: number): Template;
  /** Loads what belongs to rows that have come in sight; they are drawn once more then. */
  load?(values: readonly string[]): Promise<unknown>;
}

/** Pixels that a row is about tall. */
const TALL = 58;
/** How many rows are added at a time, and how many pixels before the end of the list. */
const PAGE = 200;
const AHEAD = 2000;
/** Milliseconds in which rows that come one after another are asked for together. */
const TOGETHER = 50;

export class ServerRows {
  readonly #options: Options;
  #values: readonly string[] = [];
  /** The rows that the list has so far, from the first. */
  #shown: readonly Row[] = [];
  #places = new Map<string, number>();
  #list: LongList<Row> | undefined;
  #life: Scope | undefined;
  readonly #unknown = new Set<string>();

  constructor(options: Options) {
    this.#options = options;
  }

  draw(label: string, values: readonly string[]): Content {
    this.#take(values);
    return html`
      <div class="server-rows">
        <div class="list" role="list" aria-label="${label}" ${ref(this.#attach)}></div>
      </div>
    `;
  }

  /** Begins the list in its element, also if the part around it was folded and opens again. */
  readonly #attach = (el?: Element): void => {
    this.#life?.close();
    this.#life = this.#list = undefined;
    this.#unknown.clear();
    if (!(el instanceof HTMLElement) || this.#options.scope.closed) return;
    const scope = this.#options.scope.child();
    const scroller = el.parentElement;
    this.#life = scope;
    this.#list = new LongList<Row>({
      el,
      scope,
      scroller: scroller ?? undefined,
      guess: TALL,
      key: ({ key }) => key,
      draw: ({ key, value }) => this.#options.draw(value, this.#places.get(key) ?? 0, this.#values.length),
      near: (cards) => this.#load(cards.map(({ entry }) => entry.value)),
    });
    this.#show(PAGE);
    this.#list.append(this.#shown);
    if (scroller) scope.listen(scroller, "scroll", () => this.#goOn(scroller));
  };

  #show(count: number): void {
    this.#shown = rowsOf(this.#values.slice(0, count));
    this.#places = new Map(this.#shown.map(({ key }, place) => [key, place + 1]));
  }

  #goOn({ clientHeight, scrollHeight, scrollTop }: Element): void {
    const { length } = this.#shown;
    if (length === this.#values.length || scrollHeight - scrollTop - clientHeight > AHEAD) return;
    this.#show(length + PAGE);
    this.#list?.append(this.#shown.slice(length));
  }

  /** Takes the present values. Rows that stay keep their places, so that people can read on. */
  #take(values: readonly string[]): void {
    const known = this.#values;
    this.#values = values;
    if (!this.#list || isSame(values, known)) return;
    const before = this.#shown;
    this.#show(Math.max(before.length, PAGE));
    const left = before.filter(({ key }) => this.#places.has(key));
    if (left.some(({ key }, place) => key !== this.#shown[place]?.key)) return this.#list.renew(this.#shown);
    this.#list.remove(before.flatMap(({ key }) => (this.#places.has(key) ? [] : key)));
    this.#list.append(this.#shown.slice(left.length));
    this.#list.redraw();
  }

  #load(values: readonly string[]): void {
    const { load } = this.#options;
    const life = this.#life;
    if (!load || !life) return;
    const isAsking = this.#unknown.size > 0;
    for (const value of values) this.#unknown.add(value);
    if (isAsking) return;
    life.timeout(() => {
      const asked = [...this.#unknown];
      this.#unknown.clear();
      // If names can't be loaded, the rows show addresses
      const draw = () => life.closed || this.#list?.redraw();
      void load(asked).then(draw, draw);
    }, TOGETHER);
  }
}

function isSame(values: readonly string[], known: readonly string[]): boolean {
  if (values === known) return true;
  return values.length === known.length && values.every((value, place) => value === known[place]);
}

/** Each value with a key of its own: a list may hold something twice. */
function rowsOf(values: readonly string[]): readonly Row[] {
  const counts = new Map<string, number>();
  return values.map((value) => {
    const count = (counts.get(value) ?? 0) + 1;
    counts.set(value, count);
    return { key: `${value} ${count}`, value };
  });
}
