/**
 * What a typed field is: a caption, what its words mean, and how it looks. The kinds of fields stand beside this file; screens put them
 * into a `Form`.
 */
import type { Translate } from "../../localization/texts";
import { html, icon, nothing, type Content, type Template } from "../html";

/** A sentence for the person at the field: finished words, or one of the catalogue. */
export type Message = string | ((e: Translate) => string);

/** What a form remembers of a field. Plain data: a screen may keep it as a draft. */
export interface Entry {
  /** Exactly what somebody wrote. */
  readonly words: string;
  /** The value behind words that were chosen from a list. */
  readonly chosen?: string | undefined;
  /** Somebody is writing; until they leave the field their words are left alone. */
  readonly writing?: boolean;
  /** The person has left the field or wanted to go on; from then on it says what is wrong. */
  readonly left?: boolean;
  /** The point in a number was written as a comma. */
  readonly hadComma?: boolean;
  /** Secrets that are shown. */
  readonly open?: boolean;
  /** The marked suggestion while the list is open. */
  readonly marked?: number | undefined;
}

export interface Read<Value> {
  /** Always one that may be used: numbers lie within their bounds. */
  readonly value: Value;
  /** Why the words mean no value. */
  readonly problem?: Message | undefined;
  /** Said while the person is still writing. */
  readonly isUrgent?: boolean;
  /** What the field shows once the person has left it. The words themselves are kept, for bounds may still change. */
  readonly tidy?: string;
  /** Said when `tidy` means something else than what was written. */
  readonly changed?: Message | undefined;
}

/** What stands around the caret after a key was pressed. */
export interface Pressed {
  readonly before: string;
  readonly after: string;
  readonly hadComma: boolean;
}

/** What every kind of field may say about itself. */
export interface About<Value> {
  readonly label: string;
  readonly hint?: Content;
  readonly placeholder?: string;
  /** Stands in the field until somebody writes into it. */
  readonly value?: Value;
  /** Empty, 0 and off are not enough. */
  readonly required?: boolean;
  readonly disabled?: boolean;
  /** Words that stand can't be changed just now, as while they are being sent. Unlike a disabled field it keeps the focus. */
  readonly isFixed?: boolean;
  /** The screen's own rule for a value that is right otherwise. Answers what is wrong with it. */
  check?(value: Value): Message | undefined;
}

export interface Field<Value> {
  readonly about: About<Value>;
  /** What is said when a required field is empty. */
  readonly missing?: Message;
  /** The entry that stands for a value; without one for the value at the start. */
  write(value?: Value): Entry;
  read(entry: Entry): Read<Value>;
  /** Changes words while they are written. What stands before the caret has to become the same as it becomes in the whole text. */
  mask?(words: string): string;
  /** Changes what stands before the caret when a key was pressed. It stays as long as it was. */
  pressed?(words: Pressed): Pick<Pressed, "before" | "hadComma">;
  draw(box: Box): Template;
}

/** What a field's template gets from its form. */
export interface Box {
  readonly id: string;
  readonly e: Translate;
  /** As it is now. The screen draws once a frame, and several keys may be pressed before that. */
  readonly entry: Entry;
  /** What stands in the control. */
  readonly words: string;
  /** What is wrong, when it is time to say so. */
  readonly problem: string | undefined;
  /** What the field has changed by itself. */
  readonly changed: string | undefined;
  /** Takes over what somebody writes into a control. */
  readonly type: (event: Event) => void;
  /** Remembers something about the field. */
  readonly put: (change: Partial<Entry>) => void;
  /** The same for a choice, which counts at once. */
  readonly choose: (change: Partial<Entry>) => void;
  readonly leave: (event: FocusEvent) => void;
}

export function said(message: Message, e: Translate): string {
  return typeof message === "string" ? message : message(e);
}

/** Why a field can't be taken as it stands. */
export function problemOf<Value>(field: Field<Value>, entry: Entry): Message | undefined {
  const { value, problem } = field.read(entry);
  if (problem !== undefined) return problem;
  const isEmpty = !value || (Array.isArray(value) && value.length === 0);
  if (isEmpty && field.about.required) return field.missing ?? ((e) => e("fieldMissing"));
  return isEmpty ? undefined : field.about.check?.(value);
}

/** What the field shows: the words as they are written, or what has become of them, with a reason if that is something else. */
export function shownWords<Value>(field: Field<Value>, entry: Entry): Pick<Read<Value>, "changed"> & { words: string } {
  if (entry.writing) return { words: entry.words };
  const { tidy = entry.words, changed } = field.read(entry);
  return { words: tidy, changed };
}

/** Caption, control and one line below: what is wrong, what was changed, or the hint. */
export function framed(about: About<unknown>, box: Box, control: Template, beside: Template | string = ""): Template {
  return html`
    <div class="field" @focusout=${box.leave}>
      <label class="field-label row" for=${box.id}>${about.label}${beside}</label>
      ${control}${below(about, box)}
    </div>
  `;
}

/** The same for several controls that are one field. */
export function framedGroup(about: About<unknown>, box: Box, controls: Template): Template {
  return html`
    <fieldset
      class="field"
      aria-describedby=${describedBy(about, box)}
      @focusout=${box.leave}
      ?disabled=${about.disabled}
    >
      <legend class="field-label">${about.label}</legend>
      ${controls}${below(about, box)}
    </fieldset>
  `;
}

export function below({ hint }: About<unknown>, { id, problem, changed }: Box): Template | typeof nothing {
  if (problem !== undefined)
    return html`<span class="field-error" id="${id}-note" role="alert">${icon("warning-circle")}${problem}</span>`;
  if (changed !== undefined)
    return html`<span class="field-changed" id="${id}-note" role="alert">${icon("info")}${changed}</span>`;
  return hint === undefined ? nothing : html`<span class="field-hint" id="${id}-note">${hint}</span>`;
}

/** For `aria-describedby`. */
export function describedBy({ hint }: About<unknown>, { id, problem, changed }: Box): string | typeof nothing {
  return problem === undefined && changed === undefined && hint === undefined ? nothing : `${id}-note`;
}
