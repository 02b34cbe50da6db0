/** Draws a `Graph`: the plot, its legend, and what is said at the pointer, under a finger or to who moves through it by keys. */
import uPlot from "uplot";
import type { Scope } from "../../base/scope";
import { html, nothing, type Content, type Template } from "../html";
import { draw } from "../insert";
import { headOf, placeOf, rarefied, valueText, type ChartSeries, type TipPoint } from "./figures";
import type { GraphOptions } from "./graph";
import "../kit/figures.css";
import "../kit/tabs.css";
import { inkIn, type Ink } from "./ink";
import { chartOptions, colorOf, hasFigures, tableOf, typeOf } from "./plot-options";

export { print, type PrintedChart } from "./printing";

export interface DrawingOptions {
  /** Thins longer series. */
  readonly maxPointsCount?: number;
  /** Factor for all lengths of the house's style. */
  readonly sizeRatio?: number;
  /** The last word on what the library gets. */
  readonly prepareOptions?: (options: uPlot.Options) => void;
}

/** Months that the buttons of a stock chart show; the last one shows everything. */
const PERIODS = [1, 3, 6, 12, Infinity] as const;
const YEAR = 3;

export class Drawing {
  readonly #el: HTMLElement;
  readonly #options: GraphOptions;
  readonly #ink: Ink;
  readonly #place = document.createElement("div");
  #plot: uPlot | undefined;
  #series: readonly ChartSeries[] = [];
  #drawing: DrawingOptions = {};
  /** What the present plot was made for; other figures of the same shape need no new one. */
  #shape = "";
  #period: number = PERIODS[YEAR];
  #isTouched = false;
  /** Somebody goes through the values by keys. */
  #isRead = false;
  /** Position of the values that are shown, among the places on the x axis. */
  #at: number | undefined;

