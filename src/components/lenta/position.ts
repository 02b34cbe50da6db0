/**
 * The reader's place as the address's parameter `fx` says it: the post after which to go on, and the chain's height
 * then.
 */
import { hexDecode, hexEncode } from "../../base/hex-text";
import type { Screen } from "../../frame/screen";
import type { Paging } from "./paging";

/** Pixels from the top of the page. Somebody who is nearer to it has no place worth keeping. */
const NEAR_TOP = 1000;

/**
 * The language in which this page has written or first read each position. A feed in another language has other posts,
 * and begins at its top.
 */
const languages = new Map<string, string>();

export interface Position {
  readonly block: number;
  readonly b: string;
}

export function writePosition({ block, b }: Position): string {
  return hexEncode(JSON.stringify({ block, b, fp: "" }));
}

/** Answers nothing if the value is made up, or belongs to another language. */
export function readPosition(fx: string | undefined, language: string): Position | undefined {
  if (!fx) return undefined;
  const own = languages.get(fx) ?? language;
  languages.set(fx, own);
  if (own !== language) return undefined;
  try {
    const { block, b } = JSON.parse(hexDecode(fx)) as { readonly block?: unknown; readonly b?: unknown };
    return typeof b === "string" && b !== "" ? { block: Number(block) || 0, b } : undefined;
  } catch {
    return undefined;
  }
}

/** Keeps the reader's place in the address, so that a reload or a shared link leads there. */
export class AddressPosition {
  readonly #screen: Screen<"lenta">;
  readonly #paging: Paging;
  #isSet: boolean;
  #isNearTop = true;

  /** `isSet`: the address has a position already. */
  constructor(screen: Screen<"lenta">, paging: Paging, isSet: boolean) {
    this.#screen = screen;
    this.#paging = paging;
    this.#isSet = isSet;
  }

  /** Called when a page has come that goes on after the post `b`. */
  write(b: string | undefined): void {
    const { height: block, isFollowedPart } = this.#paging.state;
    if (!b || isFollowedPart) return;
    // Posts are loaded ahead: at the top the reader has passed none of them yet
    if (this.#isNearTop) return this.follow(0);
    const fx = writePosition({ block, b });
    languages.set(fx, this.#screen.localization.key);
    this.#screen.nav.api.history.addParameters({ fx }, { replaceState: true });
    this.#isSet = true;
  }

  follow(scrolled: number): void {
    this.#isNearTop = scrolled < NEAR_TOP;
    if (!this.#isSet || scrolled >= NEAR_TOP || this.#paging.position || this.#paging.loading) return;
    this.#isSet = false;
    this.#screen.nav.api.history.removeParameters("fx", { replaceState: true });
  }

  /** The feed begins anew, without the posts that the address names. */
  clear(): void {
    this.#screen.nav.api.history.removeParameters(["v", "s", "fx"], { replaceState: true });
    this.#isSet = false;
  }
}
