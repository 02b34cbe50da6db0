/** The shape of the catalogues. English is the source of keys; the other languages may lack some and then show English. */
import type { SafeHtml } from "../base/safe-html";

/** A text, our own markup (made with `markup`), or a function of one value that gives either. */
export type CatalogueText = string | SafeHtml;

/** All English texts. Each file in the folders of `en/` adds its own, so that a new file needs no line elsewhere. */
export interface English {}
export type TextKey = keyof English;

/** A key that gives plain words without asking for a value: the label of a button, the name of a setting. */
export type LabelKey = { [Key in TextKey]: English[Key] extends string ? Key : never }[TextKey];

/** What a key gives once it has its value: plain text stays text, markup stays markup. */
export type TextOf<Key extends TextKey> = English[Key] extends (value: never) => infer Result
  ? Widened<Result>
  : Widened<English[Key]>;
type Widened<Text> = Text extends string ? string : Text;

/** The value that a key asks for, as a list of one or none. */
export type ValueOf<Key extends TextKey> = English[Key] extends (...value: infer Value) => unknown ? Value : [];

/** Texts of a language: each key as English has it, a text for a text and a function for a function. */
export type Catalogue = {
  readonly [Key in TextKey]?: English[Key] extends (value: infer Value) => CatalogueText
    ? (value: Value) => CatalogueText
    : CatalogueText;
};

/** Looks a text up: current language, else English, else the key itself. */
export interface Translate {
  <Key extends TextKey>(key: Key, ...value: ValueOf<Key>): TextOf<Key>;
}
