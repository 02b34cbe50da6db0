/**
 * What people see when a start takes long: the raven, and below it how the connection is coming along. A quick start never
 * shows it, and nobody waits for its end.
 */
import type { Scope } from "../base/scope";
import { rifticker } from "../page/ticker";
import { element, html, render } from "../ui/html";
// The picture is part of the script, because it is needed exactly when the network is slow
import raven from "../ui/logo.svg?inline";
import { SplashStatus, type StatusHost } from "./splash-status";
import "./splash.css";

export type { NetworkState } from "./splash-status";

/** All in milliseconds. Fading in `splash.css` takes as long. */
const PATIENCE = 400;
const STATUS = 700;
const FADING = 150;

export class Splash {
  readonly #status: SplashStatus;
  readonly #scope: Scope;
  #stopStatus = () => {};
  #el: HTMLElement | undefined;

  /** The splash shows when `PATIENCE` is over, unless the first screen stands by then. */
  constructor(host: StatusHost, scope: Scope) {
    this.#status = new SplashStatus(host);
    this.#scope = scope.child();
    this.#scope.timeout(() => this.#show(), PATIENCE);
  }

  /** To be called when the first screen stands, which can be used at once. The splash fades, or doesn't show at all. */
  hideSplashScreen(): void {
    this.#stopStatus();
    if (!this.#el) return this.#scope.close();
    this.#el.classList.add("fade-out");
    this.#scope.timeout(() => this.#scope.close(), FADING);
  }

  #show(): void {
    // Screen readers say only the lines that have changed
    const lines = element(html`<div class="splash-status" role="status" aria-atomic="false"></div>`);
    const splash = element(
      html`<div id="splashScreen" class="splash">
        <div class="icon"><img src="${raven}" alt="" /></div>
        ${lines}
      </div>`,
    );
    this.#el = splash;
    // Not in the next frame: a page in the background draws none, and would show the splash when its time is over
    document.body.append(splash);
    this.#scope.own(() => splash.remove());

    const tick = () => rifticker.add(() => this.#write(lines));
    this.#stopStatus = this.#scope.interval(tick, STATUS);
    tick();
  }

  #write(lines: HTMLElement): void {
    const { app, net, tor } = this.#status.read();
    const template = html`
      <p class="splash-status-app">${app}</p>
      <p class="splash-status-net">${net}</p>
      <p class="splash-status-tor" ?hidden="${tor === undefined}">${tor}</p>
    `;
    render(template, lines);
  }
}
