/**
 * Lists somebody's collections, or asks into which of them a post shall go:
 *
 *     const chosen = await nav.api.ask("collections", { address, select: true, addContent: post.txid });
 */
declare module "../../frame/load-record" {
  interface ScreenData {
    collections: CollectionListOptions;
  }
  interface ScreenAnswers {
    collections: ChosenCollection;
  }
}

export interface CollectionListOptions {
  /** The address of the person whose collections they are. */
  readonly address: string;
  readonly count?: number;
  /** The first two, as a part of the author's page. */
  readonly preview?: boolean;
  /** The opener waits for a choice. */
  readonly select?: boolean;
  /** The post for which a collection is chosen. */
  readonly addContent?: string;
  /** Called after each loading with the number of collections: an author's page hides a preview without any. */
  readonly loaded?: (count: number) => void;
}

export interface ChosenCollection {
  /** Empty when the person wants a new one. */
  readonly txid: string;
}
