/**
 * The editor of collections. It is opened by `sdk.collections.opennewcollectionwindow`, which knows whether the same
 * collection is being changed already.
 */
declare module "../../frame/load-record" {
  interface ScreenData {
    newcollection: CollectionEditorOptions;
  }
  interface ScreenHandles {
    newcollection: CollectionEditorHandle;
  }
}

export interface CollectionEditorOptions {
  /** The collection that is changed; a new one without it. */
  readonly txid?: string;
  /** Id of a post that comes first in it. */
  readonly addContent?: string;
}

export interface CollectionEditorHandle {
  /** Opens the minimized window again. */
  show(): void;
  /** Puts a post first. */
  addcontent(txid: string): void;
}
