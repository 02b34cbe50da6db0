/**
 * Opens an existing account on this device. The secret is typed or pasted, read from the picture of a QR code or from a key file; the
 * user object tells what it is.
 */
import type { UserState } from "../../frame/screen";
import { nModule, notShown } from "../../frame/module";
import type { OpeningOf, Screen, Started } from "../../frame/screen";
import { rifticker } from "../../page/ticker";
import type { SignInOptions } from "./options";
import { index, type Data } from "./templates";
import { readSecret } from "./reading";
import "../../ui/kit/fields.css";
import "./index.css";

export default nModule("authorization", { create: (screen) => new SignIn(screen), index });

class SignIn {
  readonly #screen: Screen<"authorization">;
  #options: SignInOptions = {};
  #isWindow = false;
  #field: HTMLInputElement | undefined;
  #stays: HTMLInputElement | undefined;
  #problem: string | undefined;
  #isReadable = false;
  #signUp: Data["signUp"];
  #show = () => {};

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
    this.#problem = undefined;
    this.#isReadable = false;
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
      maySignUp: this.#maySignUp,
      isLocked: trouble === "locked",
      problem: this.#problem,
      isReadable: this.#isReadable,
      signUp: this.#signUp,
      on: this.#on,
    };
  }

  init({ el, scope, wnd, draw }: Started<"authorization", Data>): void {
    this.#show = () => draw(this.#data);
    this.#isWindow = wnd !== undefined;
    this.#field = el.querySelector<HTMLInputElement>("#secret") ?? undefined;
    this.#stays = el.querySelector<HTMLInputElement>(".switch") ?? undefined;
    scope.listen(el, "dragover", (event) => event.preventDefault());
    scope.listen(el, "drop", (event) => {
      event.preventDefault();
      void this.#take(event.dataTransfer?.files[0]);
    });
    const wizard = el.querySelector<HTMLElement>(".sign-up-here");
    if (wizard) void this.#embedSignUp(wizard).catch(() => {});
  }

  readonly #on: Data["on"] = {
    type: () => this.#tell(undefined),
    submit: (event) => {
      event.preventDefault();
      void this.#signIn();
    },
    stay: ({ currentTarget }) => this.#screen.user.setstay((currentTarget as HTMLInputElement).checked),
    read: () => {
      this.#isReadable = !this.#isReadable;
      this.#show();
      this.#goToField();
    },
    chooseFile: ({ currentTarget }) =>
      (currentTarget as HTMLElement).closest("form")?.querySelector<HTMLElement>("[type=file]")?.click(),
    takeFile: ({ currentTarget }) => {
      const files = currentTarget as HTMLInputElement;
      void this.#take(files.files?.[0]);
      files.value = "";
    },
    signUpHere: () => {
      this.#signUp = this.#signUp ? undefined : "signing-up";
      this.#show();
    },
    // The same place goes on with the other way
    signUp: () => {
      const { nav, answer } = this.#screen;
      const { api } = nav;
      if (this.#isWindow) answer(api.ask("registration", this.#options).catch(() => undefined));
      else void api.load({ id: "registration", essenseData: this.#options, history: true }).catch(() => {});
    },
  };

  /** From a file of the person's. */
  async #take(file: File | undefined): Promise<void> {
    const field = this.#field;
    if (!file || !field) return;
    const secret = await readSecret(file).catch(() => undefined);
    if (!field.isConnected) return;
    if (!secret) return void this.#screen.widgets.sitemessage(this.#screen.e("filedamaged"));
    field.value = secret;
    await this.#signIn();
  }

  /** What is wrong with the secret, until somebody types. */
  #tell(problem: string | undefined): void {
    if (this.#problem === problem) return;
    this.#problem = problem;
    this.#show();
  }

  /** Once the screen is drawn. */
  #goToField(): void {
    rifticker.add(() => {
      const field = this.#field;
      field?.focus();
      // Another kind of field puts the caret to its start
      field?.setSelectionRange(field.value.length, field.value.length);
    });
  }

  async #embedSignUp(wizard: HTMLElement): Promise<void> {
    const welcomepart = () => {
      this.#signUp = "signed-up";
      this.#show();
    };
    const options = { ...this.#options, inauth: true, welcomepart };
    if (await this.#screen.nav.api.ask("registration", options, { el: wizard })) this.#screen.answer(true);
  }

  async #signIn(): Promise<void> {
    const { user, widgets, e, sdk, app, answer } = this.#screen;
    this.#tell(undefined);
    // Whatever the device remembers, the switch that they see holds
    user.setstay(this.#stays?.checked === true);
    widgets.globalpreloader(true);
    let state: UserState;
    try {
      state = await user.signin(this.#field?.value.trim() ?? "");
    } catch (error) {
      if (user.getstate() === 1) throw error;
      // What reads keys is loaded only now, and that needs a connection
      return this.#tell(e("e13230"));
    } finally {
      widgets.globalpreloader(false);
    }
    if (state === 0) {
      this.#tell(e("e13028"));
      this.#goToField();
      return;
    }
    if (!(await user.isSecretKept())) widgets.sitemessage(e("secretNotKept"), { delay: "inf" });
    sdk.registrations.remove();
    const href = this.#options.successHref ?? (this.#isWindow ? undefined : this.#next());
    const startOver = async (): Promise<true> => {
      await app.reload(href && href !== "_this" ? { href } : { current: true });
      return true;
    };
    // Starting over closes every window, and whoever asked can go on only when the page stands again
    if (this.#isWindow) answer(Promise.resolve().then(startOver));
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
}
