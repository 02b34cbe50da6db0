/** The house's style of charts, and what a chart's own settings change in it. */
import uPlot from "uplot";
import {
  axisText,
  placeOf,
  type ChartPoint,
  type ChartSeries,
  type ChartSettings,
  type ChartType,
  type FurtherAxis,
  type ValueUnit,
} from "./figures";
import { bubbles, columns, drawPie, range, writeValues } from "./shapes";

export interface PlotSurroundings {
  readonly settings: ChartSettings;
  readonly unit: ValueUnit;
  readonly width: number;
  readonly height: number;
  /** Factor for all other lengths. */
  readonly ratio: number;
  readonly font: string;
  readonly language: string;
  readonly isPrinted: boolean;
  /** A CSS colour as a canvas takes it, as it is in the present theme; `share` is how much of the ground it covers. */
  ink(color: string, share?: number): string;
  /** The series as they are at the moment when they are drawn. */
  present(): readonly ChartSeries[];
}

/** The library's types name them, its code doesn't. */
const SIDES = { top: 0, right: 1, bottom: 2, left: 3 } as unknown as Readonly<
  Record<"top" | "right" | "bottom" | "left", uPlot.Axis.Side>
>;
const SMALL = 11;
const LARGE = 16;
const TICK = 100;
/** Part of the x axis that stays free at both ends. */
const END = 0.04;
const BUBBLE = 0.1;
const BEHIND = 0.2;
const DAY = 86_400_000;
const steps = (powers: readonly number[]) => powers.flatMap((power) => [1, 2, 5].map((step) => step * 10 ** power));
const WHOLE = steps(Array.from({ length: 15 }, (_, power) => power));
const PARTS = steps([-8, -7, -6, -5, -4, -3, -2, -1]);

export function colorOf({ color }: Pick<ChartSeries, "color">, index: number): string {
  return color ?? `var(--chart-${(index % 5) + 1})`;
}

export function typeOf({ type }: ChartSeries, settings: ChartSettings): ChartType {
  return type ?? settings.type ?? "spline";
}

export function hasFigures(series: readonly ChartSeries[]): boolean {
  return series.some(({ data }) => data.some(({ y }) => y !== null));
}

/** The series' values over all their places. */
export function tableOf(series: readonly ChartSeries[]): uPlot.AlignedData {
  const tables = series.map(({ data }): uPlot.AlignedData => {
    const points = data.filter((point) => Number.isFinite(placeOf(point)));
    const sorted = points.toSorted((one, other) => placeOf(one) - placeOf(other));
    return [sorted.map(placeOf), sorted.map(({ y }) => (Number.isFinite(y) ? y : null))];
  });
  return tables.length > 0 ? uPlot.join(tables) : [[]];
}

export function chartOptions(around: PlotSurroundings): uPlot.Options {
  const { settings, width, height, ratio, present } = around;
  const types = present().map((series) => typeOf(series, settings));
  const isLying = types.includes("bar");
  const isPie = types.includes("pie");
  const yAxes: readonly FurtherAxis[] = [
    { opposite: true, ...(settings.ytitle !== undefined && { title: settings.ytitle }) },
    ...(settings.yAxis ?? []),
    ...(settings.secondYAxis ? [{}] : []),
  ];
  const yScales = yAxes.map((_, index) => [`y${index}`, yScale(around, index, types)] as const);
  return {
    width,
    height,
    ms: 1,
    padding: [8 * ratio, 8 * ratio, 8 * ratio, 8 * ratio],
    legend: { show: false },
    cursor: {
      show: !around.isPrinted && !isPie,
      x: !isLying,
      y: isLying,
      drag: { x: false, y: false },
      // Nothing is said at the pointer, so only keys move the cursor
      ...(settings.disableTooltip && { bind: { mousemove: () => null, mouseenter: () => null } }),
    },
    scales: {
      x: {
        time: settings.xtype === "datetime",
        range: (_plot, min, max) => xRange(min, max, present(), types),
        dir: settings.reversed ? -1 : 1,
        ori: isLying ? 1 : 0,
      },
      ...Object.fromEntries(yScales),
    },
    // Without figures there is nothing to measure
    axes:
      isPie || !hasFigures(present())
        ? [{ show: false }]
        : [xAxis(around, isLying), ...yAxes.map((about, index) => yAxis(around, about, index, isLying))],
    series: [{}, ...types.map((type, index) => shapeOf(around, type, index, types))],
    hooks: {
      drawSeries: [(plot, index) => types[index - 1] === "bar" && writeValues(plot, index, textOf(around, SMALL))],
      draw: isPie
        ? [(plot) => drawPie(plot, slicesOf(around), around.isPrinted ? 0.85 : 0.65, textOf(around, LARGE))]
        : [],
    },
  };
}

