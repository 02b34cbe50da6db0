/** Tells services what other tabs change in the device's storage, each about its own key. */
import type { Scope } from "../../base/scope";

declare module "../../frame/services" {
  interface PlatformSdk {
    readonly syncStorage: SyncStorage;
  }
}

type Change = "create" | "change" | "delete";
type Listener = (event: StorageEvent) => void;

export class SyncStorage {
  readonly eventListeners = new Map<string, Map<Change, Listener>>();
  #isListening = false;

  /** One listener for each change of a key; a later one takes its place. */
  on(change: Change, key: string, listener: Listener): void {
    const listeners = this.eventListeners.get(key) ?? new Map<Change, Listener>();
    this.eventListeners.set(key, listeners.set(change, listener));
  }

  off(change: Change, key: string): void {
    const listeners = this.eventListeners.get(key);
    listeners?.delete(change);
    if (listeners?.size === 0) this.eventListeners.delete(key);
  }

  /** Begins to listen, once for the whole life of the page. */
  init(scope: Scope): void {
    if (this.#isListening) return;
    this.#isListening = true;
    scope.listen(window, "storage", (event) => {
      const change = event.oldValue === null ? "create" : event.newValue === null ? "delete" : "change";
      this.eventListeners.get(event.key ?? "")?.get(change)?.(event);
    });
  }
}
