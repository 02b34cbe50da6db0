/** What a collection is opened with: as a page, in a window, embedded, or as a small card. */
declare module "../../frame/load-record" {
  interface ScreenData {
    collection: CollectionOptions;
  }
}

export interface CollectionOptions {
  /** Its id; without it the address names the collection. */
  readonly txid?: string;
  /** Part of another screen or site: nothing can be done with it. */
  readonly openapi?: boolean;
  /** Only a card without the publications. */
  readonly preview?: boolean;
  /** The card opens the collection's page. */
  readonly openonclick?: boolean;
  readonly comments?: "no" | "last" | "all";
  readonly fullscreenvideo?: boolean;
  readonly jury?: boolean;
  /** Asks a node again. */
  readonly refresh?: boolean;
}
