/**
 * Signing up: a name, the words that open the account, whom to read. The account begins with the first step; the coins
 * that it needs come by themselves while the newcomer goes on. Each step can be left and found again.
 */
import { CodedError } from "../../base/coded-error";
import { shuffled } from "../../base/random";
import type { Scope } from "../../base/scope";
import { nameOf } from "../../cards/person";
import { nModule, notShown } from "../../frame/module";
import type { OpeningOf, Screen, Started } from "../../frame/screen";
import { copycleartext } from "../../page/clipboard";
import { offerToPasswordStore } from "../../page/password-store";
import { exclusively } from "../../page/taking-turns";
import { goOnWithRegistration } from "../../platform/people/registration-badge";
import { rifticker } from "../../page/ticker";
import { keepInvitationAway } from "../../ui/uninvited";
import type { WindowDescriptor } from "../../ui/widgets";
import type { SignUpOptions } from "./options";
import { suggestionsFor } from "./suggested";
import { index, type Data, type Step, type Topic } from "./templates";
import "../../ui/kit/keys.css";
import "./index.css";

/** The step after each one. Topics are asked for only if there is nobody to follow. */
const NEXT: Readonly<Partial<Record<Step, Step>>> = {
  settings: "phrase",
  phrase: "bloggers",
  bloggers: "welcome",
  categories: "welcome",
};
/** The network's own topic. */
const OWN_TOPIC = "c71";
/** How many people are shown until somebody wants to see more. */
const FEW = 12;
/** Milliseconds after which the last step goes on by itself. */
const WELCOME = 6500;
const AGAIN = 1000;
/** Under this name the device notes the proxy that gives the first coins. */
const PROXY = "regproxy";

export default nModule("registration", { create: (screen) => new SignUp(screen), index });

class SignUp {
  readonly #screen: Screen<"registration">;
  #options: SignUpOptions = {};
  #scope: Scope | undefined;
  #el: HTMLElement | undefined;
  #stands: OpeningOf["stands"] = "page";
  #step: Step = "settings";
  #isPreparing = false;
  /** The account was made here: the page around was still drawn for a visitor. */
  #hasBegun = false;
  #hasSeenWords = false;
  /** The newcomer is asked first whether to show the words: a link may have led here, perhaps a stranger's. */
  #isAsking = false;
  /** The device has stored the words. Otherwise they have to be written down. */
  #isKept = true;
  #isFinished = false;
  #secret = "";
  #suggested: readonly string[] = [];
  #showsAll = false;
  /** The address of the person about whom the newcomer reads more. */
  #opened: string | undefined;
  #topics: readonly Omit<Topic, "isChosen">[] = [];
  #followed: ReadonlySet<string> = new Set();
  #chosen: ReadonlySet<string> = new Set();
  #draw = () => {};

  constructor(screen: Screen<"registration">) {
    this.#screen = screen;
  }

