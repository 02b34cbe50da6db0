/**
 * The console's charts: what a server has told of itself over time, and the chains of its nodes. Each part of the
 * console has one, with a menu of what it can show. What people have chosen holds for every server that they watch
 * afterwards.
 */
import type { Screen } from "../../frame/screen";
import { words } from "../../net/server-report";
import { rifticker } from "../../page/ticker";
import type { DrawingOptions } from "../../ui/charts/drawing";
import { Graph, type ChartSeries, type ChartSettings } from "../../ui/charts/graph";
import { html, icon, nothing, type Content, type Template } from "../../ui/html";
import type { MenuItem } from "../../ui/widgets";
import { CONSOLE } from "./captions";
import { CHART_KINDS, type ChartedPanel, type ChartKind } from "./chart-kinds";
import { forkLines, leaveEdges, withTips } from "./fork";
import type { PanelHost, Watched } from "./panel";

/** "chain" is the chart of blocks on which nodes don't agree. */
type ChartKey = ChartedPanel | "chain";

interface Choice {
  readonly kind: string;
  readonly isShown?: boolean;
  /** The one video server that people want to see. */
  readonly only?: string | undefined;
}
export type ChartChoices = Map<ChartKey, Choice>;

type Figures = readonly [readonly ChartSeries[], DrawingOptions];

interface Chart {
  readonly kind: string;
  readonly graph: Graph;
  /** The chart doesn't show the latest figures yet. */
  isDue: boolean;
  isDrawn: boolean;
}

const POINTS = 50;
const COLOURS = 6;
/** So many nodes have lines: those that are used most. */
const NODES = 5;

export function firstChoices(): ChartChoices {
  return new Map<ChartKey, Choice>([
    ["server", { kind: "responses" }],
    ["nodes", { kind: "rating" }],
    ["wallets", { kind: "distribution" }],
    ["peertube", { kind: "allcount" }],
    ["translateapi", { kind: "count", isShown: true }],
    ["chain", { kind: "blockchain", isShown: true }],
  ]);
}

export class Charts {
  readonly #screen: Screen<"system16">;
  readonly #host: PanelHost;
  readonly #choices: ChartChoices;
  readonly #charts = new Map<ChartKey, Chart>();
  #filling: Promise<void> | undefined;
  #hasPast = false;
  #tips: readonly number[] = [];

