/**
 * Charts: the price of coins in the wallet, what nodes and proxies have done. A screen puts the chart's element into its template and hands
 * over figures whenever there are new ones:
 *
 *     readonly #price = new Graph({ chart: { caption: e("price"), type: "areaspline", xtype: "datetime", height: 70 } }, scope);
 *
 *     html`<section class="card">${this.#price.el}</section>`
 *     await this.#price.render([{ name: "Coins", data: [{ x: new Date(), y: 0.12 }] }], { maxPointsCount: 50 });
 *
 * What draws comes with the first figures, so a screen may have charts without waiting for them.
 */
import { CodedError } from "../../base/coded-error";
import { makeid } from "../../base/ids";
import type { Scope } from "../../base/scope";
import type * as drawingModule from "./drawing";
import type { Drawing, DrawingOptions, PrintedChart } from "./drawing";
import type { ChartSeries, ChartSettings, ValueUnit } from "./figures";
import "./graph.css";

export type { ChartPoint, ChartSeries, ChartSettings, TipPoint } from "./figures";

export interface GraphOptions {
  readonly chart: ChartSettings;
  /** How values read. */
  readonly unit?: ValueUnit;
  /** Buttons for the last month, three, six, a year, and for everything; the last one needs a name. */
  readonly stock?: { readonly all: string };
}

const HEIGHT = 400;

export class Graph {
  /** A figure with the height of the chart from the start, so that nothing jumps. */
  readonly el = document.createElement("figure");
  readonly id = makeid();
  readonly options: GraphOptions;
  readonly #scope: Scope;
  #drawing: Promise<Drawing> | undefined;
  #series: readonly ChartSeries[] = [];

  constructor(options: GraphOptions, scope: Scope) {
    this.options = options;
    this.#scope = scope.child();
    const { width, height = HEIGHT } = options.chart;
    this.el.id = this.id;
    this.el.className = "graph";
    this.el.style.setProperty("--graph", `${height}px`);
    if (width !== undefined) this.el.style.maxWidth = `${width}px`;
    this.#scope.own(() => this.el.remove());
  }

  /** Shows these figures in place of those before. Fails with "notloaded" when its code doesn't come; the next call tries again. */
  async render(series: readonly ChartSeries[], drawing: DrawingOptions = {}): Promise<void> {
    this.#series = series;
    const chart = await this.#draws();
    // Of several that waited for the code only the last counts
    if (!this.#scope.closed && series === this.#series) chart.show(series, drawing);
  }

  /** The same figures as a picture on white ground, for a printed report. */
  async exportToPdf(series: readonly ChartSeries[], drawing: DrawingOptions = {}): Promise<PrintedChart> {
    const { print } = await load();
    return print(this.options, series, drawing);
  }

  destroy(): void {
    this.#scope.close();
  }

  #draws(): Promise<Drawing> {
    this.#drawing ??= load().then(
      (code) => new code.Drawing(this.el, this.options, this.#scope),
      (error: unknown) => {
        this.#drawing = undefined;
        throw error;
      },
    );
    return this.#drawing;
  }
}

function load(): Promise<typeof drawingModule> {
  return import("./drawing").catch((cause: unknown) => {
    throw new CodedError("notloaded", { cause });
  });
}
