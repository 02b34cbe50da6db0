/** Comments and their answers, under posts and mini-apps. */
export interface Comment {
  readonly id: string;
  readonly target: string;
  /** The comment at the top of its thread, and the one it answers; "" for a thread's first. */
  readonly parent: string;
  readonly answered: string;
  readonly author: string;
  readonly time: number;
  /** JSON text. */
  message: string;
  changed: number;
  /** Base units that came with it. */
  readonly donation: number;
  deleted: boolean;
}

export class Comments {
  readonly #all: Comment[] = [];
  readonly #byId = new Map<string, Comment>();
  readonly #byTarget = new Map<string, Comment[]>();
  /** By what they stand under: a post, or a thread's first comment. */
  readonly #levels = new Map<string, Comment[]>();

  add(comment: Comment): void {
    this.#all.push(comment);
    this.#byId.set(comment.id, comment);
    const { target, parent } = comment;
    for (const [lists, key] of [[this.#byTarget, target] as const, [this.#levels, levelOf(target, parent)] as const]) {
      const others = lists.get(key);
      if (others) others.push(comment);
      else lists.set(key, [comment]);
    }
  }

  get(id: string): Comment | undefined {
    return this.#byId.get(id);
  }

  /** One level of a thread, oldest first. */
  level(target: string, parent: string): readonly Comment[] {
    return this.#levels.get(levelOf(target, parent)) ?? [];
  }

  answers(comment: Comment): number {
    return this.level(comment.target, comment.id).filter(({ deleted }) => !deleted).length;
  }

  count(target: string): number {
    return this.of(target).filter(({ deleted }) => !deleted).length;
  }

  last(target: string): Comment | undefined {
    return this.of(target).findLast(({ deleted, parent }) => !deleted && parent === "");
  }

  /** The newest comments that pass the test, newest first, deleted ones among them. */
  latest(count: number, passes: (comment: Comment) => boolean): readonly Comment[] {
    const latest: Comment[] = [];
    for (let index = this.#all.length - 1; index >= 0 && latest.length < count; index -= 1) {
      const comment = this.#all[index];
      if (comment && passes(comment)) latest.push(comment);
    }
    return latest;
  }

  of(target: string): readonly Comment[] {
    return this.#byTarget.get(target) ?? [];
  }
}

function levelOf(target: string, parent: string): string {
  return `${target} ${parent}`;
}
