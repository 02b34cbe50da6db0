/**
 * The console's record of one server, for as long as it is watched: what it has told, in the order in which it is
 * asked, and the panels that show it. Once another server is watched, late answers of this one are dropped.
 */
import type { Scope } from "../../base/scope";
import type { Screen } from "../../frame/screen";
import { Administration, type Forks, type ServerReport, type ServerSettings } from "../../net/administration";
import type { Proxy16 } from "../../net/proxy";
import { ServerOrders } from "../../platform/settings/server-orders";
import { html, icon, nothing, type Content, type Template } from "../../ui/html";
import { CHARTED } from "./chart-kinds";
import { Charts, type ChartChoices } from "./charts";
import type { MakePanel, Panel, PanelHost, Watched } from "./panel";

export interface WatchingHost {
  readonly screen: Screen<"system16">;
  readonly panels: readonly MakePanel[];
  readonly charts: ChartChoices;
  /** Parts that people have opened or closed, by their ids. */
  readonly folded: Map<string, boolean>;
  /** Shows the console in the next frame. */
  draw(): void;
  /** Called when another server has taken the place of the one that was watched. */
  watchAnew(proxy: Proxy16): void;
  /** Called when a command has ended that was begun when this server was watched before. */
  reload(proxy: Proxy16): Promise<void>;
}

/**
 * Milliseconds: until charts show a new point, between two looks at the server, and until a silent server has to be
 * asked.
 */
const CHARTS = 200;
const LOOK = 10_000;
const QUIET = 15_000;
const NO_LISTS: Pick<Watched, "bots" | "transactions"> = { bots: [], transactions: [] };

export class Watching implements PanelHost {
  readonly screen: Screen<"system16">;
  readonly scope: Scope;
  readonly visit: Scope;
  readonly orders: ServerOrders;
  readonly #host: WatchingHost;
  readonly #charts: Charts;
  #panels: readonly Panel[] = [];
  #report: ServerReport | undefined;
  /** When the server has last told its state, by the page's clock. */
  heardAt = 0;
  isSilent = false;
  #settings: ServerSettings | undefined;
  #lists = NO_LISTS;
  #forks: Forks | undefined;
  /** Whether the server has told its statistics of earlier times. */
  past: "asked" | "there" | "missing" = "asked";
  /** False if an administrator couldn't get all that is for them. */
  isWhole = true;
  #rebuild = 0;
  #question = 0;
  #answered = 0;
  #isLooking = false;

