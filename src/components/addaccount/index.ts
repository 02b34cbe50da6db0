/** Adds an account to those of this device: with its words, its key, or a picture or a file of them. */
import type { LabelKey } from "../../localization/texts";
import { codeOf } from "../../base/coded-error";
import { nModule, notShown } from "../../frame/module";
import type { OpeningOf, Screen, Started, TemplateData } from "../../frame/screen";
import { SecretField } from "../../platform/session/secret-field";
import { html, type Template } from "../../ui/html";
import type { WindowDescriptor } from "../../ui/widgets";
import "../../ui/kit/writing.css";

declare module "../../frame/load-record" {
  interface ScreenAnswers {
    /** The address that was added. */
    addaccount: string;
  }
}

interface Data {
  readonly field: SecretField;
  readonly submit: (event: Event) => void;
}

const PROBLEMS: Readonly<Record<string, LabelKey>> = {
  failedkeypair: "accfailedkeypair",
  hasinthispack: "acchasinthispack",
  hasinanotherpack: "acchasinanotherpack",
  full: "max5acc",
  notkept: "secretNotKept",
};

export default nModule("addaccount", { create: (screen) => new AddAccount(screen), index });

class AddAccount {
  readonly #screen: Screen<"addaccount">;
  readonly #field: SecretField;
  #isAdding = false;
  #show = () => {};

  constructor(screen: Screen<"addaccount">) {
    this.#screen = screen;
    const { e, widgets } = screen;
    this.#field = new SecretField({ e, widgets, show: () => this.#show(), found: () => this.#add() });
  }

  get wnd(): WindowDescriptor {
    const { e } = this.#screen;
    return {
      class: "normalizedmobile",
      header: e("addaccount"),
      buttons: {
        close: { html: e("dcancel"), action: "close" },
        add: { html: e("add"), kind: "strong", fn: () => this.#add() },
      },
    };
  }

  async getdata({ stands }: OpeningOf<"addaccount">): Promise<Data> {
    if (stands === "page") {
      // Only a window has the button that adds the account
      await this.#screen.redirect("accounts");
      throw notShown();
    }
    return this.#data;
  }

  init({ el, scope, draw }: Started<"addaccount", Data>): void {
    this.#show = () => draw(this.#data);
    this.#field.start(el, scope);
    this.#field.focus();
  }

  get #data(): Data {
    return {
      field: this.#field,
      submit: (event) => {
        event.preventDefault();
        void this.#add();
      },
    };
  }

  /** Adds the account. What was typed stays until that is done. */
  async #add(): Promise<void> {
    const { answer, e, sdk } = this.#screen;
    if (this.#isAdding) return;
    this.#isAdding = true;
    this.#field.tell(undefined);
    try {
      answer(await sdk.pool.add(this.#field.value));
    } catch (error) {
      const code = codeOf(error);
      const problem = e(PROBLEMS[code] ?? "errorreload");
      if (code === "failedkeypair") return await this.#field.refuse(problem);
      this.#field.tell(problem);
      this.#field.focus();
    } finally {
      this.#isAdding = false;
    }
  }
}

function index({ e, field, submit }: TemplateData<Data, "addaccount">): Template {
  return html`
    <!-- Whatever happens to the script, a form of this kind never puts the secret into the address -->
    <form class="stack" method="dialog" @submit=${submit}>
      <!-- Enter needs one; the one that people see stands below, in the window -->
      <button hidden></button>
      ${field.draw(e("entermnimo"), e("staysOnDevice"))}
      ${field.drawFiles("drop", html`<strong>${e("keyDrop")}</strong><span class="note">${e("keyDropHint")}</span>`)}
    </form>
  `;
}