/** For words that aren't part of an axis: lengths there are those of the canvas. */
function textOf({ font, ratio, ink }: PlotSurroundings, size: number): { font: string; color: string } {
  return { font: `${size * ratio * uPlot.pxRatio}px ${font}`, color: ink("var(--text)") };
}

function slicesOf({ present, ink }: PlotSurroundings) {
  return (present()[0]?.data ?? []).map(({ name = "", y }, index) => ({
    name,
    value: Math.max(0, y ?? 0),
    color: ink(colorOf({}, index)),
  }));
}

function shapeOf(
  { settings, ratio, ink, present }: PlotSurroundings,
  type: ChartType,
  index: number,
  types: readonly ChartType[],
): uPlot.Series {
  const series = () => present()[index];
  const color = (share = 1) => ink(colorOf(series() ?? {}, index), share);
  const { width = 1, points = true } = settings.plotOptionsSeries ?? {};
  const curve = uPlot.paths.spline?.();
  const common: uPlot.Series = {
    scale: `y${series()?.yAxis ?? 0}`,
    stroke: () => color(),
    width: width * ratio,
    points: { show: false },
  };
  switch (type) {
    case "spline":
      return {
        ...common,
        ...(curve && { paths: curve }),
        points: { show: points, size: 4 * ratio, width: 0, fill: () => color() },
      };
    case "areaspline":
      return { ...common, ...(curve && { paths: curve }), fill: () => color(0.2) };
    case "areasplinerange":
      return { ...common, paths: range(series), fill: () => color(0.2), dash: [2 * ratio, 3 * ratio] };
    case "column":
    case "columnrange":
    case "bar": {
      const isColumn = (one: ChartType) => one === type;
      const column = { place: types.slice(0, index).filter(isColumn).length, count: types.filter(isColumn).length };
      return { ...common, paths: columns(series, column), width: 0, fill: () => color() };
    }
    case "bubble":
      return { ...common, paths: bubbles(series, settings.bubbleSize ?? BUBBLE), width: 0, fill: () => color(0.6) };
    case "pie":
      return { ...common, paths: () => null };
  }
}

function xRange(
  min: number,
  max: number,
  series: readonly ChartSeries[],
  types: readonly ChartType[],
): uPlot.Range.MinMax {
  if (!Number.isFinite(min ?? NaN)) return [0, 1];
  if (min === max) return [min - 1, max + 1];
  if (types.includes("bubble")) return [min - (max - min) * BUBBLE, max + (max - min) * BUBBLE];
  // The first and the last column need room for their halves
  const hasColumns = types.some((type) => ["column", "columnrange", "bar"].includes(type));
  const places = Math.max(...series.map(({ data }) => data.length));
  const end = (max - min) * (hasColumns ? Math.max(END, 0.55 / (places - 1)) : END);
  return [min - end, max + end];
}

function yScale({ settings, present }: PlotSurroundings, axis: number, types: readonly ChartType[]): uPlot.Scale {
  const { ypadding, ymin, ymax, floor, bubbleSize } = settings;
  const bubbleRoom = types.includes("bubble") ? (bubbleSize ?? BUBBLE) : 0;
  return {
    ori: types.includes("bar") ? 0 : 1,
    range: (_plot, min, max) => {
      if (!Number.isFinite(min ?? NaN)) return [0, 1];
      const own = present().filter((series) => (series.yAxis ?? 0) === axis);
      const lows = own.flatMap(({ data }) => data.flatMap(({ low }: ChartPoint) => low ?? []));
      const standsOnGround = types.includes("column") || types.includes("bar");
      const least = Math.min(min, ...lows, ...(standsOnGround ? [0] : []));
      const highest = Math.max(max, ...(standsOnGround ? [0] : []));
      // Values are written behind the ends of lying columns
      const most = highest + (types.includes("bar") ? (highest - least) * BEHIND : 0);
      const room = (most - least) * (ypadding ?? bubbleRoom);
      const [from, to] =
        (ypadding === undefined && bubbleRoom === 0) || least === most
          ? uPlot.rangeNum(least, most, 0.1, true)
          : [least - room, most + room];
      if (axis > 0) return [from, to];
      return [ymin ?? Math.max(from ?? least, floor ?? -Infinity), ymax ?? to];
    },
  };
}

