/** A press on a post's words opens the post, unless somebody marks them to copy. */
import type { Scope } from "../../base/scope";
import type { Screen } from "../../frame/screen";

/** Milliseconds within which a second click makes a double one, which marks a word. */
const DOUBLE_CLICK = 250;

export class PressedWords {
  readonly #screen: Screen<"lenta">;
  readonly #scope: Scope;
  #forget = (): void => {};

  constructor(screen: Screen<"lenta">, scope: Scope) {
    this.#screen = screen;
    this.#scope = scope;
  }

  press(event: MouseEvent, txid: string): void {
    const { nav, zsdk } = this.#screen;
    const { target, detail } = event;
    this.#forget();
    if (!(target instanceof Element) || !target.closest(".post-text") || target.closest("a, button")) return;
    if (!zsdk.share.get(txid) || detail > 1) return;
    const open = () => {
      if (getSelection()?.isCollapsed === false) return;
      void nav.api.load({ href: `post?s=${txid}`, history: true }).catch(() => {});
    };
    // Fingers mark words by resting on them
    const isMouse = event instanceof PointerEvent && event.pointerType === "mouse";
    if (isMouse) this.#forget = this.#scope.timeout(open, DOUBLE_CLICK);
    else open();
  }
}
