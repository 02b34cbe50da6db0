/**
 * The bar over a feed behind which new posts wait. They aren't put into the feed at once, so that nothing moves what
 * somebody is reading.
 */
import type { Scope } from "../../base/scope";
import type { Screen } from "../../frame/screen";
import type { Counter } from "../../platform/feeds/new-materials";
import { draw } from "../../ui/insert";
import { isSearch, typeOf, type FeedMode, type FeedOptions } from "./options";
import { newPosts } from "./templates";

/** Posts that are announced within so many milliseconds after the feed has begun are taken to stand in it already. */
const OWN = 45_000;

/** Which of the counters tells of a feed's posts; some feeds have none. */
export function counterOf(options: FeedOptions, mode: FeedMode): Counter | undefined {
  const { author, second, openapi, txids } = options;
  if (author || second || openapi || txids || isSearch(options)) return undefined;
  if (mode === "sub") return "sub";
  const type = typeOf(options);
  if (mode !== false || type === "audio") return undefined;
  return type ?? "common";
}

export class NewPosts {
  readonly #screen: Screen<"lenta">;
  readonly #el: HTMLElement;
  readonly #counter: Counter | undefined;
  #begun = Date.now();
  /** How many posts were announced within that time. */
  #early = 0;
  #count = 0;

  constructor(screen: Screen<"lenta">, el: HTMLElement, counter: Counter | undefined) {
    this.#screen = screen;
    this.#el = el;
    this.#counter = counter;
  }

  get isCounted(): boolean {
    return this.#counter !== undefined;
  }

  /** `isOld`: the reader comes back to a feed as they left it. What waited behind its bar then still does. */
  follow(scope: Scope, isOld: boolean): void {
    const { newmaterials } = this.#screen.sdk;
    const counter = this.#counter;
    if (!counter) return;
    const waiting = newmaterials.storage[counter] ?? 0;
    if (!isOld) newmaterials.see(counter);
    else if (waiting > 0) this.show(waiting);
    scope.hear(newmaterials.clbks.update, (counts) => {
      const count = counts[counter] ?? 0;
      if (Date.now() - this.#begun < OWN) this.#early = count;
      else if (count > this.#early) this.show(count - this.#early);
    });
  }

  /** Shows the bar with the number of new posts; with 0 it offers the latest posts without a number. */
  show(count: number): void {
    const { e, sdk } = this.#screen;
    const button = this.#el.querySelector("button");
    if (!button) return;
    this.#count = Math.max(this.#count, count);
    const { categories } = sdk;
    const hasTopics =
      this.#counter !== undefined &&
      this.#counter !== "sub" &&
      categories.gettags().length + categories.gettagsexcluded().length > 0;
    draw(button, newPosts(e, this.#count, hasTopics));
    this.#el.hidden = false;
  }

  /** Hides the bar: the feed begins anew, and has all new posts. */
  clear(): void {
    this.#begun = Date.now();
    this.#early = 0;
    this.#count = 0;
    this.#el.hidden = true;
    if (this.#counter) this.#screen.sdk.newmaterials.see(this.#counter);
  }
}
