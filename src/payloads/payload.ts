/**
 * What every act of a person has in common on its way to the chain. An act is a payload: fields that check what is put into
 * them, a text whose digest the transaction signs, a short record for the node and a long one for the queue.
 */
import type { Shown } from "./shown";

export type RecordOf = Readonly<Record<string, unknown>>;

export interface Payload {
  /** Key of its kind everywhere: in the queue, in texts, in stored records. */
  readonly type: string;
  /** The code of the first rule that is broken. */
  validation(): string | undefined;
  /** The node's record; `extended` gives the one that the queue keeps, from which `import` makes the payload again. */
  export(extended?: boolean): RecordOf;
  import(record: RecordOf): void;
  /** What the signature covers. Without it the payload is a plain payment. */
  serialize?(): string;
  /** The kind of act in the transaction's data output, where it isn't the payload's `type`. */
  typeop?(): string;
  /** More text for the transaction's data output. */
  opreturn?(): string;
  /** How it is shown while it is on its way, where that differs from the payload itself. */
  alias?(txid?: string): Shown;
  /** Which of the account's limits it counts towards. */
  ustate?(): string;
  /** Pictures still have to be uploaded. */
  checkloaded?(): boolean;
  uploadImages?(upload: Upload): Promise<void>;
  /** Whether the act may be sent now. Videos wait until their server is ready. */
  canSend?(ready: Readiness): Promise<boolean>;
}

/** Takes a picture as a data address and answers where it is now. */
export type Upload = (image: string) => Promise<string>;
/** Whether a video server has finished with a video. */
export type Readiness = (url: string) => Promise<boolean>;

/** The word that names the act in its transaction and towards the node. */
export function tagOf(payload: Payload): string {
  return payload.typeop?.() ?? payload.type;
}

export function isPending(image: string): boolean {
  return image.includes("data:image");
}

/** Puts addresses in the place of pictures that are still data. What fails stays data, and the act waits. */
export function uploadAll(images: readonly string[], upload: Upload): Promise<string[]> {
  return Promise.all(
    images.map((image) => (isPending(image) ? upload(image).catch(() => image) : Promise.resolve(image))),
  );
}
