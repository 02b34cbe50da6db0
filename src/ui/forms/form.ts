/**
 * Fields together: what was written into them, what it means, and how they look. A screen names its fields, shows them in its template
 * and asks for their values:
 *
 *     readonly #form = new Form(this.#screen.e, () => ({
 *       reciever: line({ label: e("wsreciever"), required: true }),
 *       amount: amount({ label: e("wsamount"), most: this.#balance, required: true }),
 *       message: line({ label: e("wdmessage"), most: 80 }),
 *     }), { draw: () => this.#draw() });
 *
 *     html`<form @submit=${this.#form.submit(({ reciever, amount }) => …)}>${this.#form.draw()}<button>…</button></form>`
 *
 * The fields are asked for anew each time, so bounds, choices and captions are always those of the moment; they may depend on what was
 * written into others. What somebody has written outlives every drawing; fields that nobody has touched follow their `value`.
 */
import type { Translate } from "../../localization/texts";
import { html, type Template } from "../html";
import { problemOf, said, shownWords, type Entry, type Field } from "./field";
import "../kit/fields.css";
import "./fields.css";

export type Fields = Readonly<Record<string, Field<unknown>>>;
export type ValuesOf<Of extends Fields> = {
  readonly [Key in keyof Of]: Of[Key] extends Field<infer Value> ? Value : never;
};

/** What was written, by the names of the fields. Those that nobody has touched are missing. */
export type Entries = Readonly<Record<string, Entry>>;

export interface FormHost<Key> {
  /** Shows the form anew, after every letter. */
  draw(): void;
  /** A choice was made, or a field was left with other words than before. */
  changed?(key: Key): void;
}

/** How often a field looks whether the press that took the person away has ended. */
const PRESS = 50;
let forms = 0;

export class Form<Of extends Fields> {
  readonly #e: Translate;
  readonly #describe: (entries: Entries) => Of;
  readonly #host: FormHost<keyof Of & string>;
  readonly #id = `form${++forms}`;
  #entries: Entries;
  /** What the controls held when they were drawn last. */
  readonly #seen = new Map<string, string>();
  readonly #unsaid = new Set<string>();

  /** `entries` are those that were kept of an earlier form. */
  constructor(
    e: Translate,
    fields: (entries: Entries) => Of,
    host: FormHost<keyof Of & string>,
    entries: Entries = {},
  ) {
    this.#e = e;
    this.#describe = fields;
    this.#host = host;
    this.#entries = entries;
  }

  /** Whatever was written, as plain data. Secrets are among it: a form that asks for them keeps nothing. */
  get entries(): Entries {
    return this.#entries;
  }

  /** What the fields mean now. Words that mean nothing give the value of an empty field; only `check` tells whether all is right. */
  get values(): ValuesOf<Of> {
    const values = Object.entries(this.#describe(this.#entries)).map(([key, field]) => [
      key,
      field.read(this.#entry(key, field)).value,
    ]);
    return Object.fromEntries(values) as ValuesOf<Of>;
  }

  /** The screen itself writes into fields. */
  set(values: Partial<ValuesOf<Of>>): void {
    const fields = this.#describe(this.#entries);
    const entries = Object.entries(values).map(([key, value]) => [key, fields[key]?.write(value)]);
    this.#entries = { ...this.#entries, ...(Object.fromEntries(entries) as Record<string, Entry>) };
    this.#host.draw();
  }

