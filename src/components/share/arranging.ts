/** How people put the parts of a post in order: by dragging them, or with the two buttons that a part's grip offers. */
import type { Scope } from "../../base/scope";
import { rifticker } from "../../page/ticker";
import { arrangement, type PostPart } from "../../payloads/arrangement";

interface Arranged {
  /** As the post has it. */
  order(): unknown;
  /** Whether there is anything of it. */
  has(part: PostPart): boolean;
  change(order: readonly PostPart[]): void;
  draw(): void;
}

export class Arranging {
  readonly #post: Arranged;
  readonly #scope: Scope;
  /** Its grip was pressed: it shows up and down. */
  taken: PostPart | undefined;
  #binding: Promise<(list: HTMLElement | null) => void> | undefined;

  constructor(post: Arranged, scope: Scope) {
    this.#post = post;
    this.#scope = scope;
  }

  /** All, in their order. */
  get parts(): readonly PostPart[] {
    return arrangement(this.#post.order());
  }

  /** Those that can be moved: an only one can't. */
  get movable(): readonly PostPart[] {
    const there = this.parts.filter((part) => this.#post.has(part));
    return there.length > 1 ? there : [];
  }

  take(part: PostPart): void {
    this.taken = this.taken === part ? undefined : part;
    this.#post.draw();
  }

  /** A step up or down, for keys and for hands that can't drag. */
  move(part: PostPart, step: -1 | 1, pressed: HTMLElement): void {
    const { movable } = this;
    const place = movable.indexOf(part) + step;
    if (place < 0 || place >= movable.length) return;
    this.#put(movable.filter((other) => other !== part).toSpliced(place, 0, part));
    // What moves in the page loses the focus
    rifticker.add(() => pressed.focus());
  }

  /** After each drawing. What drags comes only for posts with something to drag. */
  drawn(el: HTMLElement | undefined): void {
    if (this.movable.length === 0 && !this.#binding) return;
    this.#binding ??= import("../../ui/sorting").then(({ sortable }) =>
      sortable(this.#scope, (order) => this.#put(order), { cards: ".write-movable", grip: ".write-grip" }),
    );
    this.#binding.then(
      (bind) => bind(el?.querySelector<HTMLElement>(".write-parts") ?? null),
      // The next drawing tries again
      () => (this.#binding = undefined),
    );
  }

  /** Parts that aren't there keep their places. */
  #put(order: readonly string[]): void {
    const moved = arrangement(order).filter((part) => order.includes(part));
    const rest = [...moved];
    this.#post.change(this.parts.map((part) => (moved.includes(part) ? (rest.shift() ?? part) : part)));
  }
}
