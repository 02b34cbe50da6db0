/** Tells apps what happens in the client: those that want to hear it, and may know. */
import type { AppEvents } from "../frame/app-events";
import type { Permission } from "./action";
import type { AppFrame, Frames } from "./frames";
import type { AppsHere, HostEvents } from "./host-contract";
import { isDecided } from "./permissions-table";

/** The application's events, and those that the host tells by itself. */
interface Told extends AppEvents {
  /** The person has gone elsewhere inside the app. */
  readonly changestate: { readonly route: string };
  readonly permissionchange: HostEvents["permissions:changed"];
}

/** All that apps can hear, and what they need for it. */
const NEEDS: Readonly<Record<keyof Told, readonly Permission[]>> = {
  block: [],
  state: [],
  action: [],
  balance: ["account"],
  locale: [],
  theme: [],
  changestate: [],
  keyboard: [],
  permissionchange: [],
};

export class Telling {
  readonly #here: AppsHere;
  readonly #frames: Frames;

  constructor(here: AppsHere, frames: Frames) {
    this.#here = here;
    this.#frames = frames;
    here.on("permissions:changed", (change) => this.emit("permissionchange", change, change.application));
  }

  /** With an app's id only that one is told. Never fails. */
  emit<Key extends keyof Told>(key: Key, data: Told[Key], application?: string): void {
    for (const frame of this.#frames.all)
      if (application === undefined || frame.id === application) this.#tell(frame, key, data);
  }

  go(element: HTMLIFrameElement, route: string): void {
    for (const frame of this.#frames.all) if (frame.element === element) this.#tell(frame, "changestate", { route });
  }

  #tell<Key extends keyof Told>(frame: AppFrame, key: Key, data: Told[Key]): void {
    const { listener, id } = frame;
    const known = this.#here.data(id);
    if (listener === undefined || !NEEDS[key].every((permission) => isDecided(known, permission))) return;
    try {
      this.#frames.work(frame, () => frame.post({ listener, key, data }));
    } catch {
      // What the app wants back can't travel, such as a port to another window
    }
  }
}
