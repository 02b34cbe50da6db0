/** How the keypad looks: over a locked page, and in the window of the settings. */
import { face } from "../../cards/person";
import type { TemplateData } from "../../frame/screen";
import type { ShortForm } from "../../records/profiles";
import { html, icon, nothing, type Template } from "../../ui/html";
import type { PinMode } from "./options";

export type Step = "current" | "new" | "repeat" | "done";

export interface Data {
  readonly mode: PinMode;
  readonly steps: readonly Step[];
  readonly step: Step;
  /** The name of the person whose PIN goes when this one is set; usually empty. */
  readonly replaced: string;
  /** The person whose page is locked; missing in the settings. */
  readonly profile: ShortForm | undefined;
  readonly entered: number;
  readonly message: string;
  readonly isWrong: boolean;
  readonly isBusy: boolean;
  readonly isRight: boolean;
  /**
   * While no PIN is taken: the time as people read it, what is left of it from 1 to 0, and the words that screen
   * readers say at its beginning.
   */
  readonly block: { readonly time: string; readonly left: number; readonly announced: string } | undefined;
  /** The key that was last pressed on the keyboard. */
  readonly pressed: string | undefined;
  readonly isTouch: boolean;
  readonly forgot: "closed" | "open" | "ready" | "leaving";
  /** The person has never said that they have the words with which they could sign in again. */
  readonly hasNoWords: boolean;
  readonly timeouts: readonly number[];
  readonly timeout: number;
  readonly on: {
    digit(digit: number): void;
    delete(): void;
    hold(): void;
    release(): void;
    forget(): void;
    remember(): void;
    signOut(): void;
    after(minutes: number): void;
    finish(): void;
    cancel(): void;
  };
}

type Shown = TemplateData<Data, "pinlock">;

const DIGITS = [1, 2, 3, 4, 5, 6, 7, 8, 9];

export function index(data: Shown): Template {
  return data.mode === "unlock" ? lock(data) : settings(data);
}

function lock(data: Shown): Template {
  const { e, profile, block, isRight, forgot, on } = data;
  const isForgetting = forgot !== "closed";
  return html`
    <section
      class="lock"
      role="dialog"
      aria-modal="true"
      aria-labelledby="pinlock-greeting"
      asks-secret
      ?inert=${isForgetting}
    >
      <div class="lock-lights" aria-hidden="true"></div>
      <div class="lock-person">
        ${block ? ring(block) : html`<span class="avatar avatar-large" aria-hidden="true">${profile ? face(profile) : nothing}</span>`}
        <h1 id="pinlock-greeting">${profile?.name ? e("pinlock_welcome", profile.name) : e("pinlock_welcomeanon")}</h1>
        ${block ? nothing : html`<p class="note">${e("pinlock_enter")}</p>`}
      </div>
      ${entry(data)}
      <button class="button button-plain" ?disabled=${isRight} @click=${on.forget}>${e("pinlock_forgot")}</button>
    </section>
    ${isForgetting ? forgotten(data) : nothing}
  `;
}

function settings(data: Shown): Template {
  const { e, steps, step, replaced, block, on } = data;
  const place = steps.indexOf(step);
  return html`
    <div class="pinlock-window" asks-secret>
      <h1>${e("pinlock_title")}</h1>
      ${
        steps.length > 1
          ? html`<ol class="steps" aria-hidden="true">
              ${steps.map((_, at) => html`<li aria-current="${at === place ? "step" : nothing}"></li>`)}
            </ol>`
          : nothing
      }
      ${replaced && step !== "done" ? html`<p class="notice notice-accent">${icon("warning")}<span>${e("pinlock_replaces", replaced)}</span></p>` : nothing}
      ${step === "done" ? done(data) : html`${block ? ring(block) : html`<p role="status">${e(`pinlock_${step}`)}</p>`}${entry(data)}`}
      ${step === "done" ? nothing : html`<p class="note">${e("pinlock_purpose")}</p>`}
      ${
        step === "done"
          ? html`<button class="button button-strong button-wide" @click=${on.finish}>${e("pinlock_done")}</button>`
          : html`<button class="button button-wide" @click=${on.cancel}>${e("dcancel")}</button>`
      }
    </div>
  `;
}

