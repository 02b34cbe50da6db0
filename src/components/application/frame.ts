/**
 * The frame that an app runs in. It stays where it was put first, whatever is drawn around it, for a frame that is
 * moved loads anew. While the page asks for a secret, or another app stands above, it isn't there at all: it could take
 * the focus, and what is being typed.
 */
import type { AppsHost, HostEvents, InstalledApp } from "../../apps/host-contract";
import { Scope } from "../../base/scope";
import { codeOf } from "../../base/coded-error";
import { followSecrets, isSecretAsked } from "../../ui/forms/asked-secrets";

/**
 * Milliseconds after the frame has loaded. An app that hasn't said by then that it stands may be an old one, or the
 * frame shows the browser's own error page: after DOUBT its server is asked, after PATIENCE it is shown as it is.
 */
const DOUBT = 2000;
const PATIENCE = 10_000;

/** "lost": it doesn't answer, or has kept the page busy. */
export type FrameState = "loading" | "shown" | "lost";

interface FrameHost {
  readonly apps: AppsHost;
  readonly application: InstalledApp;
  readonly isInWindow: boolean;
  /** Closes when the app leaves the page. */
  readonly scope: Scope;
  /** Called when `state` has changed: the page draws what belongs to it. */
  changed(): void;
  /** The person has gone on inside the app. */
  moved(data: HostEvents["changestate"]["data"]): void;
}

/** All open apps, from the page up to the topmost window. */
const open: RunningApp[] = [];

export class RunningApp {
  /** What the page shows. Nothing but the frame is ever in it. */
  readonly place = document.createElement("div");
  readonly #host: FrameHost;
  #state: FrameState = "loading";
  #frame: HTMLIFrameElement | undefined;
  /** Ends with the frame. */
  #life = new Scope();
  #site = "";
  /** The path inside the app, as people read it. */
  #path = "";

  constructor(host: FrameHost) {
    this.#host = host;
    this.place.className = "app-place";
    const { application, apps, scope } = host;
    hear(apps, scope, "loaded", ({ frame }) => {
      if (frame === this.#frame) this.#become("shown");
    });
    hear(apps, scope, "changestate", ({ frame, data }) => {
      if (frame !== this.#frame) return;
      this.#path = data.value;
      host.moved(data);
    });
    hear(apps, scope, "overloaded", ({ frame }) => {
      if (frame === this.#frame) this.#lose();
    });
    hear(apps, scope, "permissions:changed", ({ application: id, state }) => {
      // A decision that changes is cleared first; the new one follows
      if (id !== application.id || state === "cleared") return;
      // Browsers read what a frame may use only when it loads
      if (this.#frame && this.#frame.allow !== apps.allowOf(id)) this.#open();
    });
    followSecrets(scope, () => this.#follow());
    if (host.isInWindow) open.push(this);
    else open.unshift(this);
    for (const app of open) app.#follow();
    scope.own(() => {
      this.#life.close();
      open.splice(open.indexOf(this), 1);
      for (const app of open) app.#follow();
    });
  }

  /**
   * Whether the frame may be in the page: not while a secret is asked for, nor below the window of another app. The
   * page can't tell when one frame takes the focus from another.
   */
  get #mayStand(): boolean {
    const { id } = this.#host.application;
    return !isSecretAsked() && open.slice(open.indexOf(this)).every((app) => app.#host.application.id === id);
  }

  #follow(): void {
    if (this.#state === "lost" || !this.#site) return;
    if (!this.#mayStand) this.#close();
    // The next step may ask for another secret
    else if (!this.#frame) this.#host.scope.timeout(() => this.#frame || this.#open(), 0);
  }

  get state(): FrameState {
    return this.#state;
  }

  /** Opens a path inside the app. `site` is one of the app's two hosts. */
  open(site: string, path: string): void {
    this.#site = site;
    this.#path = path;
    this.#open();
  }

  /** The page's address has led elsewhere. */
  go(path: string): void {
    this.#path = path;
    if (this.#frame) this.#host.apps.go(this.#frame, path);
  }

  #open(): void {
    const { apps, application, scope } = this.#host;
    if (scope.closed) return;
    this.#close();
    if (!this.#mayStand) return;
    const life = (this.#life = new Scope());
    const frame = document.createElement("iframe");
    try {
      const address = apps.addressOf(this.#site, this.#path);
      frame.sandbox.add("allow-scripts", "allow-same-origin", "allow-forms");
      frame.allow = apps.allowOf(application.id);
      frame.allowFullscreen = true;
      frame.title = application.name;
      life.own(apps.attach(application.id, frame, address));
      frame.src = address;
    } catch {
      return this.#lose();
    }
    this.#frame = frame;
    life.own(() => {
      frame.remove();
      this.#frame = undefined;
    });
    life.listen(frame, "load", () => this.#waitForWord(life), { once: true });
    // Some servers take a request and never answer
    life.timeout(() => void this.#lookForServer(life).catch(() => {}), PATIENCE);
    this.place.append(frame);
  }

  #close(): void {
    this.#life.close();
    this.#become("loading");
  }

  #waitForWord(life: Scope): void {
    life.timeout(() => void this.#lookForServer(life).catch(() => {}), DOUBT);
    life.timeout(() => this.#state === "loading" && this.#become("shown"), PATIENCE);
  }

  /**
   * Where no server answers, browsers show a page of their own in the frame, and don't tell. So the server is asked.
   */
  async #lookForServer(life: Scope): Promise<void> {
    if (this.#state !== "loading") return;
    const { apps, application } = this.#host;
    const problem = await life.wait(
      apps.validateResources({ ...application, scope: this.#site }).then(() => undefined, codeOf),
    );
    if (problem === "import:manifest" && this.#state === "loading") this.#lose();
  }

  #lose(): void {
    this.#life.close();
    this.#become("lost");
  }

  #become(state: FrameState): void {
    if (this.#state === state) return;
    this.#state = state;
    this.#host.changed();
  }
}

/** Adds a listener to the host of mini-apps for as long as the scope lasts. */
export function hear<Key extends keyof HostEvents>(
  apps: AppsHost,
  scope: Scope,
  key: Key,
  listener: (event: HostEvents[Key]) => void,
): void {
  apps.on(key, listener);
  scope.own(() => apps.off(key, listener));
}
