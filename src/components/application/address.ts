/**
 * What the page's address says of an opened app: the path inside it, in hexadecimal form, and whether its reviews stand
 * in its place. Apps may change their path as often as they like. So quick changes are written together: otherwise the
 * way back would be endless, and browsers refuse a page that writes too often.
 */
import type { Scope } from "../../base/scope";
import type { HistoryApi } from "../../frame/nav";
import type { OpeningOf } from "../../frame/screen";
import { VIEWS, type View } from "./parts";

/** Milliseconds between two new entries of the history. */
const STEP = 1000;
/** Milliseconds in which quicker changes come together. */
const PAUSE = 250;

/**
 * The addresses of all apps that are open. The page's address has room for one path: the page's own, or that of the
 * first window over another page.
 */
const all = new Set<AppAddress>();

export class AppAddress {
  readonly #history: HistoryApi;
  readonly #opening: OpeningOf<"application">;
  /** The app's id. */
  id = "";
  path = "";
  view: View = "app";
  #stepped = -STEP;
  /** Takes back a change of the address that waits for quicker ones. */
  #later: (() => void) | undefined;

  constructor(history: HistoryApi, opening: OpeningOf<"application">) {
    this.#history = history;
    this.#opening = opening;
    all.add(this);
    opening.scope.own(() => all.delete(this));
  }

  /** Whether changes of the page's address are meant for this app. */
  get isHeard(): boolean {
    const [first] = all;
    const page = [...all].find((one) => one.#opening.stands === "page");
    return (page ?? first) === this;
  }

  /** Called when the address has led here: takes over what it says. */
  stand(id: string, path: string, view: string | undefined): void {
    this.#forgetLater();
    this.id = id;
    this.path = path;
    this.view = VIEWS.find((one) => one === view) ?? "app";
  }

  /**
   * Shows another view. One that lies further on gets its own step in the history; on the way back the present step
   * changes.
   */
  turnTo(view: View): void {
    if (view === this.view) return;
    const isOn = VIEWS.indexOf(view) > VIEWS.indexOf(this.view);
    if (isOn && this.#later) this.write(true);
    this.view = view;
    this.write(!isOn);
  }

  /** The person has gone on inside the app. */
  follow(path: string, replace: boolean, scope: Scope): void {
    const isStep = !replace && performance.now() - this.#stepped >= STEP;
    if (isStep) {
      if (this.#later) this.write(true);
      this.#stepped = performance.now();
    }
    this.path = path;
    if (isStep) this.write(false);
    else this.#later ??= scope.timeout(() => this.write(true), PAUSE);
  }

  write(replaceState: boolean): void {
    this.#forgetLater();
    if (!this.isHeard) return;
    const { essenseData, stands } = this.#opening;
    const { path, view } = this;
    const isApp = view === "app";
    const add = { ...(path && { p: path }), ...(!isApp && { view }), ...(!essenseData.inWnd && { id: this.id }) };
    const gone = [...(path ? [] : ["p"]), ...(isApp ? ["view"] : [])];
    const window = stands === "page" ? {} : ({ window: "application" } as const);
    this.#history.addRemoveParameters(gone, add, { replaceState, ...window });
  }

  #forgetLater(): void {
    this.#later?.();
    this.#later = undefined;
  }
}
