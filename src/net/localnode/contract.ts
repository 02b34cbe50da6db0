/** How the pool's two halves meet: which nodes there are and what they can be believed, and the answers that are made of what they say. */

/** A node of the chain, whoever runs it. */
export interface PoolNode {
  /** Host and port. */
  readonly key: string;
  readonly host: string;
  /** It has answered and agrees with most. Others may be asked only when the person has fixed them. */
  readonly isUsable: boolean;
  /** Grows with how quickly and how often it answers. */
  readonly rating: number;
  /** All that is told of it: what the store keeps and screens show. */
  export(): NodeRecord;
  /**
   * Asks just this node. Fails with a `CodedError`: the node's own code when it has said no, 408 or -1 when nobody knows, with whatever came as the
   * cause. `until`: milliseconds since 1970, after which nothing is sent any more. How it went counts for the node's rating by itself. `callNode` in `calls.ts`
   * reads the answers.
   */
  call(method: string, parameters: readonly unknown[], options?: { readonly until?: number }): Promise<unknown>;
}

/** Host, ports, name, version, height and the rest, in the order in which proxies tell them. */
export interface NodeRecord {
  readonly key: string;
  readonly host: string;
  readonly height: number;
}

/** `poolOfPage` in `pool-of-page.ts` makes the page's. */
export interface NodePool {
  /** Finds nodes, looks at them and goes on doing so until `destroy`. */
  init(): Promise<void>;
  destroy(): void;
  /** The best one now, by its rating; the one that the person has fixed holds. Waits for one, by the clock, no longer than `until`. */
  best(options?: { readonly until?: number }): Promise<PoolNode>;
  /** Different nodes that agree with most, as many as there are up to `most`: each is a voice of its own. The best-rated come first, those that were silent just now last. */
  several(most: number): readonly PoolNode[];
  find(key: string): PoolNode | undefined;
  /** The node that the person wants, by its key; an unknown key or none lets the pool choose. */
  fix(key: string | undefined): void;
  /** What most nodes say; undefined before anybody has answered. `time`: seconds since 1970, running on between answers. */
  readonly common: { readonly height: number; readonly hash: string; readonly time: number } | undefined;
  /** Before somebody goes by the common time: asks for it anew when the device's clock has been set since, or the device has slept. Never fails. */
  learnTime(): Promise<void>;
  /** With each new common height. Answers how to stop. */
  onBlock(hear: (height: number) => void): () => void;
  /** Whether anybody answers at all. */
  readonly works: boolean;
  /** The reports of all nodes by their keys, each with its `node`, and that of the whole pool: for the screens of administration. */
  getnodes(): Readonly<Record<string, { readonly node: NodeRecord }>>;
  info(): object;
}
