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
  /** Whose they are. */
  readonly address: string;
  readonly count?: number;
  /** The first two, as a part of the author's page. */
  readonly preview?: boolean;
  /** It waits for a choice. */
  readonly select?: boolean;
  /** The post for which a collection is chosen. */
  readonly addContent?: string;
  /** Told after each loading how many there are: an author's page hides a preview without any. */
  readonly loaded?: (count: number) => void;
}

export interface ChosenCollection {
  /** Empty when the person wants a new one. */
  readonly txid: string;
}
