/**
 * What lies over a locked page: nothing behind it can be read, heard, found or reached, whatever the page goes on to do. Holds the keypad.
 * A window for calls may stand above it.
 */
import { CodedError, codeOf } from "../../../base/coded-error";
import type { Scope } from "../../../base/scope";
import { waitPromise } from "../../../base/wait";
import type { Application } from "../../../frame/application";
import type { PlayingVideo } from "../../../page/playing-video";
import { focused } from "../../../ui/focus";
import type { PinLock } from "./pinlock";
import "./cover.css";

/** Milliseconds: the keypad's sign that the PIN was right, and the cover's way out; until the next try to get the keypad's code. */
const LEAVING = 500;
const AGAIN = 2000;
const CALLS = "corvellaCalls";

type App = Pick<Application, "actions" | "meta" | "mobile" | "nav" | "shell">;

interface Cover {
  readonly el: HTMLElement;
  readonly scope: Scope;
  /** Ends the keypad. */
  keypad: Scope;
  hasKeypad: boolean;
  /** Keeps it from going. */
  stay?: () => void;
}

export class PinLockScreen {
  readonly #app: App;
  readonly #lock: PinLock;
  readonly #playing: Pick<PlayingVideo, "player">;
  readonly #scope: Scope;
  #cover: Cover | undefined;

  constructor(app: App, lock: PinLock, playing: Pick<PlayingVideo, "player">, scope: Scope) {
    this.#app = app;
    this.#lock = lock;
    this.#playing = playing;
    this.#scope = scope;
  }

  readonly show = (): void => {
    const cover = (this.#cover ??= this.#raise());
    cover.stay?.();
    delete cover.stay;
    cover.el.classList.remove("leaving");
    document.documentElement.classList.add("pinlocked");
    this.liftCall();
    cover.el.focus({ preventScroll: true });
    if (this.#playing.player?.playing) this.#playing.player.pause();
    // It would stand above everything
    if (document.fullscreenElement) void document.exitFullscreen().catch(() => {});
    void this.#loadKeypad(cover);
  };

  readonly hide = (): void => {
    const cover = this.#cover;
    if (!cover || cover.stay) return;
    const remove = () => {
      this.#cover = undefined;
      cover.scope.close();
    };
    document.documentElement.classList.remove("pinlocked");
    if (!cover.hasKeypad) return remove();
    cover.el.classList.add("leaving");
    cover.stay = cover.scope.timeout(remove, LEAVING);
  };

  #raise(): Cover {
    const { actions, meta, mobile, shell } = this.#app;
    const scope = this.#scope.child();
    const before = focused();
    const el = document.createElement("div");
    el.className = "pinlock-cover";
    el.tabIndex = -1;
    scope.own(() => before?.focus({ preventScroll: true }));
    scope.own(() => {
      el.remove();
      document.body.inert = false;
      document.getElementById(CALLS)?.classList.remove("over-pinlock");
    });
    // Beside the body: dialogs that open meanwhile make everything else in the body inert
    document.documentElement.append(el);
    actions.offScroll();
    scope.own(() => actions.onScroll());
    mobile.statusbar.set("pinlock", "theme");
    scope.own(() => mobile.statusbar.set("pinlock", undefined));
    hideTitle(meta.displayName, scope);
    scope.listen(window, "keydown", (event) => this.#guardKeys(event), { capture: true });
    scope.listen(document, "focusin", ({ target }) => this.#guardFocus(el, target), { capture: true });
    if (shell.kind === "phone") {
      const leave = (event: Event) => {
        event.stopImmediatePropagation();
        shell.plugins.background?.moveToBackground?.();
      };
      scope.listen(document, "backbutton", leave, { capture: true });
    }
    return { el, scope, keypad: scope.child(), hasKeypad: false };
  }

  /** Anew each time: one that has just said "right" takes no more digits. */
  async #loadKeypad(cover: Cover): Promise<void> {
    cover.keypad.close();
    const within = cover.scope.child();
    cover.keypad = within;
    const place = document.createElement("div");
    cover.el.replaceChildren(place);
    while (!within.closed) {
      try {
        await this.#app.nav.api.load({ id: "pinlock", el: place, eid: "pinlockscreen", within, essenseData: {} });
        cover.hasKeypad = true;
        return;
      } catch (error) {
        if (codeOf(error) === "closed") return;
        if (!(error instanceof CodedError)) reportError(error);
        await waitPromise(AGAIN);
      }
    }
  }

  /** The application has keys of its own, and none of them is for who can't see it. */
  #guardKeys(event: KeyboardEvent): void {
    if (/^(?:\d|Backspace|Tab)$/.test(event.key) || isInCall(event.target)) return;
    event.stopImmediatePropagation();
    if (event.key === "Escape") event.preventDefault();
  }

  #guardFocus(el: HTMLElement, target: EventTarget | null): void {
    if (!(target instanceof Node) || el.contains(target) || isInCall(target)) return;
    el.focus({ preventScroll: true });
  }

  readonly liftCall = (): void => {
    const { el } = this.#cover ?? {};
    if (!el) return;
    const isShown = this.#lock.callshown;
    const calls = document.getElementById(CALLS);
    // Nothing in a resting page can be pressed; beside a call the page is only hidden
    document.body.inert = !(isShown && calls);
    calls?.classList.toggle("over-pinlock", isShown);
    if (!isShown) el.focus({ preventScroll: true });
  };
}

function isInCall(target: EventTarget | null): boolean {
  return target instanceof Element && target.closest(`#${CALLS}`) !== null;
}

/** The window's title names the page behind, and blinks with news. */
function hideTitle(name: string, scope: Scope): void {
  let behind = document.title;
  const hide = () => {
    if (document.title === name) return;
    behind = document.title;
    document.title = name;
  };
  const changes = new MutationObserver(hide);
  changes.observe(document.head, { childList: true, characterData: true, subtree: true });
  hide();
  scope.own(() => {
    changes.disconnect();
    document.title = behind;
  });
}
