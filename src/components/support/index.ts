/** Writes to the makers: a question, or a request for coins by people who can't act without them or who make videos. */
import { codeOf } from "../../base/coded-error";
import { Scope } from "../../base/scope";
import { nModule } from "../../frame/module";
import type { OpeningOf, Screen, Started, TemplateData } from "../../frame/screen";
import type { Translate } from "../../localization/texts";
import { copycleartext } from "../../page/clipboard";
import { record, text as textOf } from "../../payloads/reading";
import { LETTERS } from "../../platform/posts/letter-drafts";
import { Manuscript } from "../../platform/posts/manuscript";
import { Form } from "../../ui/forms/form";
import { isEmail, line, text } from "../../ui/forms/text-fields";
import { html, icon, nothing, type Template } from "../../ui/html";
import type { WindowDescriptor } from "../../ui/widgets";
import type { LetterOptions } from "./options";
import "../../ui/kit/money.css";
import "./index.css";

type Letter = "common" | "videoblogger";
type Key = "link1" | "link2" | "link3" | "info" | "email";

const LINKS = ["link1", "link2", "link3"] as const;
/** The fields of each form, in their order. Any other name gives the common one. */
const FORMS: Readonly<Record<string, readonly Key[]>> = {
  videoblogger: [...LINKS, "info", "email"],
  common: ["email", "info"],
  // These two explain first what the writer can do without an answer
  balance: ["email"],
  registration: ["email"],
};
const ANY = { without: /(?!)/u };

interface Data {
  readonly isPage: boolean;
  readonly letter: Letter;
  readonly template: string;
  readonly fields: readonly Template[];
  readonly isBusy: boolean;
  readonly problem: string;
  readonly on: { send(event: Event): void; copy(): void };
}

export default nModule("support", { create: (screen) => new Support(screen), index });

class Support {
  readonly #screen: Screen<"support">;
  #opening: LetterOptions = {};
  #isPage = false;
  #problem = "";
  #scope = new Scope();
  #manuscript: Manuscript | undefined;
  #form: LetterForm;
  #draw = () => {};

  constructor(screen: Screen<"support">) {
    this.#screen = screen;
    this.#form = this.#makeForm();
  }

  get wnd(): WindowDescriptor {
    const header = this.#screen.e(`${this.#letter}Request_caption`);
    return { class: "supportwnd normalizedmobile", header, noButtons: true };
  }

  async getdata({ essenseData, parameters, scope, stands }: OpeningOf<"support">): Promise<Data> {
    // Links may name the form, too
    const { template = parameters["template"] } = essenseData;
    this.#opening = { ...essenseData, ...(template && { template }) };
    this.#isPage = stands === "page";
    this.#problem = "";
    this.#scope = scope;
    this.#form = this.#makeForm();
    this.#draw = () => {};
    this.#manuscript = new Manuscript(
      this.#screen,
      { kind: LETTERS, name: this.#template },
      {
        read: () => {
          const { info, ...more } = this.#form.values;
          return { message: info, more };
        },
        show: (draft) => {
          if (!draft) {
            // Another tab may have sent the letter: no words wait here any more
            this.#problem = "";
            return this.#form.clear();
          }
          const more = record(draft["more"]);
          const others = [...LINKS, "email"].map((key) => [key, textOf(more[key])]);
          this.#form.set({ ...Object.fromEntries(others), info: textOf(draft["message"]) });
        },
        draw: () => this.#draw(),
      },
      scope,
    );
    await this.#manuscript.open();
    return this.#data;
  }

  init({ draw }: Started<"support", Data>): void {
    this.#draw = () => draw(this.#data);
    this.#draw();
  }