  get wnd(): WindowDescriptor {
    return { class: "normalizedmobile maxheight by-content", label: this.#screen.e("id71"), noButtons: true };
  }

  async getdata({ essenseData, returns, scope, stands }: OpeningOf<"registration">): Promise<Data> {
    const { answer, redirect, sdk, user, zsdk } = this.#screen;
    this.#options = essenseData;
    this.#scope = scope;
    this.#stands = stands;
    this.#followed = new Set();
    this.#chosen = new Set();
    this.#secret = "";
    this.#step = "settings";
    this.#hasBegun =
      this.#hasSeenWords =
      this.#isFinished =
      this.#showsAll =
      this.#isPreparing =
      this.#isAsking =
        false;
    sdk.registrations.isSigningUp = true;
    scope.own(() => (sdk.registrations.isSigningUp = false));
    void this.#chooseProxy().catch(() => {});
    if (await user.isState()) {
      await sdk.user.get().catch(() => undefined);
      if (user.userRegistrationStatus() === "registered") {
        if (stands === "page") await redirect("index");
        else answer(true);
        throw notShown();
      }
      // The name is on its way already, so the words come next: without them the account would be lost
      this.#isAsking = !returns;
      if (zsdk.userInfo.getmy()) await this.#prepare(sdk.registrations.showprivate() ? "phrase" : "bloggers");
    }
    scope.own(() => this.#end());
    return this.#data;
  }

  async init({ el, draw, scope }: Started<"registration", Data>): Promise<void> {
    keepInvitationAway(scope);
    const { Actions } = this.#screen;
    this.#el = el;
    this.#draw = () => draw(this.#data);
    // The last step says whether coins have come
    const follow = () => {
      if (this.#step === "welcome") this.#draw();
    };
    scope.own(Actions.on("change", follow));
    this.#screen.Logger.info({ actionId: "USER_STARTED_REGISTRATION" });
    const place = el.querySelector<HTMLElement>("[data-editor]");
    if (this.#step === "settings" && place) void this.#askForName(place);
    if (this.#step === "welcome") this.#finishSoon();
    await Promise.resolve();
  }

  /**
   * Notes a proxy that gives first coins, which the queue then asks for some. If there is none, the queue looks again
   * by itself.
   */
  async #chooseProxy(): Promise<void> {
    const { api, app } = this.#screen;
    const found = await api.get.proxywithwallet();
    const chosen = api.get.byid(app.deviceStorage.getItem(PROXY) ?? "") ?? found;
    if (!this.#isFinished) app.deviceStorage.setItem(PROXY, chosen.id);
  }

  async #askForName(el: HTMLElement): Promise<void> {
    const { e, nav, sdk, user, widgets } = this.#screen;
    const presave = () => this.#begin();
    try {
      if (!(await nav.api.ask("test", { wizard: true, presave }, { el }))) return;
    } catch {
      return void widgets.sitemessage(e("e13230"));
    }
    sdk.registrations.add(user.address.value, 2);
    this.#options.welcomepart?.();
    await this.#goTo("phrase");
  }

  /**
   * Makes the account before its name is sent, and stores its words on this device first. Answers false if the person
   * has turned out to have a name already.
   */
  async #begin(): Promise<boolean> {
    const { app, e, sdk, user, widgets, zsdk } = this.#screen;
    // Two tabs may sign up at the same moment: the second one takes over the account of the first
    await exclusively("sign-up", async () => {
      if (!(await user.isState())) await this.#makeAccount();
    });
    // Without its words the account would be lost. An earlier try may have found no room for them
    this.#isKept = await user.keepSecret();
    if (!this.#isKept) widgets.sitemessage(e("secretNotKept"), { delay: "inf", action: { text: e("ok") } });
    const me = user.address.value;
    if (!this.#hasBegun) {
      // The account wasn't made here: it signed in in another tab, or its key couldn't be read before, or a proxy was
      // wrong. If it has a profile, the new one would replace that
      await zsdk.userInfo.load(me, true, true);
      if (zsdk.userInfo.getmyoriginal()) {
        void app.reload({ href: "index" }).catch(reportError);
        return false;
      }
    }
    sdk.registrations.remindOfWords(me);
    const account = await app.Actions.addAccount(me);
    account.setKeys(user.keys() ?? null);
    sdk.registrations.add(me, 1);
    this.#isAsking = false;
    // Shown as soon as the form for the name has gone
    this.#secret = (await user.secret()) ?? "";
    return true;
  }

  async #makeAccount(): Promise<void> {
    const { app, sdk, user } = this.#screen;
    const [{ generateMnemonic }, keys] = await Promise.all([
      import("../../chain/bip39"),
      import("../../identity/keys"),
    ]);
    const phrase = generateMnemonic();
    const pair = await keys.keysOf(phrase);
    if (!pair) throw new TypeError("The new words open no account");
    // If the page closes before the next step, people are reminded of their words when they come back
    sdk.registrations.remindOfWords(keys.addressOf(pair.publicKey));
    user.setstay(1);
    if ((await user.signin(phrase)) === 0) throw new CodedError("network");
    // Until the words are stored the second tab finds no account
    await user.isSecretKept();
    this.#hasBegun = true;
    if (!this.#isOverPage) void app.reloadModules().catch(reportError);
  }

  // ---------- From step to step ----------

  async #goTo(step: Step): Promise<void> {
    this.#isPreparing = true;
    this.#draw();
    await this.#prepare(step);
    this.#isPreparing = false;
    this.#draw();
    rifticker.add(() => {
      (this.#el?.closest(".wndcontent") ?? document.documentElement).scrollTo({ top: 0 });
      // The pressed button is gone: the focus goes to the heading of the new step
      this.#el?.querySelector<HTMLElement>("h1")?.focus({ preventScroll: true });
    });
    if (this.#step === "welcome") this.#finishSoon();
  }

  async #prepare(step: Step): Promise<void> {
    const { sdk, user, zsdk } = this.#screen;
    if (step === "phrase") this.#isKept = await user.keepSecret();
    if (step === "phrase" && !this.#isAsking) {
      this.#secret ||= (await user.secret()) ?? "";
      void offerToPasswordStore(user.address.value, this.#secret);
    }
    if (step === "bloggers") {
      // The newcomer has chosen people already, before the page was loaded again
      if (zsdk.userInfo.getmy()?.subscribes.length) return this.#prepare("welcome");
      await this.#findPeople();
      if (this.#suggested.length === 0) return this.#prepare("categories");
    }
    if (step === "categories") {
      const topics = await sdk.categories.getbuiltin().catch(() => []);
      // Without topics there is nothing to choose
      if (topics.length === 0) return this.#prepare("welcome");
      this.#topics = topics.filter(({ id }) => id !== OWN_TOPIC);
      await sdk.categories.clearfilters().catch(() => {});
    }
    this.#step = step;
    // The words stay in sight until the next step is there, which may take long
    if (step !== "phrase") this.#secret = "";
  }

  async #findPeople(): Promise<void> {
    const { app, localization, sdk, user, zsdk } = this.#screen;
    const { addresses, chosen } = suggestionsFor(localization.key, app.meta);
    this.#followed = new Set(chosen);
    await sdk.users.get(addresses, true).catch(() => undefined);
    this.#suggested = shuffled(addresses.filter((address) => zsdk.userInfo.get(address) && !user.isItMe(address)));
  }

  get #data(): Data {
    const { app } = this.#screen;
    return {
      step: this.#step,
      isPreparing: this.#isPreparing,
      stands: this.#stands,
      inauth: this.#options.inauth === true,
      isForAct: this.#options.isForAct === true,
      isAsking: this.#isAsking,
      secret: this.#secret,
      canWait: this.#isKept || (!this.#isAsking && !this.#secret),
      suggested: this.#showsAll ? this.#suggested : this.#suggested.slice(0, FEW),
      hasMore: !this.#showsAll && this.#suggested.length > FEW,
      opened: this.#opened,
      followed: this.#followed,
      topics: this.#topics.map((topic) => ({ ...topic, isChosen: this.#chosen.has(topic.id) })),
      needsCoins: this.#needsCoins,
      hasMarketplace: Boolean(app.meta.marketplace),
      on: this.#on,
    };
  }

  /** The captcha isn't solved, and nobody has sent coins: until then the name stays on this device. */
  get #needsCoins(): boolean {
    return this.#screen.user.userRegistrationStatus() === "not_in_progress";
  }

  readonly #on: Data["on"] = {
    signIn: () => {
      const { answer, nav } = this.#screen;
      const { successHref, isForAct } = this.#options;
      const options = { ...(successHref !== undefined && { successHref }), ...(isForAct && { isForAct }) };
      // The screen that asked for an account goes on with the old one
      if (this.#stands === "window") answer(nav.api.ask("authorization", options).catch(() => undefined));
      else void nav.api.load({ id: "authorization", essenseData: options, history: true }).catch(() => {});
    },
    terms: () => void this.#screen.nav.api.load({ id: "terms", inWnd: true }).catch(() => {}),
    next: () => void this.#next(),
    see: () => {
      this.#isAsking = false;
      void this.#goTo("phrase");
    },
    saved: () => {
      this.#screen.sdk.registrations.donotshowprivate();
      void this.#next();
    },
    copy: () => void this.#copy(this.#secret),
    more: (address) => this.#readMore(address),
    all: () => {
      this.#showsAll = true;
      this.#draw();
    },
    follow: (address) => void this.#change(address, !this.#followed.has(address)),
    choose: (topic) => {
      this.#chosen = withOne(this.#chosen, topic, !this.#chosen.has(topic));
      this.#draw();
    },
    skip: () => {
      this.#chosen = new Set();
      void this.#next();
    },
    solve: () => goOnWithRegistration(this.#screen.app),
    copyAddress: () => void this.#copy(this.#screen.user.address.value),
    finish: () => this.#finish(),
    trade: () => this.#finish(`application?id=${encodeURIComponent(this.#screen.app.meta.marketplace ?? "")}`),
  };

  async #next(): Promise<void> {
    const next = NEXT[this.#step];
    if (!next || this.#isPreparing) return;
    if (this.#step === "phrase") this.#hasSeenWords = true;
    if (this.#step === "bloggers") this.#follow();
    if (this.#step === "categories")
      for (const id of this.#chosen) await this.#screen.sdk.categories.select(id).catch(() => {});
    await this.#goTo(next);
  }

  async #copy(text: string): Promise<void> {
    const { e, widgets } = this.#screen;
    if (await copycleartext(text)) widgets.sitemessage(e("successfullycopied"));
  }

  // ---------- Whom to read ----------

  async #change(address: string, follows: boolean): Promise<void> {
    const { e, widgets, zsdk } = this.#screen;
    const question = e("e13022", nameOf(zsdk.userInfo.getShortForm(address)));
    if (!follows && !(await widgets.ask(question, { btn1text: e("unsub"), btn2text: e("ucancel") }))) return;
    this.#followed = withOne(this.#followed, address, follows);
    this.#draw();
  }

  /** Shows more about somebody: in the list, or on phones in a window, since the list has no room there. */
  #readMore(address: string): void {
    const { app, nav } = this.#screen;
    if (!app.mobileview) {
      this.#opened = this.#opened === address ? undefined : address;
      return this.#draw();
    }
    const change = (follows: boolean) => void this.#change(address, follows);
    const followbutton = { follows: this.#followed.has(address), change };
    void nav.api.load({ id: "channel", inWnd: true, essenseData: { id: address, followbutton } }).catch(() => {});
  }

  /** Follows the chosen people. The queue holds that back until the account is registered. */
  #follow(): void {
    const { platform, user } = this.#screen;
    if (user.getstate() === 1)
      for (const address of this.#followed) void platform.api.actions.notificationsTurnOn(address).catch(() => {});
    this.#followed = new Set();
  }

  // ---------- The end ----------

  #finishSoon(): void {
    const scope = this.#scope;
    // Doesn't end while the newcomer solves a captcha in a window above, or reads that one is missing
    const isHeld = () => this.#needsCoins || Boolean(this.#el?.closest("[inert]"));
    const finish = () => (isHeld() ? wait() : this.#finish());
    // After that there is time again to read what has changed
    const wait = () => {
      if (isHeld()) scope?.timeout(wait, AGAIN);
      else scope?.timeout(finish, WELCOME);
    };
    scope?.timeout(finish, WELCOME);
  }

  get #isOverPage(): boolean {
    return Boolean(this.#el?.closest(".wnd"));
  }

  /** Leads on to the page that the newcomer came for, or back to what they were doing. */
  #finish(wanted?: string): void {
    if (this.#isFinished) return;
    this.#isFinished = true;
    const { answer, app, close, nav, sdk } = this.#screen;
    const href = wanted ?? sdk.registrations.redirect ?? "index";
    sdk.registrations.redirect = undefined;
    app.deviceStorage.setItem(PROXY, "");
    if (!this.#isOverPage) {
      void nav.api.load({ href, history: true }).catch(() => {});
      return;
    }
    const stays = wanted === undefined && this.#options.successHref === "_this";
    // As a part of the sign-in screen it only answers: that screen does the rest
    if (stays && this.#stands === "part") return answer(true);
    // Starting over closes every window. Whoever asked for the account can go on only when the page stands again
    const startOver = async (): Promise<true> => {
      await app.reload(stays ? { current: true } : { href });
      return true;
    };
    if (stays) return answer(Promise.resolve().then(startOver));
    close();
    void startOver().catch(reportError);
  }

  /** Runs also if the window is closed halfway: by then the account has begun, but the page was drawn for a visitor. */
  #end(): void {
    this.#follow();
    this.#secret = "";
    const { app, sdk, user } = this.#screen;
    if (this.#isFinished || user.getstate() === 0) return;
    const [isOver, hasSeenWords] = [this.#isOverPage && this.#hasBegun, this.#hasSeenWords];
    setTimeout(() => {
      const isThere = isOver ? app.reload({ current: true }) : Promise.resolve();
      void isThere
        .then(async () => {
          if (hasSeenWords || !sdk.registrations.showprivate()) return;
          const { remindOfWords } = await import("../../platform/session/secret-question");
          await remindOfWords(app);
        })
        .catch(reportError);
    });
  }
}

function withOne(all: ReadonlySet<string>, one: string, isIn: boolean): ReadonlySet<string> {
  const others = [...all].filter((other) => other !== one);
  return new Set(isIn ? [...others, one] : others);
}
