/**
 * Signing up: a name, the words that open the account, whom to read. The account begins with the first step; the coins that it needs come by
 * themselves while the newcomer goes on. Each step can be left and found again.
 */
import { shuffled } from "../../base/random";
import { personRow } from "../../cards/person";
import { nModule, notShown } from "../../frame/module";
import type { OpeningOf, Screen, Started, TemplateData } from "../../frame/screen";
import { rifticker } from "../../page/ticker";
import { html, icon, nothing, type Content, type Template } from "../../ui/html";
import { phraseOf } from "../../ui/phrase";
import type { WindowDescriptor } from "../../ui/widgets";
import type { SignUpOptions } from "./options";
import "../../ui/kit/keys.css";
import "./index.css";

const STEPS = ["settings", "phrase", "bloggers", "welcome"] as const;
type Step = (typeof STEPS)[number];

interface Data {
  readonly step: Step;
  readonly isPage: boolean;
  readonly secret: string;
  /** Addresses of the people who are shown, and of those whom the newcomer follows. */
  readonly suggested: readonly string[];
  readonly followed: ReadonlySet<string>;
  readonly topics: readonly Topic[];
  readonly name: string;
  readonly on: {
    next(): void;
    saved(): void;
    copy(): void;
    follow(address: string): void;
    choose(topic: string): void;
    finish(): void;
  };
}

interface Topic {
  readonly id: string;
  readonly name: string;
  readonly isChosen: boolean;
}

/** The network's own topic. */
const OWN_TOPIC = "c71";
const MOST = 12;

export default nModule("registration", { create: (screen) => new SignUp(screen), index });

class SignUp {
  readonly #screen: Screen<"registration">;
  #options: SignUpOptions = {};
  #stands: OpeningOf["stands"] = "page";
  #step: Step = "settings";
  #secret = "";
  #suggested: readonly string[] = [];
  #topics: readonly Omit<Topic, "isChosen">[] = [];
  #followed: ReadonlySet<string> = new Set();
  #chosen: ReadonlySet<string> = new Set();
  #draw = () => {};

  constructor(screen: Screen<"registration">) {
    this.#screen = screen;
  }

