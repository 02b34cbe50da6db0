/**
 * The field for the words or the key that open an account: typed or pasted, or taken from a picture or a file that is chosen or dropped.
 * Signing in and adding an account have one. What is typed never becomes an attribute or a part of an address.
 */
import { MD5 } from "../../base/fingerprints";
import type { Scope } from "../../base/scope";
import type { Translate } from "../../localization/texts";
import { rifticker } from "../../page/ticker";
import { html, icon, nothing, type Template } from "../../ui/html";
import type { Widgets } from "../../ui/widgets";
import { readSecret } from "./secret-file";
import "../../ui/kit/fields.css";

interface SecretHost {
  readonly e: Translate;
  readonly widgets: Pick<Widgets, "sitemessage">;
  /** Draws the screen anew. */
  readonly show: () => void;
  /** A file had a secret, which stands in the field now. */
  readonly found: () => unknown;
}

export class SecretField {
  readonly #host: SecretHost;
  #input: HTMLInputElement | undefined;
  /** Stands there in clear letters. */
  #isReadable = false;
  /** What was wrong with it; takes the place of the hint. */
  #problem: string | undefined;

  constructor(host: SecretHost) {
    this.#host = host;
  }

  /** Once the screen stands, which takes files wherever they are dropped. */
  start(el: HTMLElement, scope: Scope): void {
    this.#input = el.querySelector<HTMLInputElement>(".secret > input") ?? undefined;
    scope.listen(el, "dragover", (event) => event.preventDefault());
    scope.listen(el, "drop", (event) => {
      event.preventDefault();
      void this.#take(event.dataTransfer?.files[0]);
    });
  }

  /**
   * Between words on paper there is more room than one blank, before them stand numbers, and people type all that; copied words bring marks
   * that nobody sees. Nor do capital letters mean anything there, as they do in keys.
   */
  get value(): string {
    const typed = this.#input?.value.split(/[\s,]+/) ?? [];
    const parts = typed.map((part) => part.replace(/\p{Cf}/gu, "")).filter(Boolean);
    if (parts.length < 3) return parts.join(" ");
    const words = parts.map((part) => part.replace(/^[^\p{L}\p{M}]+|[^\p{L}\p{M}]+$/gu, ""));
    return words.filter(Boolean).join(" ").toLowerCase();
  }

  /** What is wrong, until somebody types. */
  tell(problem: string | undefined): void {
    if (this.#problem === problem) return;
    this.#problem = problem;
    this.#host.show();
  }

  /** It opens no account: names the word that can't be right, or else says what is given. */
  async refuse(problem: string): Promise<void> {
    const { unknownWord } = await import("../../chain/bip39");
    const word = unknownWord(this.value);
    this.tell(word ? this.#host.e("unknownWord", word) : problem);
    this.focus();
  }

  /** Once the screen is drawn. */
  focus(): void {
    rifticker.add(() => {
      const input = this.#input;
      input?.focus();
      // Another kind of field puts the caret to its start
      input?.setSelectionRange(input.value.length, input.value.length);
    });
  }

  draw(label: string, hint: string): Template {
    const { e } = this.#host;
    const problem = this.#problem;
    return html`
      <input type="text" autocomplete="username" hidden />
      <div class="field">
        <label class="field-label" for="secret">${label}</label>
        <span class="input secret" asks-secret>
          <input
            id="secret"
            type="${this.#isReadable ? "text" : "password"}"
            autocomplete="current-password"
            autocapitalize="none"
            autocorrect="off"
            spellcheck="false"
            aria-describedby="${problem ? "secret-error" : "secret-hint"}"
            aria-invalid="${problem ? "true" : nothing}"
            required
            @input=${this.#typed}
          />
          <button
            class="icon-button"
            type="button"
            aria-pressed="${this.#isReadable}"
            aria-label="${e("showSecret")}"
            @click=${this.#read}
          >
            ${icon("eye")}
          </button>
        </span>
        <span class="field-hint" id="secret-hint">${hint}</span>
        ${
          problem
            ? html`<span class="field-error" id="secret-error" role="alert">${icon("warning-circle")}${problem}</span>`
            : nothing
        }
      </div>
    `;
  }

  /** What opens the choice of a file. */
  drawFiles(look: string, words: Template): Template {
    return html`
      <button class="${look}" type="button" @click=${choose}>${icon("qr-code")}${words}</button>
      <input type="file" accept=".txt,.png,.jpg,.jpeg" hidden @change=${this.#takeChosen} />
    `;
  }

  readonly #typed = () => {
    this.#name();
    this.tell(undefined);
  };

  /**
   * Browsers offer to keep the secret, and keep one for each name: so each account's secret needs a name of its own. It is made of the
   * secret's letters, as nobody knows the account yet.
   */
  #name(): void {
    const before = this.#input?.form?.querySelector<HTMLInputElement>("[autocomplete=username]");
    // What the browser has filled in has a name already. Chromium before 110 knows the older word alone, all others know both
    if (!before || this.#input?.matches(":-webkit-autofill")) return;
    // Browsers add the name to what somebody chooses from their list. A new field would make them fill in the last secret again
    if (!this.value) return void (before.value = "");
    // In a field that they have filled once, browsers go by the name that it had then
    const name = before.cloneNode() as HTMLInputElement;
    name.value = `user ${MD5(this.value).slice(0, 6)}`;
    before.replaceWith(name);
  }

  readonly #read = () => {
    this.#isReadable = !this.#isReadable;
    this.#host.show();
    this.focus();
  };

  readonly #takeChosen = ({ currentTarget }: Event) => {
    const files = currentTarget as HTMLInputElement;
    void this.#take(files.files?.[0]);
    files.value = "";
  };

  async #take(file: File | undefined): Promise<void> {
    const input = this.#input;
    if (!file || !input) return;
    const secret = await readSecret(file).catch(() => undefined);
    if (!input.isConnected) return;
    const { e, found, widgets } = this.#host;
    if (!secret) return void widgets.sitemessage(e("filedamaged"));
    input.value = secret;
    this.#name();
    await found();
  }
}

function choose({ currentTarget }: Event): void {
  (currentTarget as HTMLElement).parentElement?.querySelector<HTMLElement>("[type=file]")?.click();
}