  get #template(): string {
    const { template = "" } = this.#opening;
    return Object.hasOwn(FORMS, template) ? template : "common";
  }

  get #letter(): Letter {
    return this.#template === "videoblogger" ? "videoblogger" : "common";
  }

  get #keys(): readonly Key[] {
    return FORMS[this.#template] ?? [];
  }

  #makeForm(): LetterForm {
    const changed = () => {
      this.#manuscript?.changed();
      this.#draw();
    };
    return letterForm(this.#screen.e, {
      letter: () => this.#letter,
      isFixed: () => this.#manuscript?.isBusy === true,
      changed,
    });
  }

  /** What is said if something is missing, and the field in which it is missing. */
  get #missing(): readonly [words: string, field: Key] | undefined {
    const { e } = this.#screen;
    const { email, info, link1, link2, link3 } = this.#form.values;
    const keys = this.#keys;
    if (keys.includes("link1") && !link1 && !link2 && !link3) return [e("videobloggerRequest_er_link"), "link1"];
    if (keys.includes("info") && !info.trim()) return [e(`${this.#letter}Request_er_info`), "info"];
    if (!email) return [e(`${this.#letter}Request_er_email`), "email"];
    return isEmail(email) ? undefined : [e("fieldEmail"), "email"];
  }

  async #send(): Promise<void> {
    const { e, sdk, widgets } = this.#screen;
    const manuscript = this.#manuscript;
    if (!manuscript || manuscript.isBusy) return;
    const [problem, key] = this.#missing ?? [];
    if (problem && key) {
      widgets.sitemessage(problem);
      return this.#form.control(key)?.focus();
    }
    this.#problem = "";
    const letter = this.#letter;
    const scope = this.#scope;
    // Another account may have signed in since
    const values = { ...this.#form.values, address: manuscript.author };
    widgets.globalpreloader(true, false, true);
    try {
      await manuscript.sendAlone(() =>
        letter === "common"
          ? sdk.letters.send(letter, { ...values, about: { ...this.#opening } })
          : sdk.letters.send(letter, values),
      );
    } catch (error) {
      const words = e(codeOf(error) === "unclear" ? "letterUnclear" : "letterRefused");
      // Somebody who has gone on meanwhile doesn't see the form
      if (scope.closed) return void widgets.sitemessage(words);
      this.#problem = words;
      return this.#draw();
    } finally {
      widgets.globalpreloader(false);
    }
    // On a page of its own the form stays. It is emptied: with the same words in it the letter would soon go out again
    if (this.#isPage) void manuscript.open();
    else this.#screen.close();
    widgets.successCheck();
    widgets.dialog({ class: "one", html: e(`${letter}Request_submitted`), btn1text: e("ok") });
  }

  get #data(): Data {
    const { e, user, widgets } = this.#screen;
    return {
      isPage: this.#isPage,
      letter: this.#letter,
      template: this.#template,
      fields: this.#keys.map((key) => this.#form.draw(key)),
      isBusy: this.#manuscript?.isBusy ?? false,
      problem: this.#problem,
      on: {
        send: this.#form.submit(() => void this.#send()),
        copy: () =>
          void copycleartext(user.address.value).then(
            (isCopied) => isCopied && widgets.sitemessage(e("successcopied")),
          ),
      },
    };
  }
}

type LetterForm = ReturnType<typeof letterForm>;

interface LetterHost {
  letter(): Letter;
  isFixed(): boolean;
  changed(): void;
}

function letterForm(e: Translate, { letter, isFixed, changed }: LetterHost) {
  const link = (place: 1 | 2 | 3) =>
    line(
      { label: e(`videobloggerRequest_pl${place}`), placeholder: "https://", isFixed: isFixed() },
      { ...ANY, type: "url" },
    );
  return new Form(
    e,
    () => ({
      link1: link(1),
      link2: link(2),
      link3: link(3),
      info: text({ label: e(`${letter()}Request_pl_notes`), isFixed: isFixed() }),
      email: line(
        { label: e(`${letter()}Request_pl_email`), autocomplete: "email", isFixed: isFixed() },
        { ...ANY, type: "email" },
      ),
    }),
    { draw: changed },
  );
}

function index(view: TemplateData<Data, "support">): Template {
  const { e, isPage, letter } = view;
  if (!isPage) return content(view);
  return html`
    <div class="columns">
      <div class="column-main">
        <section class="card stack">
          <h1 class="section-title">${e(`${letter}Request_caption`)}</h1>
          ${content(view)}
        </section>
      </div>
    </div>
  `;
}

function content(view: TemplateData<Data, "support">): Template {
  const { app, e, fields, isBusy, letter, on, problem, template } = view;
  const { letters, support } = app.meta;
  const help = template === "balance" || template === "registration" ? solution(view) : nothing;
  if (!letters)
    return html`
      <div class="stack">
        ${help}
        ${
          support
            ? html`<p>${e("e13091")} <a href="mailto:${support}">${support}</a></p>`
            : html`<p><a class="button" href="help">${e("e13183")}</a></p>`
        }
      </div>
    `;
  return html`
    <form class="stack" novalidate @submit=${on.send}>
      ${help} ${letter === "videoblogger" ? html`<p>${e("videobloggerRequest")}</p>` : nothing} ${fields}
      ${problem ? html`<p class="notice notice-bad" role="alert">${icon("warning-circle")}<span>${problem}</span></p>` : nothing}
      <div class="row letter-end">
        <p class="note">${e("letterAddress")}</p>
        <button class="button button-strong push submit" aria-busy=${isBusy ? "true" : nothing}>
          ${e(`${letter === "common" ? "common" : ""}submitapplicationVideoSmall`)}
        </button>
      </div>
    </form>
  `;
}

/** What people can do without an answer: coins from anybody here will do. */
function solution({ app, e, on, template, user }: TemplateData<Data, "support">): Template {
  return html`
    <p>${e(template === "registration" ? "registration_e13114" : "balance_e13114")}</p>
    <p>${e(app.zeltdisable ? "solutionbalance_3" : "solutionbalance_1")}</p>
    ${
      app.zeltdisable
        ? nothing
        : html`<div class="list-row">
            <span class="person-text">
              <span class="person-note">${e("e13204")}</span><span class="code">${user.address.value}</span>
            </span>
            <button class="icon-button" type="button" aria-label="${e("wcopeaddress")}" @click=${on.copy}>
              ${icon("copy")}
            </button>
          </div>`
    }
  `;
}