  constructor(host: PanelHost, choices: ChartChoices) {
    this.#screen = host.screen;
    this.#host = host;
    this.#choices = choices;
    // While nobody looked at the page the charts were left as they were
    host.scope.hear(this.#screen.platform.clbks._focus, () => this.#fillSoon());
  }

  /**
   * Shows some charts as soon as there is something to see. That happens once: afterwards only people show and hide
   * them.
   */
  see({ isAdmin, report }: Pick<Watched, "isAdmin" | "report">): void {
    if (report.https.isListening && report.sockets.isListening) this.#offer("server");
    if (isAdmin) this.#offer("nodes");
  }

  /** New figures have come: over time, or of the nodes' chains. */
  renew(what: "past" | "chain"): void {
    if (what === "past") this.#hasPast = true;
    for (const [key, chart] of this.#charts) if ((key === "chain") === (what === "chain")) chart.isDue = true;
    this.#fillSoon();
  }

  draw(key: ChartKey): Template {
    const { isShown = false, kind, only } = this.#choiceOf(key);
    const kinds = key === "chain" ? undefined : CHART_KINDS[key];
    const present = kinds?.get(kind);
    const caption = present?.caption ?? CONSOLE.fork;
    return html`
      <div class="console-chart" role="group" aria-label=${caption}>
        <div class="console-chart-head">
          ${
            kinds
              ? html`<button
                  class="button button-small"
                  aria-haspopup="menu"
                  @click=${(event: Event) => this.#chooseKind(key, kinds, event)}
                >
                  ${caption}${icon("caret-down", "small")}
                </button>`
              : html`<h3>${caption}</h3>`
          }
          ${
            present?.canNarrow
              ? html`<button
                  class="button button-small"
                  aria-haspopup="menu"
                  @click=${(event: Event) => this.#narrow(key, present, event)}
                >
                  <bdi>${only === undefined ? CONSOLE.allVideoServers : words(only)}</bdi>${icon("caret-down", "small")}
                </button>`
              : nothing
          }
          <button
            class="button button-small button-plain push"
            aria-expanded=${String(isShown)}
            @click=${() => this.#choose(key, { isShown: !isShown })}
          >
            ${isShown ? CONSOLE.hideChart : CONSOLE.showChart}
          </button>
        </div>
        ${isShown ? this.#chartOf(key, caption).el : nothing}
      </div>
    `;
  }

  #choiceOf(key: ChartKey): Choice {
    return this.#choices.get(key) ?? { kind: "" };
  }

  #offer(key: ChartKey): void {
    const choice = this.#choiceOf(key);
    if (choice.isShown === undefined) this.#choices.set(key, { ...choice, isShown: true });
  }

  #choose(key: ChartKey, change: Partial<Choice>): void {
    this.#choices.set(key, { ...this.#choiceOf(key), ...change });
    const chart = this.#charts.get(key);
    if (chart) chart.isDue = true;
    this.#host.draw();
  }

  #chooseKind(key: ChartKey, kinds: ReadonlyMap<string, ChartKind>, { currentTarget }: Event): void {
    const present = this.#choiceOf(key).kind;
    this.#open(
      currentTarget,
      [...kinds].map(([kind, { caption }]) => [caption, kind === present, { kind }]),
      key,
    );
  }

  #narrow(key: ChartKey, { members = [] }: ChartKind, { currentTarget }: Event): void {
    const present = this.#choiceOf(key).only;
    const servers = this.#host.orders.server.history.members(members);
    this.#open(
      currentTarget,
      [
        [CONSOLE.showAll, present === undefined, { only: undefined }],
        ...servers.map((only) => [words(only), only === present, { only }] as const),
      ],
      key,
    );
  }

  #open(
    button: EventTarget | null,
    choices: readonly (readonly [text: string, isPresent: boolean, change: Partial<Choice>])[],
    key: ChartKey,
  ): void {
    const items = choices.map(([text, present, change]): MenuItem => ({
      text,
      present,
      action: (done) => {
        done();
        this.#choose(key, change);
      },
    }));
    this.#screen.widgets.menuDialog({ items, ...(button instanceof Element && { anchor: button }) });
  }

  #chartOf(key: ChartKey, caption: string): Graph {
    const { kind } = this.#choiceOf(key);
    let chart = this.#charts.get(key);
    if (chart?.kind !== kind) {
      chart?.graph.destroy();
      const settings = { ...LINES, ...(key === "chain" ? FORK : {}), caption };
      chart = { kind, graph: new Graph({ chart: settings }, this.#host.scope), isDue: true, isDrawn: false };
      this.#charts.set(key, chart);
    }
    if (chart.isDue) this.#fillSoon();
    return chart.graph;
  }

  #fillSoon(): void {
    this.#filling ??= this.#fill().finally(() => (this.#filling = undefined));
  }

  /** Draws one chart in each frame: all together would hold up the page. */
  async #fill(): Promise<void> {
    for (;;) {
      await rifticker.frame();
      if (this.#host.scope.closed) return;
      const next = [...this.#charts].find(([key, chart]) => this.#canFill(key, chart));
      if (!next) return;
      const [key, chart] = next;
      chart.isDue = false;
      try {
        await chart.graph.render(...(key === "chain" ? this.#forks() : this.#figures(key)));
        chart.isDrawn = true;
      } catch {
        // If the code for charts can't be loaded, this one stays empty and tries again with the next figures
        chart.isDue = true;
        return;
      }
    }
  }

  #canFill(key: ChartKey, { graph, isDrawn, isDue }: Chart): boolean {
    const isReady = key === "chain" ? this.#host.record().forks !== undefined : this.#hasPast;
    return isDue && isReady && graph.el.isConnected && (!isDrawn || this.#screen.platform.focus);
  }

  #figures(key: ChartedPanel): Figures {
    const { history } = this.#host.orders.server;
    const { kind, only } = this.#choiceOf(key);
    const { canNarrow, lines = [], members } = CHART_KINDS[key].get(kind) ?? {};
    let named: readonly (string | undefined)[] = [undefined];
    if (key === "nodes") named = this.#usedMost;
    else if (members)
      named = history.members(members).filter((one) => !canNarrow || only === undefined || one === only);
    const series = named
      .flatMap((member) => lines.map((line) => ({ ...line, member })))
      .map(({ member, name, type, way }, index): ChartSeries => {
        const points = history.points(member === undefined ? way : [...(members ?? []), member, ...way]);
        return {
          name: member === undefined ? name : `${name}: ${words(member)}`,
          color: `var(--console-${(index % COLOURS) + 1})`,
          ...(type && { type }),
          data: points.map(({ time, value }) => ({ x: time, y: value })),
        };
      });
    return [series, { maxPointsCount: POINTS, prepareOptions: leaveEdges }];
  }

  get #usedMost(): readonly string[] {
    const { nodes } = this.#host.record().report;
    const sorted = (nodes?.nodes.items ?? []).toSorted((one, other) => other.users - one.users);
    return sorted.slice(0, NODES).map(({ key }) => key);
  }

  #forks(): Figures {
    const { forks } = this.#host.record();
    const { series, tips } = forks ? forkLines(forks) : { series: [], tips: [] };
    this.#tips = tips;
    return [series, { prepareOptions: withTips(() => this.#tips) }];
  }
}

const LINES: Omit<ChartSettings, "caption"> = {
  type: "spline",
  xtype: "datetime",
  plotOptionsSeries: { points: false },
};
const FORK: Omit<ChartSettings, "caption"> = {
  xtype: "linear",
  height: 150,
  removeLegend: true,
  disableYLabels: true,
  tooltipFormatter: ([first]): Content => String(first?.x ?? ""),
};
