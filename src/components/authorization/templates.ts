/** How signing in looks. */
import type { TemplateData } from "../../frame/screen";
import type { SecretField } from "../../platform/session/secret-field";
import { html, icon, nothing, type Template } from "../../ui/html";

export interface Data {
  readonly stay: boolean;
  readonly fast: boolean;
  /** The screen stands between a press and what that press was for. */
  readonly isForAct: boolean;
  /** A secret lies on the device, but can't be read at the moment. */
  readonly isLocked: boolean;
  readonly field: SecretField;
  /** Somebody signs up in the same place: that has begun, or come so far that nothing else stands beside it. */
  readonly signUp: "signing-up" | "signed-up" | undefined;
  readonly on: Readonly<Record<"submit" | "stay" | "signUp" | "signUpHere", (event: Event) => void>>;
}

export function index(data: TemplateData<Data, "authorization">): Template {
  const { e, fast, field, on } = data;
  return html`
    <div class="whole-page sign-in stack ${data.signUp ?? ""}">
      <section class="stack own-account">
        ${data.isForAct ? html`<p class="notice notice-accent"><span>${e("stateactionDefault")}</span></p>` : nothing}
        <div class="stack sign-in-words">
          <h1>${e("id0")}</h1>
          <p class="note">${e("id1")}</p>
        </div>
        ${data.isLocked ? html`<p class="notice notice-bad">${icon("lock-simple")}<span>${e("secretLocked")}</span></p>` : nothing}
        <!-- Whatever happens to the script, a form of this kind never puts the secret into the address -->
        <form class="stack" method="dialog" @submit=${on.submit}>
          ${field.draw(e("e13024"), e("signinHint"))}
          <label class="choice">
            <span>${e("e13027")}</span
            ><input class="switch" type="checkbox" role="switch" ?checked=${data.stay} @change=${on.stay} />
          </label>
          <button class="button button-strong button-wide">${e("signin")}</button>
          ${field.drawFiles("button button-wide", html`${e("keyFromFile")}`)}
        </form>
        ${
          fast
            ? html`<button class="button button-plain" @click=${on.signUpHere}>
                ${data.signUp ? html`${icon("arrow-left")}${e("id72")}` : e("e13025")}
              </button>`
            : nothing
        }
      </section>
      ${
        fast
          ? html`<section class="sign-up-here"></section>`
          : html`
              <section class="stack other-way">
                <p class="note">${e("orcreate")}</p>
                <button class="button button-wide" @click=${on.signUp}>${e("createnew")}</button>
                <a class="button button-plain" href="help?page=faq&id=signback">${e("e13183")}</a>
              </section>
            `
      }
    </div>
  `;
}
