/**
 * Which blocks a server's nodes hold, as lines: all at 1 while they agree, and a step up for each node that goes its
 * own way.
 */
import type { Forks } from "../../net/administration";
import type { DrawingOptions } from "../../ui/charts/drawing";
import type { ChartPoint, ChartSeries } from "../../ui/charts/graph";

type PrepareOptions = NonNullable<DrawingOptions["prepareOptions"]>;

export interface ForkLines {
  readonly series: readonly ChartSeries[];
  /** How far each node has come. */
  readonly tips: readonly number[];
}

/** How many heights are shown below the last one on which all nodes agree. */
const WINDOW = 100;
/** Nobody could tell more lines from each other. */
const MOST = 200;
const EDGE = 24;
const NODE = "rgba(0, 144, 255, 0.1)";
const TIP = "rgba(0, 144, 255, 0.2)";
const COMMON = "#ff3600";

export function forkLines({ chains, common, commonHeight }: Forks): ForkLines {
  const hashes = new Map<number, string[]>();
  const pointsOf = (links: Forks["common"]): readonly ChartPoint[] =>
    links
      .filter(({ height }) => height + WINDOW > commonHeight)
      .map(({ height, hash }) => {
        const known = hashes.get(height) ?? [];
        hashes.set(height, known);
        if (!known.includes(hash)) known.push(hash);
        return { x: height, y: known.indexOf(hash) + 1 };
      });
  // The first node that reaches a height says which block counts as the first one there
  const nodes = chains
    .slice(0, MOST)
    .map(pointsOf)
    .filter((points) => points.length > 0);
  const agreed = pointsOf(common);
  return {
    series: [
      ...nodes.map((data) => ({ name: "Node Chain", color: NODE, data })),
      ...(agreed.length > 0 ? [{ name: "Common", color: COMMON, data: agreed }] : []),
    ],
    tips: nodes.map((points) => Number(points.at(-1)?.x)),
  };
}

/** The first and the last label below a chart are wider than the room beside its lines. */
export const leaveEdges: PrepareOptions = (options) => {
  options.padding = [8, EDGE, 8, EDGE];
};

/** Draws a line at each node's tip. `tips` is asked whenever the chart is drawn anew. */
export function withTips(tips: () => readonly number[]): PrepareOptions {
  return (options) => {
    leaveEdges(options);
    const drawAxes = [options.hooks?.drawAxes ?? []].flat();
    options.hooks = {
      ...options.hooks,
      drawAxes: [
        ...drawAxes,
        (plot) => {
          const { bbox, ctx } = plot;
          const pixel = devicePixelRatio;
          ctx.save();
          ctx.fillStyle = TIP;
          // Tips are drawn one by one: where several nodes end, the line is stronger
          for (const tip of tips())
            ctx.fillRect(Math.round(plot.valToPos(tip, "x", true) - pixel / 2), bbox.top, pixel, bbox.height);
          ctx.restore();
        },
      ],
    };
  };
}
