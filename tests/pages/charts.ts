/** The gallery of charts: those of the wallet and of the administration, and every other kind, for `charts.test.ts`. */
import { Scope } from "../../src/base/scope";
import { Graph, type ChartPoint, type ChartSettings, type GraphOptions } from "../../src/ui/charts/graph";
import type { ChartSeries } from "../../src/ui/charts/figures";
import { html, render } from "../../src/ui/html";

const here = document.querySelector<HTMLElement>("#here") ?? document.body;
const scope = new Scope();
const BEGIN = new Date(2024, 2, 15, 14, 30).getTime();

/** So many minutes, hours or days in a row, the same on every visit. */
function points(count: number, step: number, height: number, seed = 1): readonly ChartPoint[] {
  return Array.from({ length: count }, (_, index) => {
    const wave = Math.sin(index / 7 + seed) + Math.sin(index / 2.3 + seed * 2) / 3 + 1.6;
    return { x: new Date(BEGIN + index * step), y: (wave * height) / 3 };
  });
}
const [MINUTE, DAY] = [60_000, 86_400_000];
const plain = (values: readonly number[], more: (value: number) => Partial<ChartPoint> = () => ({})) =>
  values.map((y, x) => ({ x, y, ...more(y) }));

interface Example extends Omit<GraphOptions, "chart"> {
  readonly chart: Omit<ChartSettings, "caption">;
  readonly series: readonly ChartSeries[];
}

const examples: Readonly<Record<string, Example>> = {
  Requests: {
    chart: { xtype: "datetime", height: 260 },
    series: [
      { name: "Count of requests", data: points(1000, MINUTE, 24_000) },
      { name: "Success Count", type: "areaspline", data: points(1000, MINUTE, 18_000, 1.2) },
      { name: "<img src=x onerror=alert(1)>", data: points(1000, MINUTE, 6000, 3) },
    ],
  },
  "Price of coins": {
    chart: {
      xtype: "datetime",
      height: 70,
      removeLegend: true,
      disableXLabels: true,
      disableYLabels: true,
      yGridLineWidth: 0,
      ypadding: 0,
      disableTooltip: true,
    },
    series: [{ name: "Coins", data: points(60, DAY, 0.2).with(30, { x: BEGIN + 30 * DAY, y: null }) }],
  },
  Earnings: {
    chart: { xtype: "datetime", height: 220, type: "areaspline" },
    unit: "dollars",
    stock: { all: "All" },
    series: [{ name: "Earnings", data: points(900, DAY, 4000) }],
  },
  Kinds: {
    chart: { type: "column", height: 200, categories: () => ["Posts", "Videos", "Articles", "Sound"], xtitle: "" },
    series: [
      { name: "This week", data: plain([12, 19, 3, 5]) },
      { name: "Last week", data: plain([9, 14, 6, 1]) },
    ],
  },
  Lying: {
    chart: { type: "bar", height: 200, categories: () => ["Posts", "Videos", "Articles"] },
    series: [{ name: "Stars", data: plain([120, 190, 30]) }],
  },
  Ranges: {
    chart: { type: "areasplinerange", height: 200, secondYAxis: true },
    series: [
      { name: "Response time", data: plain([12, 19, 13, 15, 17], (y) => ({ low: y - 6 })) },
      { name: "Load", type: "columnrange", yAxis: 1, data: plain([0.5, 0.6, 0.4, 0.3, 0.5], () => ({ low: 0.2 })) },
    ],
  },
  Bubbles: {
    chart: { type: "bubble", height: 200, bubbleSize: 0.2 },
    unit: "percent",
    series: [{ name: "Topics", data: plain([12, 40, 25, 33], (y) => ({ z: y * y })) }],
  },
  Slices: {
    chart: { type: "pie", height: 220, removeLegend: true },
    series: [
      {
        name: "Balance",
        data: ["Account", "Wallet", "Locked"].map((name, x) => ({ x, y: [50, 30, 20][x] ?? 0, name })),
      },
    ],
  },
  Empty: { chart: { height: 120 }, series: [] },
};

const graphs = Object.entries(examples).map(([caption, { chart, ...more }]) => {
  return [caption, new Graph({ ...more, chart: { ...chart, caption } }, scope)] as const;
});
render(
  html`<h1>Charts</h1>
    ${graphs.map(
      ([caption, { el }]) =>
        html`<section class="card stack">
          <h2>${caption}</h2>
          ${el}
        </section>`,
    )}`,
  here,
);

const show = (caption: string, graph: Graph, series = examples[caption]?.series ?? []) =>
  graph.render(series, { maxPointsCount: 50 });

const tools = {
  scope,
  ready: Promise.all(graphs.map(([caption, graph]) => show(caption, graph))),
  /** As a console does with each tick. */
  update: (caption: string, y: number) => {
    const graph = graphs.find(([name]) => name === caption)?.[1];
    const series = examples[caption]?.series.map((one) => ({ ...one, data: one.data.map(({ x }) => ({ x, y })) }));
    return graph && show(caption, graph, series);
  },
  print: (caption: string) => {
    const graph = graphs.find(([name]) => name === caption)?.[1];
    return graph?.exportToPdf(examples[caption]?.series ?? [], { sizeRatio: 2, maxPointsCount: 50 });
  },
};
declare global {
  interface Window {
    chartTools: typeof tools;
  }
}
Object.assign(window, { chartTools: tools });
