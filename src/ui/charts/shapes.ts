/** What a chart draws besides lines: columns, ranges, bubbles and pies. Lengths are pixels of the canvas. */
import uPlot from "uplot";
import { placeOf, valueText, type ChartSeries } from "./figures";

/** How the columns of several series stand beside each other. */
export interface Column {
  readonly place: number;
  readonly count: number;
}

const SMALLEST_BUBBLE = 0.04;
/** Between groups of columns, and between the columns of a group. */
const PADDING = 0.1;

type Place = (along: number, across: number) => void;

/** `present` answers the series as it is when it is drawn. */
export function columns(present: () => ChartSeries | undefined, { place, count }: Column): uPlot.Series.PathBuilder {
  return (plot, index) => {
    const fill = new Path2D();
    uPlot.orient(plot, index, (_s, xs, _ys, scaleX, scaleY, posX, posY, offX, offY, dimX, dimY, _m, _l, rect) => {
      const group = slotOf(xs, scaleX, dimX) * (1 - 2 * PADDING);
      const width = (group / count) * (1 - PADDING);
      const ground = Math.max(0, scaleY.min ?? 0);
      for (const point of present()?.data ?? []) {
        if (point.y === null) continue;
        const start = posX(placeOf(point), scaleX, dimX, offX) - group / 2 + (place + PADDING / 2) * (group / count);
        const [from, to] = [point.low ?? ground, point.y].map((value) => posY(value, scaleY, dimY, offY));
        if (from !== undefined && to !== undefined) rect(fill, start, Math.min(from, to), width, Math.abs(to - from));
      }
    });
    return { fill, stroke: null };
  };
}

/** The room that one place on the x axis has. */
function slotOf(xs: ArrayLike<number>, { min = 0, max = 1 }: uPlot.Scale, length: number): number {
  let closest = Infinity;
  for (let index = 1; index < xs.length; index++) closest = Math.min(closest, (xs[index] ?? 0) - (xs[index - 1] ?? 0));
  return Math.min(length / 2, (length * closest) / (max - min || 1));
}

/** The area between the lower and the upper ends. */
export function range(present: () => ChartSeries | undefined): uPlot.Series.PathBuilder {
  return (plot, index) => {
    const [fill, stroke] = [new Path2D(), new Path2D()];
    uPlot.orient(plot, index, (_s, _xs, _ys, scaleX, scaleY, posX, posY, offX, offY, dimX, dimY, moveTo, lineTo) => {
      const points = (present()?.data ?? []).flatMap((point) => {
        if (point.y === null) return [];
        const along = posX(placeOf(point), scaleX, dimX, offX);
        return [{ along, ends: [point.y, point.low ?? point.y].map((value) => posY(value, scaleY, dimY, offY)) }];
      });
      const follow = (path: Path2D, end: 0 | 1, order: typeof points, first: Place) =>
        order.forEach(({ along, ends }, place) =>
          place === 0 ? first(along, ends[end] ?? 0) : lineTo(path, along, ends[end] ?? 0),
        );
      for (const end of [0, 1] as const) follow(stroke, end, points, (x, y) => moveTo(stroke, x, y));
      follow(fill, 0, points, (x, y) => moveTo(fill, x, y));
      follow(fill, 1, points.toReversed(), (x, y) => lineTo(fill, x, y));
    });
    return { fill, stroke };
  };
}

/** `most` is the diameter of the largest bubble, as a part of the plot's shorter side. */
export function bubbles(present: () => ChartSeries | undefined, most: number): uPlot.Series.PathBuilder {
  return (plot, index) => {
    const fill = new Path2D();
    const data = present()?.data ?? [];
    const largest = Math.max(...data.map(({ z = 1 }) => z), Number.MIN_VALUE);
    uPlot.orient(
      plot,
      index,
      (_s, _xs, _ys, scaleX, scaleY, posX, posY, offX, offY, dimX, dimY, moveTo, _l, _r, arc) => {
        for (const point of data) {
          if (point.y === null) continue;
          const part = SMALLEST_BUBBLE + (most - SMALLEST_BUBBLE) * Math.sqrt(Math.max(0, point.z ?? 1) / largest);
          const radius = Math.max(0, Math.min(dimX, dimY) * part) / 2;
          const [along, across] = [posX(placeOf(point), scaleX, dimX, offX), posY(point.y, scaleY, dimY, offY)];
          moveTo(fill, along + radius, across);
          arc(fill, along, across, radius, 0, 2 * Math.PI);
        }
      },
    );
    return { fill, stroke: null };
  };
}

interface Text {
  readonly font: string;
  readonly color: string;
}

/** Writes the values at the ends of lying columns. */
export function writeValues(plot: uPlot, index: number, { font, color }: Text): void {
  const { ctx, data, series } = plot;
  const scale = series[index]?.scale ?? "y0";
  ctx.save();
  Object.assign(ctx, { font, fillStyle: color, textBaseline: "middle", textAlign: "left" });
  data[0].forEach((place, point) => {
    const value = data[index]?.[point];
    if (typeof value !== "number") return;
    const end = plot.valToPos(value, scale, true) + 4 * uPlot.pxRatio;
    ctx.fillText(valueText(value, "number"), end, plot.valToPos(place, "x", true));
  });
  ctx.restore();
}

interface Slice {
  readonly name: string;
  readonly value: number;
  readonly color: string;
}

/** Writes the slices' names around them. */
export function drawPie(plot: uPlot, slices: readonly Slice[], size: number, text: Text): void {
  const { ctx, bbox } = plot;
  const all = slices.reduce((sum, { value }) => sum + value, 0);
  if (all <= 0) return;
  const radius = Math.max(0, Math.min(bbox.width, bbox.height) * size) / 2;
  const [x, y] = [bbox.left + bbox.width / 2, bbox.top + bbox.height / 2];
  let from = -Math.PI / 2;
  ctx.save();
  ctx.font = text.font;
  ctx.textBaseline = "middle";
  for (const { name, value, color } of slices) {
    const to = from + (2 * Math.PI * value) / all;
    ctx.beginPath();
    ctx.moveTo(x, y);
    ctx.arc(x, y, radius, from, to);
    ctx.fillStyle = color;
    ctx.fill();
    const [middle, away] = [(from + to) / 2, radius + 12 * uPlot.pxRatio];
    ctx.textAlign = Math.cos(middle) < 0 ? "right" : "left";
    ctx.fillStyle = text.color;
    ctx.fillText(name, x + Math.cos(middle) * away, y + Math.sin(middle) * away);
    from = to;
  }
  ctx.restore();
}
