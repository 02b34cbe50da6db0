/** How people put the parts of a post in order: by dragging them, or with the two buttons that a part's grip offers. */
import type { Scope } from "../../base/scope";
import { rifticker } from "../../page/ticker";
import { arrangement, type PostPart } from "../../payloads/arrangement";

interface Arranged {
  /** The parts in their order, as the post's settings have it. */
  order(): unknown;
  /** Whether the post has this part. */
  has(part: PostPart): boolean;
  change(order: readonly PostPart[]): void;
  draw(): void;
}

export class Arranging {
  readonly #post: Arranged;
  readonly #scope: Scope;
  /** The part whose grip was pressed: it shows buttons that move it up and down. */
  taken: PostPart | undefined;
  #binding: Promise<(list: HTMLElement | null) => void> | undefined;

  constructor(post: Arranged, scope: Scope) {
    this.#post = post;
    this.#scope = scope;
  }

  /** All kinds of parts in their order, also those that the post doesn't have. */
  get parts(): readonly PostPart[] {
    return arrangement(this.#post.order());
  }

  /** The parts that can be moved: those that the post has, if there are at least two. */
  get movable(): readonly PostPart[] {
    const there = this.parts.filter((part) => this.#post.has(part));
    return there.length > 1 ? there : [];
  }

  take(part: PostPart): void {
    this.taken = this.taken === part ? undefined : part;
    this.#post.draw();
  }

  /** Moves a part one step by a button, for keyboards and for hands that can't drag. */
  move(part: PostPart, step: -1 | 1, pressed: HTMLElement): void {
    const { movable } = this;
    const place = movable.indexOf(part) + step;
    if (place < 0 || place >= movable.length) return;
    this.#put(movable.filter((other) => other !== part).toSpliced(place, 0, part));
    // An element that moves in the page loses the focus
    rifticker.add(() => pressed.focus());
  }

  /** Called after each drawing. The code for dragging is loaded once there is something to drag. */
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
