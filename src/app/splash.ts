/**
 * What people see when a start takes long: the raven, and below it how the connection is coming along. A quick start never
 * shows it; once it stands it ends in its own time, so that nothing flashes.
 */
import type { Scope } from "../base/scope";
import { rifticker } from "../page/ticker";
import { element, html, render } from "../ui/html";
// Part of the bundle, because it is needed exactly when the network is slow
import raven from "../ui/logo.svg?inline";
import { SplashStatus, type StatusHost } from "./splash-status";
import "./splash.css";

export type { NetworkState } from "./splash-status";

/** All in milliseconds. The animations in `splash.css` last as long. */
const PATIENCE = 400;
const ZOOM = 500;
const ROTATION = 1000;
const STATUS = 700;

export class Splash {
  readonly #status: SplashStatus;
  readonly #scope: Scope;
  #stopStatus = () => {};
  #isShown = false;
  #isEnding = false;

  /** Its patience begins now. */
  constructor(host: StatusHost, scope: Scope) {
    this.#status = new SplashStatus(host);
    this.#scope = scope.child();
    this.#scope.timeout(() => this.#show(), PATIENCE);
  }

  /** The first screen stands: the splash goes after the turn that it is in, or never comes. */
  hideSplashScreen(): void {
    this.#isEnding = true;
    this.#stopStatus();
    if (!this.#isShown) this.#scope.close();
  }

  #show(): void {
    this.#isShown = true;
    const logo = element(html`<div class="icon zoom-in"><img src="${raven}" alt="" /></div>`);
    // Read out line by line, and only what has changed
    const lines = element(html`<div class="splash-status" role="status" aria-atomic="false"></div>`);
    const splash = element(html`<div id="splashScreen" class="splash">${logo}${lines}</div>`);
    rifticker.add(() => document.body.append(splash));
    this.#scope.own(() => splash.remove());

    const tick = () => rifticker.add(() => this.#write(lines));
    this.#stopStatus = this.#scope.interval(tick, STATUS);
    tick();

    this.#scope.timeout(() => {
      rifticker.add(() => logo.classList.replace("zoom-in", "rotate"));
      const rotatingAnimationEnded = () => {
        if (!this.#isEnding) return;
        stopRotation();
        rifticker.add(() => {
          logo.classList.replace("rotate", "zoom-out-rotate");
          splash.classList.add("fade-out");
        });
        this.#scope.timeout(() => this.#scope.close(), 2 * ZOOM);
      };
      const stopRotation = this.#scope.interval(rotatingAnimationEnded, ROTATION);
      rotatingAnimationEnded();
    }, ZOOM);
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
