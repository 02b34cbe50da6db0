/** Charts as pictures for printed reports. */
import uPlot from "uplot";
import { element, html } from "../html";
import type { DrawingOptions } from "./drawing";
import { rarefied, type ChartSeries } from "./figures";
import type { GraphOptions } from "./graph";
import { inkIn, type Ink } from "./ink";
import { chartOptions, colorOf, tableOf } from "./plot-options";

export interface PrintedChart {
  /** A data URL. */
  readonly img: string;
  /** Width by height. */
  readonly ratio: number;
  readonly series: readonly ChartSeries[];
  readonly caption: string;
}

const [WIDTH, HEIGHT] = [700, 400];
const LEGEND = 28;

export async function print(
  { chart, unit = "number" }: GraphOptions,
  series: readonly ChartSeries[],
  { maxPointsCount, sizeRatio: ratio = 1, prepareOptions }: DrawingOptions,
): Promise<PrintedChart> {
  const shown = maxPointsCount === undefined ? series : rarefied(series, maxPointsCount);
  const [width, height] = [(chart.width ?? WIDTH) * ratio, (chart.height ?? HEIGHT) * ratio];
  // Paper is light, whatever theme the page has
  const holder = element(html`<div class="graph-print paper" aria-hidden="true"></div>`);
  document.body.append(holder);
  try {
    const ink = inkIn(holder);
    const font = getComputedStyle(holder).fontFamily;
    const options = chartOptions({
      settings: chart,
      unit,
      width,
      height: height - LEGEND * ratio,
      ratio,
      font,
      language: document.documentElement.lang || "en",
      isPrinted: true,
      ink: ink.of,
      present: () => shown,
    });
    prepareOptions?.(options);
    const plot = await new Promise<uPlot>((resolve) => {
      options.hooks = { ...options.hooks, ready: [resolve] };
      // oxlint-disable-next-line no-new
      new uPlot(options, tableOf(shown), holder);
    });
    const page = document.createElement("canvas");
    Object.assign(page, { width, height });
    const context = page.getContext("2d");
    if (!context) throw new TypeError("No canvas");
    context.fillStyle = "#fff";
    context.fillRect(0, 0, width, height);
    context.drawImage(plot.ctx.canvas, 0, 0, width, height - LEGEND * ratio);
    writeLegend(context, shown, { ink, font: `${12 * ratio}px ${font}`, ratio });
    plot.destroy();
    return { img: page.toDataURL("image/jpeg"), ratio: width / height, series: shown, caption: chart.caption };
  } finally {
    holder.remove();
  }
}

/** Centred below the plot. */
function writeLegend(
  context: CanvasRenderingContext2D,
  series: readonly ChartSeries[],
  { ink, font, ratio }: { readonly ink: Ink; readonly font: string; readonly ratio: number },
): void {
  context.font = font;
  context.textBaseline = "middle";
  const names = series.map(({ name }) => `● ${name}`);
  const gap = 16 * ratio;
  const widths = names.map((name) => context.measureText(name).width + gap);
  let x = (context.canvas.width + gap - widths.reduce((sum, width) => sum + width, 0)) / 2;
  for (const [index, name] of names.entries()) {
    const y = context.canvas.height - (LEGEND * ratio) / 2;
    context.fillStyle = ink.of("var(--text)");
    context.fillText(name, x, y);
    context.fillStyle = ink.of(colorOf(series[index] ?? {}, index));
    context.fillText("●", x, y);
    x += widths[index] ?? 0;
  }
}
