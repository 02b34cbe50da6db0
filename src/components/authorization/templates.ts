/** How signing in looks. */
import type { TemplateData } from "../../frame/screen";
import { html, icon, type Template } from "../../ui/html";

export interface Data {
  readonly stay: boolean;
  readonly fast: boolean;
  readonly maySignUp: boolean;
  /** A secret lies on the device, but can't be read at the moment. */
  readonly isLocked: boolean;
}

export function index({ e, stay, fast, maySignUp, isLocked }: TemplateData<Data, "authorization">) {
  return html`
    <div class="sign-in stack">
      <section class="stack own-account">
        <div class="stack sign-in-words">
          <h1>${e(fast ? "e13026" : "id0")}</h1>
          <p class="note">${e("id1")}</p>
        </div>
        ${isLocked ? html`<p class="notice notice-bad">${icon("lock-simple")}<span>${e("secretLocked")}</span></p>` : ""}
        <!-- Whatever happens to the script, a form of this kind never puts the secret into the address -->
        <form class="stack" method="dialog">
          <input type="text" autocomplete="username" value="user" hidden />
          <div class="field">
            <label class="field-label" for="secret">${e("e13024")}</label>
            <span class="input secret">
              <input
                id="secret"
                type="password"
                autocomplete="current-password"
                autocapitalize="none"
                spellcheck="false"
                aria-describedby="secret-hint"
                required
              />
              <button
                class="icon-button show-secret"
                type="button"
                aria-pressed="false"
                aria-label="${e("showSecret")}"
              >
                ${icon("eye")}
              </button>
            </span>
            <span class="field-hint" id="secret-hint">${e("signinHint")}</span>
          </div>
          <label class="choice">
            <span>${e("e13027")}</span><input class="switch" type="checkbox" role="switch" ?checked=${stay} />
          </label>
          <button class="button button-strong button-wide">${e("signin")}</button>
          <button class="button button-wide pick-file" type="button">${icon("qr-code")}${e("keyFromFile")}</button>
          <input type="file" accept=".txt,.png,.jpg,.jpeg" hidden />
        </form>
        ${fast ? html`<button class="button button-plain" data-go="fast">${e("e13025")}</button>` : ""}
      </section>
      ${
        fast
          ? html`<section class="sign-up-here"></section>`
          : maySignUp
            ? html`
                <section class="stack other-way">
                  <p class="note">${e("orcreate")}</p>
                  <button class="button button-wide" data-go="registration">${e("createnew")}</button>
                </section>
              `
            : ""
      }
    </div>
  `;
}

/** Takes the place of the hint below the field. */
export function problem(text: string): Template {
  return html`<span class="field-error" id="secret-error" role="alert">${icon("warning-circle")}${text}</span>`;
}
