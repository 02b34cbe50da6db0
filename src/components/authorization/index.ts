/**
 * Opens an existing account on this device. The secret is typed or pasted, read from the picture of a QR code or from a key file; the
 * user object tells what it is.
 */
import type { UserState } from "../../frame/screen";
import { nModule, notShown } from "../../frame/module";
import type { OpeningOf, Screen, Started } from "../../frame/screen";
import { element } from "../../ui/html";
import { index, problem, type Data } from "./templates";
import { readSecret } from "./reading";
import "../../ui/kit/fields.css";
import "./index.css";

declare module "../../frame/load-record" {
  interface ScreenData {
    authorization: SignInOptions;
  }
  interface ScreenAnswers {
    authorization: true;
  }
}

export interface SignInOptions {
  /** Where to go afterwards; "_this" stays where the person is. */
  readonly successHref?: string;
  /** Signing up and in from one window. */
  readonly fast?: boolean;
}

export default nModule("authorization", { create: (screen) => new SignIn(screen), index });

class SignIn {
  readonly #screen: Screen<"authorization">;
  #options: SignInOptions = {};

  constructor(screen: Screen<"authorization">) {
    this.#screen = screen;
  }

  get wnd() {
    const { e } = this.#screen;
    return { class: "normalizedmobile", noButtons: true, label: e(this.#isFast ? "e13026" : "id0") };
  }

  get #maySignUp(): boolean {
    return !this.#screen.app.map.registration.missing;
  }

  get #isFast(): boolean {
    return this.#options.fast === true && this.#maySignUp;
  }

  async getdata({ state, essenseData }: OpeningOf<"authorization">): Promise<Data> {
    this.#options = essenseData;
    if (state === 1) {
      await this.#screen.redirect("index");
      throw notShown();
    }
    const { stay, trouble } = this.#screen.user;
    return { stay: stay === 1, fast: this.#isFast, maySignUp: this.#maySignUp, isLocked: trouble === "locked" };
  }

  init({ el, scope, wnd }: Started<"authorization">): void {
    const { user, widgets, e } = this.#screen;
    const [form] = el.getElementsByTagName("form");
    const field = el.querySelector<HTMLInputElement>(".secret input");
    const eye = el.querySelector<HTMLButtonElement>(".show-secret");
    const stays = el.querySelector<HTMLInputElement>("input.switch");
    if (!form || !field || !eye || !stays) return;

    const submit = () => void this.#signIn(field, stays.checked, wnd !== undefined);
    scope.listen(form, "submit", (event) => {
      event.preventDefault();
      submit();
    });
    scope.listen(stays, "change", () => user.setstay(stays.checked));
    scope.listen(field, "input", () => showProblem(field));
    scope.listen(eye, "click", () => {
      const isHidden = field.type === "password";
      field.type = isHidden ? "text" : "password";
      eye.ariaPressed = String(isHidden);
      field.focus();
      // Another kind of field puts the caret to its start
      scope.timeout(() => field.setSelectionRange(field.value.length, field.value.length), 10);
    });

    const take = async (file: File | undefined): Promise<void> => {
      if (!file) return;
      const secret = await readSecret(file).catch(() => undefined);
      if (scope.closed) return;
      if (secret) {
        field.value = secret;
        submit();
      } else widgets.sitemessage(e("filedamaged"));
    };
    const files = el.querySelector<HTMLInputElement>("input[type=file]");
    if (files) {
      scope.listen(files, "change", () => {
        void take(files.files?.[0]);
        files.value = "";
      });
      const [pick] = el.getElementsByClassName("pick-file");
      if (pick) scope.listen(pick, "click", () => files.click());
    }
    scope.listen(el, "dragover", (event) => event.preventDefault());
    scope.listen(el, "drop", (event) => {
      event.preventDefault();
      void take(event.dataTransfer?.files[0]);
    });
    scope.listen(el, "click", ({ target }) => {
      const button = target instanceof Element && target.closest("[data-go]");
      if (button) this.#signUp(el, button.getAttribute("data-go") === "fast");
    });
    const wizard = el.querySelector<HTMLElement>(".sign-up-here");
    if (wizard) void this.#embedSignUp(wizard).catch(() => {});
  }

  async #embedSignUp(wizard: HTMLElement): Promise<void> {
    const { nav, answer } = this.#screen;
    const welcomepart = () => wizard.closest(".sign-in")?.classList.add("signed-up");
    const options = { ...this.#options, inauth: true, welcomepart };
    if (await nav.api.ask("registration", options, { el: wizard })) answer(true);
  }

  async #signIn(field: HTMLInputElement, stays: boolean, isWindow: boolean): Promise<void> {
    const { user, widgets, e, sdk, app, answer } = this.#screen;
    showProblem(field);
    user.setstay(stays);
    widgets.globalpreloader(true);
    let state: UserState;
    try {
      state = await user.signin(field.value.trim());
    } finally {
      widgets.globalpreloader(false);
    }
    if (state === 0) {
      showProblem(field, e("e13028"));
      field.focus();
      return;
    }
    if (!(await user.isSecretKept())) widgets.sitemessage(e("secretNotKept"), { delay: "inf" });
    sdk.registrations.remove();
    const href = this.#options.successHref ?? (isWindow ? undefined : this.#next());
    const startOver = async (): Promise<true> => {
      await app.reload(href && href !== "_this" ? { href } : { current: true });
      return true;
    };
    // Starting over closes every window, and whoever asked can go on only when the page stands again
    if (isWindow) answer(Promise.resolve().then(startOver));
    else await startOver();
  }

  /** Back to where the person was, or on with an account that isn't ready. */
  #next(): string {
    const { user, sdk, errors } = this.#screen;
    if (!user.validate()) return errors.connection() ? "userpage?id=test" : "registration";
    const { redirect = "index" } = sdk.registrations;
    sdk.registrations.redirect = undefined;
    return redirect;
  }

  /** The same place goes on with the other way. */
  #signUp(el: HTMLElement, isHere: boolean): void {
    const { nav, answer } = this.#screen;
    if (isHere) return void el.querySelector(".sign-in")?.classList.toggle("signing-up");
    const { api } = nav;
    if (el.closest(".wnd")) answer(api.ask("registration", this.#options).catch(() => undefined));
    else void api.load({ id: "registration", essenseData: this.#options, history: true }).catch(() => {});
  }
}

/** Under the field until somebody types; without a text what stands there goes. */
function showProblem(field: HTMLInputElement, text?: string): void {
  const place = field.closest(".field");
  place?.querySelector(".field-error")?.remove();
  if (text) place?.append(element(problem(text)));
  field.ariaInvalid = text ? "true" : null;
  field.setAttribute("aria-describedby", text ? "secret-error" : "secret-hint");
}
