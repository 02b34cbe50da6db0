/** Navigation: turns hrefs into screens, keeps the current page, the open windows and the history. */
import type { LoadRecord, Opened } from "./load-record";

export interface Nav {
  readonly api: NavApi;
  readonly get: { href(): string; pathname(): string };
  /** Run with the new href on every change of page and when a window closes. */
  readonly clbks: { readonly history: Map<string, (href: string) => void> };
}

export interface NavApi {
  /** Opens a screen. Fails with a code when it can't; nobody has to listen. */
  load<Id extends string>(record: LoadRecord<Id>): Promise<Opened>;
  /** Like `load`, but an href that begins with "?" only changes the parameters of the current page. */
  go<Id extends string>(record: LoadRecord<Id> & { readonly exclude?: readonly string[] }): Promise<Opened>;
}
