/** What a chart shows and how its values read. Screens hand it to a `Graph`; nothing here draws. */
import { convertDate, dateToStr } from "../../base/dates";
import { compressedNumber } from "../../base/number-text";
import { vis } from "../../base/table-text";
import type { Content } from "../html";

/** A line, unless something else is asked for. */
export type ChartType =
  | "spline"
  | "areaspline"
  | "areasplinerange"
  | "column"
  | "columnrange"
  /** Columns that lie. */
  | "bar"
  | "bubble"
  | "pie";

export interface ChartPoint {
  readonly x: Date | number;
  /** `null` leaves a gap. */
  readonly y: number | null;
  /** Where a range begins; `y` is its upper end. */
  readonly low?: number;
  /** How much a bubble stands for. */
  readonly z?: number;
  /** Of a pie's slice. */
  readonly name?: string;
}

export interface ChartSeries {
  readonly name: string;
  /** Any CSS colour, also `var(--chart-2)`. Without it the theme's colours follow each other. */
  readonly color?: string;
  readonly type?: ChartType;
  readonly data: readonly ChartPoint[];
  /** The place of its y axis, when there are more than one. */
  readonly yAxis?: number;
}

export type ValueUnit = "number" | "percent" | "dollars";

export interface FurtherAxis {
  readonly title?: string;
  /** On the right, as the first one. */
  readonly opposite?: boolean;
}

/** Lengths are pixels. */
export interface ChartSettings {
  /** What it shows, in a few words. Who hears the page knows the chart by it; nobody sees it. */
  readonly caption: string;
  readonly type?: ChartType;
  /** 400 without it. */
  readonly height?: number;
  /** As wide as its place without it. */
  readonly width?: number;
  readonly xtype?: "datetime" | "linear";
  /** Whether the x axis has labels. */
  readonly xAxis?: boolean;
  readonly disableXLabels?: true;
  readonly disableYLabels?: true;
  readonly xtitle?: string;
  readonly ytitle?: string;
  /** Names in place of the numbers 0, 1, 2 … on the x axis. */
  readonly categories?: () => readonly string[];
  readonly reversed?: boolean;
  readonly xAxisOpposite?: boolean;
  readonly yAxis?: readonly FurtherAxis[];
  readonly secondYAxis?: boolean;
  /** Room above and below the values, as a part of their range. */
  readonly ypadding?: number;
  readonly ytickAmount?: number;
  readonly yGridLineWidth?: number;
  readonly ymin?: number;
  readonly ymax?: number;
  /** The y axis never begins below it. */
  readonly floor?: number;
  /** Diameter of the largest bubble, as a part of the plot's shorter side; 0.1 without it. */
  readonly bubbleSize?: number;
  /** For all series: how wide their lines are, and whether they have points. */
  readonly plotOptionsSeries?: { readonly width?: number; readonly points?: boolean };
  /** Nothing is said at the pointer. Who uses keys still reads each value. */
  readonly disableTooltip?: true;
  /** Values as they are, without the names of the axes. */
  readonly defaultTooltip?: boolean;
  readonly tooltipFormatter?: (points: readonly TipPoint[]) => Content;
  /** There is a legend in any case, unless `removeLegend`. */
  readonly addLegend?: boolean;
  readonly removeLegend?: boolean;
}

/** One line of what is said about a place on the x axis. */
export interface TipPoint {
  readonly x: number;
  readonly y: number;
  readonly name: string;
  readonly color: string;
}

/** Where a point stands on the x axis; dates in milliseconds. */
export const placeOf = ({ x }: ChartPoint) => Number(x);

/** Leaves about `count` points of long series, always the first and the last. Up to three times as many stay whole. */
export function rarefied(series: readonly ChartSeries[], count: number): readonly ChartSeries[] {
  return series.map((one) => {
    const { data } = one;
    if (data.length <= 3 * count) return one;
    const step = Math.round(data.length / count);
    const kept = data.filter((_, index) => index === data.length - 1 || index % step === 0);
    return { ...one, data: kept };
  });
}

/** A value as it stands at the axis. */
export function axisText(value: number, unit: ValueUnit): string {
  if (unit === "percent") return `${Number(value.toFixed(6))} %`;
  return `${unit === "dollars" ? "$ " : ""}${compressedNumber(value, 2)}`;
}

/** A value as it stands at the pointer. */
export function valueText(value: number, unit: ValueUnit): string {
  // A price below a dollar would read as nothing
  if (unit === "dollars") return String(vis(value, "dollarshtml", value !== 0 && Math.abs(value) < 1 ? 4 : 0));
  return value.toFixed(2) + (unit === "percent" ? " %" : "");
}

/** What stands above the values at the pointer; `bold` is its second part. */
export function headOf(
  x: number,
  { xtype, xtitle = "Date", categories }: ChartSettings,
  first = "",
): { readonly plain: string; readonly bold: string } {
  const place = xtype === "datetime" ? convertDate(dateToStr(new Date(x))) : (categories?.()[x] ?? String(x));
  const title = xtitle || first;
  return title ? { plain: `${place} - `, bold: title } : { plain: "", bold: place };
}