  constructor(el: HTMLElement, options: GraphOptions, scope: Scope) {
    this.#el = el;
    this.#options = options;
    this.#place.className = "graph-plot";
    this.#ink = inkIn(el);
    const sizes = new ResizeObserver(() => this.#fit());
    sizes.observe(this.#place);
    const themes = new MutationObserver(() => {
      this.#ink.forget();
      this.#plot?.redraw(false);
    });
    themes.observe(document.documentElement, { attributeFilter: ["theme"] });
    scope.own(() => {
      sizes.disconnect();
      themes.disconnect();
      this.#plot?.destroy();
    });
    scope.listen(this.#place, "pointermove", (event) => this.#follow(event));
    scope.listen(document, "pointerdown", (event) => {
      if (event.target instanceof Node && this.#place.contains(event.target)) this.#follow(event);
      else if (this.#isTouched) this.#leave();
    });
  }

  show(series: readonly ChartSeries[], drawing: DrawingOptions): void {
    const { maxPointsCount } = drawing;
    this.#series = maxPointsCount === undefined ? series : rarefied(series, maxPointsCount);
    this.#drawing = drawing;
    this.#render();
    const { chart } = this.#options;
    const shape = JSON.stringify([
      hasFigures(this.#series),
      ...this.#series.map((one) => [one.name, typeOf(one, chart), one.yAxis]),
    ]);
    if (this.#plot && shape === this.#shape) this.#plot.setData(tableOf(this.#series));
    else this.#make();
    this.#shape = shape;
    if (this.#options.stock) this.#showPeriod();
    // Whoever is reading a value sees the new one
    this.#render();
  }

  /**
   * Makes the plot anew. As long as the screen around it isn't shown, its place has no width: then it is made later.
   */
  #make(): void {
    this.#plot?.destroy();
    this.#plot = undefined;
    const { chart, unit = "number" } = this.#options;
    const { clientWidth: width, clientHeight: height } = this.#place;
    if (width === 0 || height === 0) return;
    const options = chartOptions({
      settings: chart,
      unit,
      width,
      height,
      ratio: this.#drawing.sizeRatio ?? 1,
      font: getComputedStyle(this.#el).fontFamily,
      language: document.documentElement.lang || "en",
      isPrinted: false,
      ink: this.#ink.of,
      present: () => this.#series,
    });
    this.#drawing.prepareOptions?.(options);
    const told = (plot: uPlot) => this.#tell(plot.cursor.idx ?? undefined);
    // After a touch browsers report a mouse that came and left. That one must not hide the values
    const leave: uPlot.Cursor.MouseListenerFactory = (_plot, _over, handler) => (event) =>
      this.#isTouched ? null : handler(event);
    options.cursor = { ...options.cursor, bind: { mouseleave: leave, ...options.cursor?.bind } };
    options.hooks = { ...options.hooks, setCursor: [...(options.hooks?.setCursor ?? []), told] };
    this.#plot = new uPlot(options, tableOf(this.#series), this.#place);
  }

  #fit(): void {
    const { clientWidth: width, clientHeight: height } = this.#place;
    if (!this.#plot) return this.#make();
    if (width > 0 && (width !== this.#plot.width || height !== this.#plot.height))
      this.#plot.setSize({ width, height });
  }

  /** Browsers tell the plot only of mice. */
  #follow({ pointerType, clientX, clientY }: PointerEvent): void {
    this.#isTouched = pointerType !== "mouse";
    if (!this.#isTouched || !this.#plot || this.#options.chart.disableTooltip) return;
    const { left, top } = this.#plot.over.getBoundingClientRect();
    this.#plot.setCursor({ left: clientX - left, top: clientY - top });
  }

  #leave(): void {
    this.#plot?.setCursor({ left: -10, top: -10 });
  }

  #showPeriod(): void {
    const places = this.#series.flatMap(({ data }) => data.map(placeOf));
    const [first, last] = [Math.min(...places), Math.max(...places)];
    if (!this.#plot || !Number.isFinite(last)) return;
    const from = new Date(last);
    if (Number.isFinite(this.#period)) from.setMonth(from.getMonth() - this.#period);
    const min = Number.isFinite(this.#period) ? Math.max(first, from.getTime()) : first;
    this.#plot.setScale("x", { min, max: last });
  }

  #tell(at: number | undefined): void {
    if (at === this.#at) return;
    this.#at = at;
    this.#render();
  }

  /** Shows the values of another place, for people who use keys. */
  #go(at: number): void {
    const place = this.#plot?.data[0][at];
    if (place === undefined || !this.#plot) return;
    this.#plot.setCursor({ left: this.#plot.valToPos(place, "x"), top: 0 });
    this.#tell(at);
  }

  #read(at: number | undefined): void {
    this.#isRead = at !== undefined;
    if (at === undefined) this.#leave();
    else this.#go(at);
    this.#render();
  }

  #pointsAt(at: number): readonly TipPoint[] {
    const [places = [], ...values] = tableOf(this.#series);
    return this.#series.flatMap((series, index) => {
      const [x, y] = [places[at], values[index]?.[at]];
      return typeof x === "number" && typeof y === "number"
        ? [{ x, y, name: series.name, color: colorOf(series, index) }]
        : [];
    });
  }

  #render(): void {
    const { chart, stock } = this.#options;
    const hasLegend = !chart.removeLegend && this.#series.length > 0;
    draw(
      this.#el,
      html`${stock ? this.#periods(stock.all) : nothing} ${this.#place}
      ${chart.disableTooltip && !this.#isRead ? nothing : this.#tip()} ${this.#reader()}
      ${
        hasLegend
          ? html`<figcaption class="graph-legend">
              ${this.#series.map(
                (series, index) =>
                  html`<span class="chart-key" style="--c: ${colorOf(series, index)}">${series.name}</span>`,
              )}
            </figcaption>`
          : nothing
      }`,
    );
  }

  #periods(all: string): Template {
    const text = new Intl.NumberFormat(document.documentElement.lang || "en", { style: "unit", unit: "month" });
    const choose = (months: number) => () => {
      this.#period = months;
      this.#showPeriod();
      this.#render();
    };
    return html`<div class="segments graph-periods">
      ${PERIODS.map(
        (months) =>
          html`<button
            class="segment"
            type="button"
            aria-pressed=${String(months === this.#period)}
            @click=${choose(months)}
          >
            ${Number.isFinite(months) ? text.format(months) : all}
          </button>`,
      )}
    </div>`;
  }

  #tip(): Template | typeof nothing {
    const at = this.#at;
    const points = at === undefined ? [] : this.#pointsAt(at);
    const plot = this.#plot;
    const [first] = points;
    if (!plot || !first) return nothing;
    const isLying = plot.scales["x"]?.ori === 1;
    const left = plot.over.offsetLeft + (isLying ? 0 : plot.valToPos(first.x, "x"));
    const side = left > this.#place.clientWidth / 2 ? "graph-tip-before" : "";
    return html`<div class="graph-tip ${side}" style="--left: ${left}px" aria-hidden="true">
      ${this.#said(points)}
    </div>`;
  }

  #said(points: readonly TipPoint[]): Content {
    const { chart, unit = "number" } = this.#options;
    const [first] = points;
    if (chart.tooltipFormatter) return chart.tooltipFormatter(points);
    const head = headOf(first?.x ?? 0, chart.defaultTooltip ? { ...chart, xtitle: "" } : chart, first?.name);
    const value = (y: number) => (chart.defaultTooltip ? String(y) : valueText(y, unit));
    return html`<p>${head.plain}<strong>${head.bold}</strong></p>
      ${points.map(
        ({ name, color, y }) =>
          html`<p><span style="color: ${color}">●</span> ${name} : <strong>${value(y)}</strong></p>`,
      )}`;
  }

  /** For keys, and for who hears the page: a slider that goes from place to place and says what is there. */
  #reader(): Template {
    const { chart } = this.#options;
    const last = Math.max(0, tableOf(this.#series)[0].length - 1);
    const at = this.#at ?? this.#latest;
    return html`<input
      class="graph-reader"
      type="range"
      min="0"
      max=${last}
      .value=${String(at)}
      aria-label=${chart.caption}
      aria-valuetext=${this.#words(at) || nothing}
      @input=${({ target }: Event) => this.#go(Number((target as HTMLInputElement).value))}
      @focus=${() => this.#read(at)}
      @blur=${() => this.#read(undefined)}
    />`;
  }

  /** The last place with a figure: there may be gaps behind it. */
  get #latest(): number {
    const [places = [], ...values] = tableOf(this.#series);
    const known = Array.from(places, (_, at) => at).filter((at) => values.some((row) => typeof row[at] === "number"));
    return known.at(-1) ?? 0;
  }

  #words(at: number): string {
    const { chart, unit = "number" } = this.#options;
    const points = this.#pointsAt(at);
    const [first] = points;
    const place = tableOf(this.#series)[0][at];
    if (!first) return place === undefined ? "" : `${headOf(place, { ...chart, xtitle: "" }).bold}: —`;
    // A pie has slices and no places
    const slice = this.#series[0]?.data[at]?.name;
    if (slice !== undefined) return `${slice}: ${valueText(first.y, unit)}`;
    const { plain, bold } = headOf(first.x, { ...chart, xtitle: "" });
    return `${plain}${bold}: ${points.map(({ name, y }) => `${name} ${valueText(y, unit)}`).join(", ")}`;
  }
}
