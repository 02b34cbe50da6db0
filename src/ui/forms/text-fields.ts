/** Fields for words: a line, a text, a nickname, an address of some kind, a secret. */
import { live } from "lit-html/directives/live.js";
import { pstranslit } from "../../base/letters";
import { passwordStrength } from "../../base/password-strength";
import { html, icon, nothing, type Template } from "../html";
import { describedBy, framed, type About, type Box, type Field, type Message, type Read } from "./field";

export interface TextOptions extends About<string> {
  /** How many characters there may be. What is too long stays, so that its writer can shorten it. */
  readonly most?: number;
  /** What goes beyond `most` can't even be typed, because whoever gets the words would cut it off. */
  readonly isStrict?: boolean;
  readonly autocomplete?: string;
  /** At the control's end, in its frame: a unit, a button. */
  readonly end?: Template;
}

interface LineKind {
  readonly type?: "email" | "url" | "tel";
  /** Characters that can't stand in the line. */
  readonly without?: RegExp;
  readonly wrong?: (value: string) => Message | undefined;
  readonly mask?: (words: string) => string;
}

/** One line of any words. Acts on the chain part their fields with "|". */
export function line(about: TextOptions, { type, without = /\|/u, wrong, mask }: LineKind = {}): Field<string> {
  return {
    about,
    write: (value = about.value ?? "") => ({ words: value }),
    read({ words }): Read<string> {
      const value = (mask?.(words) ?? words).trim();
      const sign = without.exec(value)?.[0];
      const problem: Message | undefined = sign ? (e) => e("fieldSign", sign) : value ? wrong?.(value) : undefined;
      return { value, problem, ...(mask && { tidy: value }), ...tooLong(value, about) };
    },
    ...(mask && { mask }),
    draw: (box) => {
      const control = html`<input
        class=${about.end ? nothing : "input"}
        id=${box.id}
        type=${type ?? "text"}
        .value=${live(box.words)}
        placeholder=${about.placeholder ?? nothing}
        autocomplete=${about.autocomplete ?? "off"}
        autocapitalize=${type ? "none" : nothing}
        maxlength=${strictly(about)}
        aria-required=${about.required ? "true" : nothing}
        aria-invalid=${box.problem === undefined ? nothing : "true"}
        aria-describedby=${describedBy(about, box)}
        ?disabled=${about.disabled}
        ?readonly=${about.isFixed}
        @input=${box.type}
        @compositionend=${box.type}
      />`;
      const framedControl = about.end ? html`<span class="input">${control}${about.end}</span>` : control;
      return framed(about, box, framedControl, counter(about, box));
    },
  };
}

/** Whether the words look like an e-mail address. */
export const isEmail = (words: string): boolean => /^[^\s@]+@[^\s@.]+(?:\.[^\s@.]+)+$/.test(words);

export function email(about: TextOptions): Field<string> {
  const wrong = (value: string): Message | undefined => (isEmail(value) ? undefined : (e) => e("fieldEmail"));
  return line({ autocomplete: "email", ...about }, { type: "email", wrong });
}

/** The address of a page; who leaves out the scheme means https. */
export function link(about: TextOptions): Field<string> {
  const plain = line(about, {
    type: "url",
    wrong: (value) => (isWebAddress(value) ? undefined : (e) => e("fieldLink")),
  });
  return {
    ...plain,
    read(entry) {
      const words = entry.words.trim();
      const isBare = words !== "" && !/^[a-z][a-z\d+.-]*:/i.test(words) && isWebAddress(`https://${words}`);
      const tidy = isBare ? `https://${words}` : words;
      return { ...plain.read({ words: tidy }), tidy };
    },
  };
}

/** Numbers of every country. */
export function phone(about: TextOptions): Field<string> {
  const wrong = (value: string): Message | undefined =>
    /^\+?[\d\s()./-]+$/.test(value) && value.replace(/\D/g, "").length > 4 ? undefined : (e) => e("fieldPhone");
  return line({ autocomplete: "tel", ...about }, { type: "tel", wrong });
}