  get wnd(): WindowDescriptor {
    return { class: "normalizedmobile maxheight", label: this.#screen.e("signUpName"), noButtons: true };
  }

  async getdata({ essenseData, scope, stands }: OpeningOf<"registration">): Promise<Data> {
    const { redirect, user, zsdk, sdk, answer } = this.#screen;
    this.#options = essenseData;
    this.#stands = stands;
    this.#followed = new Set();
    this.#chosen = new Set();
    this.#secret = "";
    this.#step = "settings";
    if (await user.isState()) {
      await sdk.user.get().catch(() => undefined);
      if (user.userRegistrationStatus() === "registered") {
        if (stands === "page") await redirect("index");
        else answer(true);
        throw notShown();
      }
      // A name is on its way: the words come next, for nobody may lose them
      if (zsdk.userInfo.getmy()) await this.#goTo("phrase");
    }
    scope.own(() => this.#follow());
    return this.#data;
  }

  async init({ el, draw }: Started<"registration", Data>): Promise<void> {
    this.#draw = () => {
      draw(this.#data);
      rifticker.add(() => el.scrollTo({ top: 0 }));
    };
    this.#screen.Logger.info({ actionId: "USER_STARTED_REGISTRATION" });
    const place = el.querySelector<HTMLElement>("[data-editor]");
    if (this.#step === "settings" && place) void this.#askForName(place);
    await Promise.resolve();
  }

  async #askForName(el: HTMLElement): Promise<void> {
    const { nav, user, sdk } = this.#screen;
    const presave = () => this.#begin();
    const isSaved = await nav.api.ask("test", { wizard: true, presave }, { el }).catch(() => undefined);
    if (!isSaved) return;
    sdk.registrations.add(user.address.value, 2);
    this.#screen.app.deviceStorage.setItem(`needshowkey_${user.address.value}`, "true");
    await this.#goTo("phrase");
    this.#draw();
  }

  /** Makes the account, once. Its words are on this device before anything else happens. */
  async #begin(): Promise<void> {
    const { app, e, sdk, user, widgets } = this.#screen;
    if (user.getstate() === 0) {
      const { generateMnemonic } = await import("../../chain/bip39");
      const phrase = generateMnemonic();
      user.setstay(1);
      if ((await user.signin(phrase)) === 0) throw new TypeError("The new words open no account");
      if (!(await user.isSecretKept())) widgets.sitemessage(e("secretNotKept"), { delay: "inf" });
    }
    const account = await app.Actions.addAccount(user.address.value);
    account.setKeys(user.keys() ?? null);
    sdk.registrations.add(user.address.value, 1);
  }

  async #goTo(step: Step): Promise<void> {
    const { app, user, zsdk, sdk } = this.#screen;
    this.#step = step;
    if (step === "phrase") this.#secret = (await user.secret()) ?? "";
    if (step !== "bloggers") return;
    const { suggestedAccounts = {}, regAccounts = [] } = app.meta;
    const wanted = [...regAccounts, ...(suggestedAccounts[this.#screen.localization.key] ?? [])];
    this.#followed = new Set(regAccounts);
    const [topics] = await Promise.all([
      sdk.categories.getbuiltin().catch(() => []),
      sdk.users.get(wanted, true).catch(() => undefined),
    ]);
    this.#topics = topics.filter(({ id }) => id !== OWN_TOPIC);
    const known = [...new Set(wanted)].filter((address) => zsdk.userInfo.get(address) && !user.isItMe(address));
    this.#suggested = shuffled(known).slice(0, MOST);
  }

  get #data(): Data {
    const { zsdk, user } = this.#screen;
    return {
      step: this.#step,
      isPage: this.#stands === "page",
      secret: this.#secret,
      suggested: this.#suggested,
      followed: this.#followed,
      topics: this.#topics.map(({ id, name }) => ({ id, name, isChosen: this.#chosen.has(id) })),
      name: zsdk.userInfo.getShortForm(user.address.value).name ?? "",
      on: this.#on,
    };
  }

  readonly #on: Data["on"] = {
    next: () => void this.#next(),
    saved: () => {
      const { sdk } = this.#screen;
      sdk.registrations.donotshowprivate();
      void this.#next();
    },
    copy: () => void this.#copy(),
    follow: (address) => {
      this.#followed = toggled(this.#followed, address);
      this.#draw();
    },
    choose: (topic) => {
      this.#chosen = toggled(this.#chosen, topic);
      this.#draw();
    },
    finish: () => this.#finish(),
  };

  async #next(): Promise<void> {
    const next = STEPS[STEPS.indexOf(this.#step) + 1];
    if (!next) return;
    if (this.#step === "bloggers") {
      for (const id of this.#chosen) await this.#screen.sdk.categories.select(id).catch(() => {});
      this.#follow();
    }
    if (this.#step === "phrase") this.#secret = "";
    await this.#goTo(next);
    this.#draw();
  }

  async #copy(): Promise<void> {
    const { copycleartext } = await import("../../page/clipboard");
    const { e, widgets } = this.#screen;
    if (await copycleartext(this.#secret)) widgets.sitemessage(e("successfullycopied"));
  }

  /** The queue holds them until the account is registered. */
  #follow(): void {
    const { platform, user } = this.#screen;
    if (user.getstate() === 1)
      for (const address of this.#followed) void platform.api.actions.notificationsTurnOn(address).catch(() => {});
    this.#followed = new Set();
  }

  #finish(): void {
    const { answer, nav, sdk } = this.#screen;
    const href = sdk.registrations.redirect ?? "index";
    sdk.registrations.redirect = undefined;
    if (this.#stands === "page" || this.#options.successHref !== "_this")
      void nav.api.load({ href, history: true }).catch(() => {});
    answer(true);
  }
}

function toggled(all: ReadonlySet<string>, one: string): ReadonlySet<string> {
  const next = new Set(all);
  if (!next.delete(one)) next.add(one);
  return next;
}

function index(view: TemplateData<Data, "registration">): Template {
  const { e, step, isPage } = view;
  const place = STEPS.indexOf(step);
  const steps = html`
    <ol class="steps" aria-label="${e("signUpStep", { step: place + 1, steps: STEPS.length })}">
      ${STEPS.map((one) => html`<li aria-current="${one === step ? "step" : nothing}"></li>`)}
    </ol>
  `;
  return html`
    <div class="sign-up stack ${isPage ? "sign-up-page" : ""}">
      ${steps}
      <div data-editor ?hidden=${step !== "settings"}></div>
      ${step === "phrase" ? words(view) : step === "bloggers" ? people(view) : step === "welcome" ? welcome(view) : nothing}
      ${
        step === "settings"
          ? html`<p class="note sign-up-other"><a href="authorization">${e("signin")}</a></p>`
          : nothing
      }
    </div>
  `;
}

function words({ e, secret, on }: TemplateData<Data, "registration">): Template {
  return html`
    <div class="stack" style="--gap: var(--space-2)">
      <h1>${e("phraseTitle")}</h1>
      <p class="note">${e("phraseHint")}</p>
    </div>
    ${phraseOf(secret)}
    <button class="button" @click=${on.copy}>${icon("copy")}${e("copy")}</button>
    <p class="notice notice-accent">${icon("eye-slash")}<span>${e("phraseWarning")}</span></p>
    <button class="button button-strong button-wide" @click=${on.saved}>${e("phraseDone")}</button>
    <button class="button button-plain button-wide" @click=${on.next}>${e("e13262")}</button>
  `;
}

function people({ e, suggested, followed, topics, on, zsdk }: TemplateData<Data, "registration">): Template {
  const row = (address: string): Content => {
    const form = zsdk.userInfo.getShortForm(address);
    const isFollowed = followed.has(address);
    const beside = html`<button
      class="button button-small ${isFollowed ? "" : "button-strong"}"
      aria-pressed="${isFollowed}"
      @click=${() => on.follow(address)}
    >
      ${e(isFollowed ? "youarefollowing" : "follow")}
    </button>`;
    return personRow(form, zsdk.userInfo.get(address)?.about ?? "", { beside });
  };
  return html`
    ${
      suggested.length > 0
        ? html`<h1>${e("signUpFollow")}</h1>
            <div role="list">${suggested.map(row)}</div>`
        : nothing
    }
    <h2>${e("signUpTopics")}</h2>
    <div class="sign-up-topics">
      ${topics.map(
        ({ id, name, isChosen }) =>
          html`<button class="tag" aria-pressed="${isChosen}" @click=${() => on.choose(id)}>${name}</button>`,
      )}
    </div>
    <button class="button button-strong button-wide" @click=${on.next}>${e("next")}</button>
  `;
}

function welcome({ e, name, on }: TemplateData<Data, "registration">): Template {
  return html`
    <div class="empty">
      ${icon("check-circle")}
      <h1>${e("signUpDone", name)}</h1>
      <p>${e("signUpDoneHint")}</p>
      <button class="button button-strong" @click=${on.finish}>${e("createnewcontinue")}</button>
    </div>
  `;
}
