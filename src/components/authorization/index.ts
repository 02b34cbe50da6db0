/**
 * Opens an existing account on this device. The secret is typed or pasted, read from the picture of a QR code or from a
 * key file; the user object tells what it is.
 */
import type { UserState } from "../../frame/screen";
import { nModule, notShown } from "../../frame/module";
import type { OpeningOf, Screen, Started } from "../../frame/screen";
import { SecretField } from "../../platform/session/secret-field";
import type { SignInOptions } from "./options";
import { index, type Data } from "./templates";
import "./index.css";
import "../../ui/kit/choices.css";

export default nModule("authorization", { create: (screen) => new SignIn(screen), index });

class SignIn {
  readonly #screen: Screen<"authorization">;
  #options: SignInOptions = {};
  #isWindow = false;
  #field: SecretField;
  #stays: HTMLInputElement | undefined;
  #signUp: Data["signUp"];
  #show = () => {};

  constructor(screen: Screen<"authorization">) {
    this.#screen = screen;
    this.#field = this.#emptyField();
  }

  get wnd() {
    const { e } = this.#screen;
    return { class: "normalizedmobile", noButtons: true, label: e(this.#isFast ? "e13026" : "id0") };
  }

  get #isFast(): boolean {
    return this.#options.fast === true;
  }

  async getdata({ state, essenseData }: OpeningOf<"authorization">): Promise<Data> {
    this.#options = essenseData;
    this.#field = this.#emptyField();
    this.#signUp = undefined;
    if (state === 1) {
      await this.#screen.redirect("index");
      throw notShown();
    }
    return this.#data;
  }

  get #data(): Data {
    const { stay, trouble } = this.#screen.user;
    return {
      stay: stay === 1,
      fast: this.#isFast,
      isForAct: this.#options.isForAct === true,
      isLocked: trouble === "locked",
      field: this.#field,
      signUp: this.#signUp,
      on: this.#on,
    };
  }

  init({ el, scope, wnd, draw }: Started<"authorization", Data>): void {
    this.#show = () => draw(this.#data);
    this.#isWindow = wnd !== undefined;
    this.#field.start(el, scope);
    this.#stays = el.querySelector<HTMLInputElement>(".switch") ?? undefined;
    const wizard = el.querySelector<HTMLElement>(".sign-up-here");
    if (wizard) void this.#embedSignUp(wizard).catch(() => {});
  }

  readonly #on: Data["on"] = {
    submit: (event) => {
      event.preventDefault();
      void this.#signIn();
    },
    stay: ({ currentTarget }) => this.#screen.user.setstay((currentTarget as HTMLInputElement).checked),
    signUpHere: () => {
      this.#signUp = this.#signUp ? undefined : "signing-up";
      this.#show();
    },
    // Signing up takes the place of this screen
    signUp: () => {
      const { nav, answer } = this.#screen;
      const { api } = nav;
      if (this.#isWindow) answer(api.ask("registration", this.#options).catch(() => undefined));
      else void api.load({ id: "registration", essenseData: this.#options, history: true }).catch(() => {});
    },
  };

  #emptyField(): SecretField {
    const { e, widgets } = this.#screen;
    return new SecretField({ e, widgets, show: () => this.#show(), found: () => this.#signIn() });
  }

  async #embedSignUp(wizard: HTMLElement): Promise<void> {
    const welcomepart = () => {
      this.#signUp = "signed-up";
      this.#show();
    };
    const options = { ...this.#options, inauth: true, welcomepart };
    const { answer, app, nav } = this.#screen;
    if (!(await nav.api.ask("registration", options, { el: wizard }))) return;
    // The page was drawn for a visitor. Starting over closes this window, too, so it answers first
    answer(Promise.resolve().then(() => app.reload({ current: true }).then(() => true as const)));
  }

  async #signIn(): Promise<void> {
    const { user, widgets, e, sdk, app, answer } = this.#screen;
    this.#field.tell(undefined);
    // The switch that people see counts, whatever the device remembers
    user.setstay(this.#stays?.checked === true);
    widgets.globalpreloader(true);
    let state: UserState;
    try {
      state = await user.signin(this.#field.value);
    } catch (error) {
      if (user.getstate() === 1) throw error;
      // The code that reads keys is loaded only now, and that needs a connection
      return this.#field.tell(e("e13230"));
    } finally {
      widgets.globalpreloader(false);
    }
    if (state === 0) {
      return this.#field.refuse(e("e13028"));
    }
    if (!(await user.isSecretKept()))
      widgets.sitemessage(e("secretNotKept"), { delay: "inf", action: { text: e("ok") } });
    sdk.registrations.remove();
    const href = this.#options.successHref ?? (this.#isWindow ? undefined : this.#next());
    const startOver = async (): Promise<true> => {
      await app.reload(href && href !== "_this" ? { href } : { current: true });
      return true;
    };
    // Starting over closes every window. Whoever asked for the sign-in can go on only when the page stands again
    if (this.#isWindow) answer(Promise.resolve().then(startOver));
    else await startOver();
  }

  /**
   * Where to go after signing in: back to where the person was, or to where an account is finished that isn't ready.
   */
  #next(): string {
    const { user, sdk, errors } = this.#screen;
    if (!user.validate()) return errors.connection() ? "userpage?id=test" : "registration";
    const { redirect = "index" } = sdk.registrations;
    sdk.registrations.redirect = undefined;
    return redirect;
  }
}