/** A hairline or nothing: axes themselves are never drawn. */
function bare({ ratio, font, ink }: PlotSurroundings): uPlot.Axis {
  return {
    font: `${SMALL * ratio}px ${font}`,
    labelFont: `${SMALL * ratio}px ${font}`,
    stroke: () => ink("var(--text-soft)"),
    ticks: { show: false },
    border: { show: false },
    gap: 8 * ratio,
    labelSize: 20 * ratio,
  };
}

function xAxis(around: PlotSurroundings, isLying: boolean): uPlot.Axis {
  const { settings, ratio } = around;
  const { xAxis: isWanted = true, disableXLabels, xAxisOpposite, xtitle, categories, xtype } = settings;
  const hasLabels = isWanted && !disableXLabels;
  return {
    ...bare(around),
    scale: "x",
    side: isLying ? (xAxisOpposite ? SIDES.right : SIDES.left) : xAxisOpposite ? SIDES.top : SIDES.bottom,
    show: hasLabels || xtitle !== undefined,
    size: hasLabels ? (isLying ? 80 : 28) * ratio : 0,
    space: (isLying ? SMALL * 2 : categories ? TICK / 2 : TICK) * ratio,
    grid: { show: false },
    ...(xtitle && { label: xtitle }),
    ...(categories && { incrs: WHOLE }),
    values: (_plot, places, _axis, _space, step) => {
      if (!hasLabels) return places.map(() => null);
      if (categories) return places.map((place) => categories()[place] ?? null);
      if (xtype !== "datetime") return places.map(String);
      const text = new Intl.DateTimeFormat(around.language, dateParts(step));
      return places.map((place) => text.format(place));
    },
  };
}

function dateParts(step: number): Intl.DateTimeFormatOptions {
  if (step >= 360 * DAY) return { year: "numeric" };
  if (step >= 28 * DAY) return { month: "short", year: "numeric" };
  if (step >= DAY) return { day: "numeric", month: "short" };
  return { hour: "2-digit", minute: "2-digit", ...(step < 60_000 && { second: "2-digit" }) };
}

function yAxis(
  around: PlotSurroundings,
  { title, opposite = false }: FurtherAxis,
  index: number,
  isLying: boolean,
): uPlot.Axis {
  const { settings, ratio, unit, height, ink } = around;
  const { ytickAmount, yGridLineWidth = 1, disableYLabels } = settings;
  const isFirst = index === 0;
  const hasLabels = !(isFirst && disableYLabels);
  return {
    ...bare(around),
    scale: `y${index}`,
    side: isLying ? (opposite ? SIDES.bottom : SIDES.top) : opposite ? SIDES.right : SIDES.left,
    size: (_plot, values) => {
      if (!hasLabels) return 0;
      return (isLying ? 28 : 12 + 7 * Math.max(2, ...(values ?? []).map((value) => value.length))) * ratio;
    },
    space: Math.min(TICK * ratio, height / 3),
    grid: {
      show: isFirst && yGridLineWidth > 0,
      stroke: () => ink("var(--line)"),
      width: yGridLineWidth * ratio,
    },
    ...(title && { label: title }),
    // From 1 on labels are whole numbers: two ticks between them would read the same
    incrs: (_plot, _axis, min, max) => (Math.max(-min, max) > 1 && unit !== "percent" ? WHOLE : [...PARTS, ...WHOLE]),
    ...(ytickAmount !== undefined && {
      splits: (_plot, _axis, min, max) =>
        Array.from({ length: ytickAmount }, (_, tick) => min + ((max - min) * tick) / Math.max(1, ytickAmount - 1)),
    }),
    values: (_plot, values) => values.map((value) => (hasLabels ? axisText(value, unit) : null)),
  };
}