  /** `visit` ends with the console. */
  constructor(proxy: Proxy16, visit: Scope, host: WatchingHost) {
    const scope = visit.child();
    const { screen } = host;
    const { e, widgets } = screen;
    const place = proxy.host;
    this.#host = host;
    this.screen = screen;
    this.scope = scope;
    this.visit = visit;
    const server = new Administration(proxy, { charted: CHARTED });
    const refresh = () => (scope.closed ? host.reload(proxy) : this.refresh());
    this.orders = new ServerOrders(server, { e, widgets, refresh });
    this.#charts = new Charts(this, host.charts);
    server.follow(scope, {
      report: (report, isPoint) => this.#hear(report, isPoint),
      settings: (settings) => (this.#settings = settings),
      // At other ports it is still the same server, at another host it isn't
      moved: () => (proxy.host === place ? void this.reload() : host.watchAnew(proxy)),
      node: () => this.draw(),
    });
    scope.interval(() => void this.#look(), LOOK);
  }

  get proxy(): Proxy16 {
    return this.orders.server.proxy;
  }

  get report(): ServerReport | undefined {
    return this.#report;
  }

  get isAdmin(): boolean {
    return this.orders.server.isAdministrator(this.screen.user.address.value, this.#report);
  }

  // A function with its own `this`, since panels call it by itself
  readonly record = (): Watched => {
    const { isAdmin } = this;
    if (!this.#report) throw new TypeError("The server hasn't told anything yet");
    return {
      report: this.#report,
      isAdmin,
      settings: isAdmin ? this.#settings : undefined,
      ...(isAdmin ? this.#lists : NO_LISTS),
      forks: this.#forks,
    };
  };

  readonly draw = (): void => {
    if (!this.scope.closed) this.#host.draw();
  };

  readonly put = (change: Partial<Pick<Watched, "bots" | "transactions">>): void => {
    this.#lists = { ...this.#lists, ...change };
    this.draw();
  };

  readonly reload = async (): Promise<void> => {
    const rebuild = ++this.#rebuild;
    const isOver = () => this.scope.closed || rebuild !== this.#rebuild;
    const { server } = this.orders;
    const { heardAt } = this;
    // A ping shows after seconds that a server is dead; its report would fail only after half a minute
    this.proxy.api.ping().catch(() => !isOver() && this.heardAt === heardAt && this.#fallSilent());
    const isThere = await this.refresh().then(
      () => true,
      () => false,
    );
    if (isOver() || !isThere || server.kind === "gateway") return;
    const isFirst = this.past !== "there";
    const past = this.#recall(isOver);
    // At first the statistics come before everything else. Later nothing waits for them, so that a change is shown at
    // once
    if (isFirst && !(await past)) return;
    await Promise.all([past, this.#loadForks(isOver), this.#loadForAdministrators(isOver)]);
  };

  /** Asks only for the state. Fails if the server doesn't tell it. */
  async refresh(): Promise<void> {
    const question = ++this.#question;
    try {
      const report = await this.orders.server.report();
      // A later question may have its answer already
      if (this.scope.closed || question < this.#answered) return;
      this.#answered = question;
      this.#take(report);
      this.draw();
    } catch (error) {
      if (question === this.#question) this.#fallSilent();
      throw error;
    }
  }

  readonly chart: PanelHost["chart"] = (panel) =>
    this.orders.server.kind === "gateway" || this.past === "missing" ? nothing : this.#charts.draw(panel);

  readonly folding = (id: string, caption: Content, body: () => Content): Template => {
    const isOpen = this.#host.folded.get(id) ?? false;
    const fold = ({ currentTarget }: Event) => {
      const { open } = currentTarget as HTMLDetailsElement;
      if (open === (this.#host.folded.get(id) ?? false)) return;
      this.#host.folded.set(id, open);
      this.draw();
    };
    return html`
      <details class="console-part" ?open=${isOpen} @toggle=${fold}>
        <summary>${icon("caret-right", "small")}<span>${caption}</span></summary>
        ${isOpen ? html`<div class="stack">${body()}</div>` : nothing}
      </details>
    `;
  };

  drawPanels(): Content {
    return this.#panels.map((panel) => panel.draw());
  }

  #take(report: ServerReport): void {
    this.#report = report;
    this.heardAt = Date.now();
    this.isSilent = false;
    if (this.#panels.length === 0) this.#panels = this.#host.panels.map((make) => make(this));
    this.#charts.see(this.record());
  }

  /** Takes over what the server tells without being asked. */
  #hear(report: ServerReport, isPoint: boolean): void {
    const { isAdmin: wasAdmin, isSilent: wasSilent } = this;
    const isFirst = !this.#report;
    this.#take(report);
    // The server is back, or somebody has made the person an administrator
    if (wasSilent || (!isFirst && this.isAdmin && !wasAdmin)) return void this.reload();
    if (!isPoint) return;
    this.draw();
    if (this.past === "there") this.scope.timeout(() => this.#charts.renew("past"), CHARTS);
  }

  #fallSilent(): void {
    this.isSilent = true;
    this.draw();
  }

  /** Looks whether a quiet server still answers. It only asks, and changes nothing there. */
  async #look(): Promise<void> {
    if (document.hidden) return;
    // The application may have changed to another proxy by itself
    this.draw();
    const isQuiet = this.#report !== undefined && Math.abs(Date.now() - this.heardAt) >= QUIET;
    if (this.#isLooking || !(this.isSilent || isQuiet)) return;
    this.#isLooking = true;
    try {
      await this.proxy.api.ping();
      if (this.scope.closed) return;
      if (this.isSilent) await this.reload();
      else await this.refresh().catch(() => {});
    } catch {
      this.#fallSilent();
    } finally {
      this.#isLooking = false;
    }
  }

  async #recall(isOver: () => boolean): Promise<boolean> {
    const isTold = await this.orders.server.recall().catch(() => false);
    if (isOver()) return false;
    // Statistics that were told before still hold
    if (isTold || this.past !== "there") this.past = isTold ? "there" : "missing";
    if (isTold) this.#charts.renew("past");
    this.draw();
    return isTold;
  }

  async #loadForks(isOver: () => boolean): Promise<void> {
    const forks = await this.orders.server.forks().catch(() => undefined);
    if (isOver() || !forks) return;
    this.#forks = forks;
    this.#charts.renew("chain");
    this.draw();
  }

  /** Loads what only administrators get, one after another. After a failure the rest isn't asked for. */
  async #loadForAdministrators(isOver: () => boolean): Promise<void> {
    if (!this.isAdmin) return;
    const { server } = this.orders;
    this.isWhole = true;
    try {
      const settings = await server.settings();
      if (isOver()) return;
      this.#settings = settings;
      this.draw();
      const bots = await server.bots();
      if (isOver()) return;
      this.put({ bots });
      const transactions = await server.transactions();
      if (!isOver()) this.put({ transactions });
    } catch {
      if (isOver()) return;
      this.isWhole = false;
      this.draw();
    }
  }
}
