/**
 * The coin's price with its latest way, and what coins grow to in a node. Side panels, the wallet and the account's hub
 * show it.
 */
import { nModule } from "../../frame/module";
import type { OpeningOf, Screen, Started } from "../../frame/screen";
import { changeOf, loadPrices, priceOf, pricePoints, staked, type PriceHistory } from "../../platform/money/prices";
import { Graph } from "../../ui/charts/graph";
import { Form } from "../../ui/forms/form";
import { number } from "../../ui/forms/number-fields";
import { RunningFigures } from "../../ui/running-figures";
import type { WindowDescriptor } from "../../ui/widgets";
import { index, type Data, type PeriodId } from "./templates";
import "../../ui/kit/figures.css";
import "./index.css";

const AMOUNT = { value: 1000, least: 50, most: 500_000 };
const DAYS: Readonly<Record<PeriodId, number>> = { now: 0, "6m": 182.5, "1y": 365 };
const FOLDED = "stakingClose";
const POINTS = 10;
const CHART = 70;

export default nModule("staking", { create: (screen) => new Staking(screen), index });

class Staking {
  readonly #screen: Screen<"staking">;
  #isFolded = false;
  #weight: number | undefined;
  #prices: PriceHistory | undefined;
  #chart: Graph | undefined;
  #isDrawn = false;
  #started: Started<"staking", Data> | undefined;
  #figures = this.#makeFigures();
  #form = this.#makeForm();

  constructor(screen: Screen<"staking">) {
    this.#screen = screen;
  }

  get wnd(): WindowDescriptor {
    return { header: this.#screen.e("currency"), class: "normalizedmobile", noButtons: true };
  }

  getdata({ scope }: OpeningOf<"staking">): Data {
    const { app, e } = this.#screen;
    this.#isFolded = app.deviceStorage.getItem(FOLDED) === "1";
    const figures = (this.#figures = this.#makeFigures());
    scope.own(() => figures.stop());
    this.#form = this.#makeForm();
    this.#isDrawn = false;
    this.#chart = new Graph(
      {
        unit: "dollars",
        chart: {
          caption: e("stakingHistory"),
          type: "spline",
          xtype: "datetime",
          height: CHART,
          removeLegend: true,
          disableXLabels: true,
          disableYLabels: true,
          yGridLineWidth: 0,
          ypadding: 0,
          disableTooltip: true,
          plotOptionsSeries: { width: 1, points: false },
        },
      },
      scope,
    );
    return this.#data;
  }

  async init(started: Started<"staking", Data>): Promise<void> {
    this.#started = started;
    const { iclbks } = this.#screen;
    started.scope.register(iclbks, "mainstacking", () => void this.#load());
    this.#figures.run();
    await this.#load();
  }

  /** Loads what is missing; called again when the connection is back. */
  async #load(): Promise<void> {
    const { sdk } = this.#screen;
    const prices = this.#isDrawn ? undefined : loadPrices(this.#screen).then((found) => this.#show(found));
    const weight = this.#weight
      ? undefined
      : sdk.node.get.info().then(({ netstakeweight }) => {
          this.#weight = netstakeweight;
          this.#figures.run();
        });
    await Promise.allSettled([prices, weight]);
  }

  async #show(prices: PriceHistory): Promise<void> {
    this.#prices = prices;
    this.#draw();
    const data = pricePoints(prices, "USD");
    await this.#chart?.render([{ name: "ZELT", data }], { maxPointsCount: POINTS });
    this.#isDrawn = true;
  }

  #makeForm() {
    return new Form(
      ((...words: Parameters<Screen["e"]>) => this.#screen.e(...words)) as Screen["e"],
      () => ({ amount: number({ label: this.#screen.e("stakingAmount"), ...AMOUNT, unit: "ZELT" }) }),
      { draw: () => this.#figures.run() },
    );
  }

  #target(id: PeriodId): number {
    const { amount } = this.#form.values;
    return staked(Math.max(AMOUNT.least, amount), DAYS[id], this.#weight || undefined);
  }

  #makeFigures() {
    const target = (id: PeriodId) => this.#target(id);
    return new RunningFigures({ now: 0, "6m": 0, "1y": 0 }, target, () => this.#draw());
  }

  #fold(isFolded: boolean): void {
    const { deviceStorage } = this.#screen.app;
    this.#isFolded = isFolded;
    if (isFolded) deviceStorage.setItem(FOLDED, "1");
    else deviceStorage.removeItem(FOLDED);
    this.#draw();
  }

  #draw(): void {
    this.#started?.draw(this.#data);
  }

  get #data(): Data {
    const { nav, sdk } = this.#screen;
    const open = (id: "easynode" | "boost") => () =>
      void nav.api.load({ id, inWnd: true, history: true }).catch(() => {});
    const essenseData = { api: true, action: "buy" } as const;
    return {
      price: this.#prices && priceOf(this.#prices, "USD"),
      change: this.#prices && changeOf(this.#prices, "USD"),
      chart: this.#prices && this.#chart?.el,
      amount: this.#form.draw(),
      values: this.#figures.shown,
      isFolded: this.#isFolded,
      on: {
        fold: () => this.#fold(!this.#isFolded),
        buy: () =>
          void sdk.user
            .stateAction(() => void nav.api.load({ id: "wallet", inWnd: true, essenseData }).catch(() => {}))
            .catch(() => {}),
        earn: open("easynode"),
        boost: open("boost"),
      },
    };
  }
}