/** The four dots, what is wrong with them, and the keys. */
function entry({ e, entered, isWrong, isBusy, isRight, message, block, pressed, isTouch, on }: Shown): Template {
  if (block)
    return html`
      <p class="lock-message" aria-hidden="true">${e("pinlock_blocked", block.time)}</p>
      <p class="visually-hidden" role="alert">${block.announced}</p>
    `;
  const state = isRight ? "right" : isWrong ? "wrong" : "";
  const key = (name: string) => (pressed === name ? "pressed" : "");
  const digit = (value: number) => html`
    <button class="${key(String(value))}" aria-label="${e("pinlock_digit", value)}" @click=${() => on.digit(value)}>
      ${value}
    </button>
  `;
  // Only in a field screen readers leave the digits of the keyboard to the page
  return html`
    <div
      class="pin ${state}"
      role="textbox"
      tabindex="0"
      aria-label="${e("pinlock_entered", entered)}"
      aria-busy="${isBusy}"
    >
      ${[1, 2, 3, 4].map((place) => html`<span class="${place <= entered || isRight ? "filled" : ""}"></span>`)}
    </div>
    <p class="visually-hidden" role="status">${entered > 0 ? e("pinlock_entered", entered) : nothing}</p>
    <p class="lock-message" role="alert">${message}</p>
    <div class="keypad">
      ${DIGITS.map(digit)}
      <span></span>
      ${digit(0)}
      <button
        class="quiet ${key("Backspace")}"
        aria-label="${e("pinlock_delete")}"
        @click=${on.delete}
        @pointerdown=${on.hold}
        @pointerup=${on.release}
        @pointerleave=${on.release}
        @pointercancel=${on.release}
      >
        ${icon("backspace")}
      </button>
    </div>
    ${isTouch ? nothing : html`<p class="note">${e("pinlock_keyboardhint")}</p>`}
  `;
}

function ring({ time, left }: NonNullable<Data["block"]>): Template {
  return html`<span class="lock-ring" role="timer" style="--left: ${left}">${time}</span>`;
}

function forgotten({ e, forgot, hasNoWords, on }: Shown): Template {
  const closeBeside = ({ target, currentTarget }: Event) => {
    if (target === currentTarget) on.remember();
  };
  const isLeaving = forgot === "leaving";
  return html`
    <div
      class="dialog"
      role="alertdialog"
      aria-modal="true"
      aria-labelledby="pinlock-forgot"
      aria-describedby="pinlock-warning"
      @click=${closeBeside}
    >
      <div class="dialog-panel">
        <h2 id="pinlock-forgot">${e("pinlock_forgot")}</h2>
        <div id="pinlock-warning" class="stack">
          <p>${e("pinlock_forgotwarning")}</p>
          ${hasNoWords ? html`<p class="notice notice-accent">${icon("warning")}<span>${e("removeUnsaved")}</span></p>` : nothing}
        </div>
        <div class="dialog-buttons">
          <button
            class="button button-danger"
            aria-busy="${isLeaving}"
            ?disabled=${forgot === "open"}
            @click=${on.signOut}
          >
            ${e("pinlock_signout")}
          </button>
          <button class="button button-strong" ?disabled=${isLeaving} @click=${on.remember}>${e("dcancel")}</button>
        </div>
      </div>
    </div>
  `;
}

function done({ e, timeouts, timeout, on }: Shown): Template {
  return html`
    <div class="pinlock-done" role="status">
      <div class="success-mark" aria-hidden="true">
        <svg viewBox="0 0 48 48"><path d="m11 25 9 9 17-19" /></svg>
      </div>
      <strong>${e("pinlock_enabled")}</strong>
    </div>
    <fieldset class="field">
      <legend class="field-label">${e("pinlock_lockafter")}</legend>
      <span class="segments">
        ${timeouts.map(
          (minutes) =>
            html`<label class="segment">
              <input
                type="radio"
                name="pinlock-after"
                .checked=${minutes === timeout}
                @change=${() => on.after(minutes)}
              />${e("pinlock_minutes", minutes)}
            </label>`,
        )}
      </span>
    </fieldset>
  `;
}