/** A name on the chain. Cyrillic letters become Latin ones while they are written. */
export function nickname(about: TextOptions): Field<string> {
  const wrong = (value: string): Message | undefined => (/^\w*$/.test(value) ? undefined : (e) => e("fieldNickname"));
  return line({ autocomplete: "nickname", ...about }, { without: /(?!)/u, wrong, mask: pstranslit });
}

/** Several lines. */
export function text(about: TextOptions): Field<string> {
  return {
    about,
    write: (value = about.value ?? "") => ({ words: value }),
    read: ({ words }) => ({ value: words, ...tooLong(words, about) }),
    draw: (box) =>
      framed(
        about,
        box,
        html`<textarea
          class="input"
          id=${box.id}
          dir="auto"
          .value=${live(box.words)}
          placeholder=${about.placeholder ?? nothing}
          aria-required=${about.required ? "true" : nothing}
          aria-invalid=${box.problem === undefined ? nothing : "true"}
          aria-describedby=${describedBy(about, box)}
          ?disabled=${about.disabled}
          ?readonly=${about.isFixed}
          @input=${box.type}
          @compositionend=${box.type}
        ></textarea>`,
        counter(about, box),
      ),
  };
}

export interface SecretOptions extends TextOptions {
  /** A password that is being thought up: the field says how strong it is. */
  readonly isNew?: boolean;
}

/** A password or a key, covered until its writer wants to see it. It is nothing to keep as a draft. */
export function secret(about: SecretOptions): Field<string> {
  return {
    about,
    write: (value = about.value ?? "") => ({ words: value }),
    read: ({ words }) => ({ value: words, ...tooLong(words, about) }),
    draw: (box) => {
      const isOpen = box.entry.open === true;
      return framed(
        about,
        box,
        html`<span class="input" asks-secret>
            <input
              id=${box.id}
              type=${isOpen ? "text" : "password"}
              .value=${live(box.words)}
              placeholder=${about.placeholder ?? nothing}
              autocomplete=${about.autocomplete ?? "off"}
              autocapitalize="none"
              spellcheck="false"
              aria-required=${about.required ? "true" : nothing}
              aria-invalid=${box.problem === undefined ? nothing : "true"}
              aria-describedby=${describedBy(about, box)}
              ?disabled=${about.disabled}
              ?readonly=${about.isFixed}
              @input=${box.type}
            />
            <button
              class="icon-button"
              type="button"
              aria-pressed=${String(isOpen)}
              aria-label=${box.e("fieldShow")}
              ?disabled=${about.disabled}
              @click=${() => box.put({ open: !isOpen })}
            >
              ${icon(isOpen ? "eye-slash" : "eye")}
            </button> </span
          >${about.isNew ? strengthOf(box) : nothing}`,
      );
    },
  };
}

const STRENGTHS = {
  simple: "fieldStrengthSimple",
  medium: "fieldStrengthMedium",
  strong: "fieldStrengthStrong",
  super: "fieldStrengthSuper",
} as const;

/** The place for it is always there, so nothing moves with the first letter. */
function strengthOf({ e, words }: Box): Template {
  const strength = passwordStrength(words);
  return html`<span class="field-strength ${strength ?? ""}" role="status">
    ${strength ? e(STRENGTHS[strength]) : nothing}
  </span>`;
}

function tooLong(value: string, { most }: TextOptions): Pick<Read<string>, "problem" | "isUrgent"> {
  return most !== undefined && value.length > most ? { problem: (e) => e("fieldLong", most), isUrgent: true } : {};
}

export function strictly({ isStrict, most }: TextOptions): number | typeof nothing {
  return isStrict && most !== undefined ? most : nothing;
}

/** Only for the eye: who hears the page is told when it is too much. */
export function counter({ most }: TextOptions, { words }: Box): Template | string {
  if (most === undefined) return "";
  return html`<span class="note push number" aria-hidden="true">${words.length}/${most}</span>`;
}

function isWebAddress(words: string): boolean {
  if (!/^https?:\/\//i.test(words) || /\s/.test(words)) return false;
  return URL.canParse(words) && /\.|^localhost$|:/.test(new URL(words).hostname);
}
