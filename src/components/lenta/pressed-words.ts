/** A press on a post's words opens the post, unless somebody marks them to copy. */
import type { Scope } from "../../base/scope";
import type { Screen } from "../../frame/screen";

/** Milliseconds within which a second click makes a double one, which marks a word. */
const DOUBLE_CLICK = 250;

export class PressedWords {
  readonly #screen: Screen<"lenta">;
  readonly #scope: Scope;
  readonly #openPost: (txid: string) => void;
  #forget = (): void => {};

  constructor(screen: Screen<"lenta">, scope: Scope, openPost: (txid: string) => void) {
    this.#screen = screen;
    this.#scope = scope;
    this.#openPost = openPost;
  }

  press(event: MouseEvent, txid: string): void {
    const { zsdk } = this.#screen;
    const { target, detail } = event;
    this.#forget();
    if (!(target instanceof Element) || !target.closest(".post-text") || target.closest("a, button")) return;
    if (!zsdk.share.get(txid) || detail > 1) return;
    const open = () => {
      if (getSelection()?.isCollapsed === false) return;
      this.#openPost(txid);
    };
    // Only a mouse marks a word by a second click, so only its clicks have to wait. Fingers mark words by resting on
    // them
    const isMouse = event instanceof PointerEvent && event.pointerType === "mouse";
    if (isMouse) this.#forget = this.#scope.timeout(open, DOUBLE_CLICK);
    else open();
  }
}
