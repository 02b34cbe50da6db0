/** The shape of the catalogues. English is the source of keys; the other languages may lack some and then show English. */
import type { SafeHtml } from "../base/safe-html";
import type { en } from "./en";
import type { enInterface } from "./en-interface";
import type { enPages } from "./en-pages";

/** A text, our own markup (made with `markup`), or a function of one value that gives either. */
export type CatalogueText = string | SafeHtml;

export type English = ReturnType<typeof en> & ReturnType<typeof enInterface> & ReturnType<typeof enPages>;
export type TextKey = keyof English;

/** What a key gives once it has its value: plain text stays text, markup stays markup. */
export type TextOf<Key extends TextKey> = English[Key] extends (value: never) => infer Result
  ? Widened<Result>
  : Widened<English[Key]>;
type Widened<Text> = Text extends string ? string : Text;

/** The value that a key asks for, as a list of one or none. */
export type ValueOf<Key extends TextKey> = English[Key] extends (...value: infer Value) => unknown ? Value : [];

/** A language's texts: each key as English has it, a text for a text and a function for a function. */
export type Catalogue = {
  readonly [Key in TextKey]?: English[Key] extends (value: infer Value) => CatalogueText
    ? (value: Value) => CatalogueText
    : CatalogueText;
};

/** Looks a text up: current language, else English, else the key itself. */
export interface Translate {
  <Key extends TextKey>(key: Key, ...value: ValueOf<Key>): TextOf<Key>;
}