  /** Forgets what was written, in all fields or in those named. */
  clear(...keys: readonly (keyof Of & string)[]): void {
    const left = Object.entries(this.#entries).filter(([key]) => keys.length > 0 && !keys.includes(key));
    this.#entries = Object.fromEntries(left);
    this.#host.draw();
  }

  /** Where people write, while the field is drawn: to give it the focus, or an emoji. */
  control(key: keyof Of & string): HTMLElement | undefined {
    return document.getElementById(this.#idOf(key)) ?? undefined;
  }

  /** All fields below each other, or only those named. */
  draw(...keys: readonly (keyof Of & string)[]): Template {
    const fields = Object.entries(this.#describe(this.#entries)).filter(
      ([key]) => keys.length === 0 || keys.includes(key),
    );
    return html`${fields.map(([key, field]) => this.#draw(key, field))}`;
  }

  /**
   * The values, if they can be taken as they stand. Otherwise the first field that is wrong says why and gets the person's attention. So
   * does one that holds something else than it showed: nobody sends an amount that they haven't seen. All fields, or only those named.
   */
  check(...keys: readonly (keyof Of & string)[]): ValuesOf<Of> | undefined {
    for (const [key, field] of Object.entries(this.#describe(this.#entries))) {
      if (keys.length > 0 && !keys.includes(key)) continue;
      const before = this.#entry(key, field);
      const entry = { ...before, writing: false, left: true };
      const { words, changed } = shownWords(field, entry);
      const seen = this.#seen.get(key);
      // Does the field hold something else than people have seen in it? Words that are still being written may become
      // tidy, as long as they mean the same
      const isNews = seen !== words && (changed !== undefined || (seen !== undefined && !before.writing));
      if (!isNews && problemOf(field, entry) === undefined) continue;
      // Noted here, too, because the screen may not draw the field at the moment
      this.#seen.set(key, words);
      this.#put(key, entry);
      this.#tell(key);
      document.getElementById(this.#idOf(key))?.focus();
      return undefined;
    }
    for (const key of this.#unsaid) this.#leave(key);
    return this.values;
  }

  /** For `@submit`: goes on with the values once they are right. */
  submit(next: (values: ValuesOf<Of>) => void): (event: Event) => void {
    return (event) => {
      event.preventDefault();
      const values = this.check();
      if (values) next(values);
    };
  }

  #draw(key: string, field: Field<unknown>): Template {
    const present = () => this.#entry(key, field);
    const entry = present();
    const { words, changed } = shownWords(field, entry);
    this.#seen.set(key, words);
    const problem = entry.left || field.read(entry).isUrgent ? problemOf(field, entry) : undefined;
    return field.draw({
      id: this.#idOf(key),
      e: this.#e,
      get entry() {
        return present();
      },
      words,
      problem: problem && said(problem, this.#e),
      changed: changed && said(changed, this.#e),
      type: (event) => this.#type(key, field, event),
      put: (change) => this.#put(key, { ...this.#entry(key, field), ...change }),
      choose: (change) => {
        this.#unsaid.add(key);
        this.#put(key, { ...this.#entry(key, field), ...change, writing: false, left: true });
        this.#tell(key);
      },
      leave: ({ currentTarget, relatedTarget }) => {
        const isInside =
          currentTarget instanceof Node && relatedTarget instanceof Node && currentTarget.contains(relatedTarget);
        if (!isInside) this.#leaveAfterPress(key);
      },
    });
  }

  #type(key: string, field: Field<unknown>, event: Event): void {
    const control = event.target as HTMLInputElement | HTMLTextAreaElement;
    const isComposing = event instanceof InputEvent && event.isComposing;
    const entry = this.#entry(key, field);
    // Whether the point was written as a comma is only known while somebody presses keys, not after pasting
    const isByKey = event instanceof InputEvent && /^(?:insertText|delete)/.test(event.inputType);
    let hadComma = isByKey && entry.hadComma === true;
    // Changing what a keyboard is still composing would write it twice
    if (!isComposing) {
      const end = control.selectionStart ?? control.value.length;
      const isPressed = event instanceof InputEvent && event.inputType === "insertText";
      const mask = field.mask ?? String;
      let before = control.value.slice(0, end);
      const after = control.value.slice(end);
      if (isPressed && field.pressed) ({ before, hadComma } = field.pressed({ before, after, hadComma }));
      const words = mask(before + after);
      if (words !== control.value) {
        control.value = words;
        const caret = mask(before).length;
        control.setSelectionRange(caret, caret);
      }
    }
    this.#unsaid.add(key);
    this.#put(key, { ...entry, words: control.value, chosen: undefined, writing: true, hadComma });
  }

  /**
   * What a field says when it is left may move what stands below it. A press on a button there has to end first, or it would miss the
   * button.
   */
  #leaveAfterPress(key: string): void {
    const leave = () => {
      const control = document.getElementById(this.#idOf(key));
      if (!control || control === document.activeElement) return;
      if (document.querySelector(":active")) setTimeout(leave, PRESS);
      else this.#leave(key);
    };
    setTimeout(leave);
  }

  #leave(key: string): void {
    const entry = this.#entries[key];
    // A field that was only passed by has nothing to say yet
    if (!entry?.writing) return;
    this.#put(key, { ...entry, writing: false, left: true });
    this.#tell(key);
  }

  #tell(key: string): void {
    if (this.#unsaid.delete(key)) this.#host.changed?.(key);
  }

  #put(key: string, entry: Entry): void {
    this.#entries = { ...this.#entries, [key]: entry };
    this.#host.draw();
  }

  #entry(key: string, field: Field<unknown>): Entry {
    return this.#entries[key] ?? field.write();
  }

  #idOf(key: string): string {
    return `${this.#id}-${key}`;
  }
}
