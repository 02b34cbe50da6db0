/** How the pool's two halves meet: which nodes there are and what they can be believed, and the answers that are made of what they say. */
import type { CodedError } from "../../base/coded-error";

/** A node of the chain, whoever runs it. */
export interface PoolNode {
  /** Host and port. */
  readonly key: string;
  /**
   * Asks just this node. Fails with a `CodedError`: the node's own code when it has said no, 408 or -1 when nobody knows, with whatever came as the
   * cause. `until`: milliseconds since 1970, after which nothing is sent any more.
   */
  call(method: string, parameters: readonly unknown[], options?: { readonly until?: number }): Promise<unknown>;
}

export interface NodePool {
  /** Finds nodes, looks at them and goes on doing so until `destroy`. */
  init(): Promise<void>;
  destroy(): void;
  /** The best one now, by its rating; the one that the person has fixed holds. Waits for one, by the clock, no longer than `until`. */
  best(options?: { readonly until?: number }): Promise<PoolNode>;
  /** Different nodes that agree with most, as many as there are up to `most`: each is a voice of its own. */
  several(most: number): readonly PoolNode[];
  find(key: string): PoolNode | undefined;
  /** How a call went: ratings follow it. */
  rate(node: PoolNode, milliseconds: number, failure?: CodedError): void;
  /** What most nodes say; undefined before anybody has answered. */
  readonly common: { readonly height: number; readonly hash: string; readonly time: number } | undefined;
  /** With each new common height. Answers how to stop. */
  onBlock(hear: (height: number) => void): () => void;
  /** Whether anybody answers at all. */
  readonly works: boolean;
}
