/**
 * The keypad: unlocks the page, and sets, changes or removes the PIN from the settings. By finger, mouse or keyboard.
 */
import { waitPromise } from "../../base/wait";
import { nameOf } from "../../cards/person";
import { nModule, notShown } from "../../frame/module";
import type { OpeningOf, Screen, Started } from "../../frame/screen";
import { rifticker } from "../../page/ticker";
import { PIN_LENGTH } from "../../platform/session/pinlock/pin";
import type { PinLock, PinRefusal, PinTrouble } from "../../platform/session/pinlock/pinlock";
import { lightCircles } from "../../ui/circles";
import type { WindowDescriptor } from "../../ui/widgets";
import type { PinMode, PinOptions } from "./options";
import { index, type Data, type Step } from "./templates";
import "../../ui/kit/dialogs.css";
import "../../ui/kit/fields.css";
import "../../ui/kit/keys.css";
import "../../ui/kit/notes.css";
import "../../ui/kit/tabs.css";
import "./index.css";

const STEPS: Readonly<Record<PinMode, readonly Step[]>> = {
  unlock: ["current"],
  set: ["new", "repeat", "done"],
  change: ["current", "new", "repeat"],
  disable: ["current"],
};

/** Milliseconds. */
const PROFILE = 300;
const WRONG = 600;
const HOLD = 600;
const PRESSED = 150;
const SECOND = 1000;
/**
 * Milliseconds in which the button to sign out doesn't work: it mustn't take the press that has opened the question.
 */
const CONSIDER = 2000;
/** From this wrong PIN on people are told how many tries are left. */
const WARNING = 3;
const LIGHTS = 10;

export default nModule("pinlock", { create: (screen) => new Keypad(screen), index });

class Keypad {
  readonly #screen: Screen<"pinlock">;
  #lock!: PinLock;
  /** The name of the person whose PIN goes when this one is set. */
  #replaced = "";
  #options: PinOptions = {};
  #mode: PinMode = "unlock";
  #step: Step = "current";
  #pin = "";
  /** The PIN that was typed in the step before, and has to be repeated. */
  #first = "";
  #message = "";
  #isWrong = false;
  #isBusy = false;
  #isRight = false;
  #block: Data["block"];
  #pressed: string | undefined;
  #forgot: Data["forgot"] = "closed";
  #started: Started<"pinlock", Data> | undefined;
  #stopWrong = () => {};
  #stopHolding = () => {};
  #stopPressed = () => {};
  #stopBlock = () => {};

  constructor(screen: Screen<"pinlock">) {
    this.#screen = screen;
  }

  get wnd(): WindowDescriptor {
    return { class: "normalizedmobile", noButtons: true, label: this.#screen.e("pinlock_title") };
  }

  async getdata({ essenseData, stands }: OpeningOf<"pinlock">): Promise<Data> {
    const { redirect, sdk } = this.#screen;
    if (stands === "page") {
      await redirect("index");
      throw notShown();
    }
    this.#lock = await sdk.pinlock.load();
    this.#options = essenseData;
    const { mode = "unlock" } = essenseData;
    // A new PIN takes the place of the present one only for somebody who knows that
    this.#mode = mode === "set" && this.#lock.enabled() ? "change" : mode;
    this.#step = STEPS[this.#mode][0] ?? "current";
    if (this.#mode === "unlock") await Promise.race([this.#loadProfile(), waitPromise(PROFILE)]);
    if (this.#mode === "set") await this.#lookForOther();
    return this.#data;
  }

  /**
   * The device has room for one PIN. If another account has it, the person is told whose goes; while it locks
   * somebody's page nobody can take it away.
   */
  async #lookForOther(): Promise<void> {
    const { e, widgets, zsdk } = this.#screen;
    const { address, isLocked } = this.#lock.replaced ?? {};
    this.#replaced = "";
    if (!address) return;
    await Promise.race([zsdk.userInfo.load([address], true).catch(() => {}), waitPromise(PROFILE)]);
    this.#replaced = nameOf(zsdk.userInfo.getShortForm(address));
    if (!isLocked) return;
    widgets.sitemessage(e("pinlock_occupied", this.#replaced));
    throw notShown();
  }

  init(started: Started<"pinlock", Data>): void {
    const { scope, el } = started;
    this.#started = started;
    scope.listen(document, "keydown", (event) => this.#key(event), { capture: true });
    scope.register(this.#lock.clbks.state, `pinlock_${this.#mode}`, () => this.#countDown());
    lightCircles(el.querySelector<HTMLElement>(".lock-lights"), { quantity: LIGHTS });
    this.#countDown();
    if (this.#mode === "unlock") void this.#loadProfile().then(() => this.#show());
  }

  /** Loads the name with which the lock greets. Without a network it may be on the device. */
  async #loadProfile(): Promise<void> {
    const { address } = this.#lock;
    if (address) await this.#screen.zsdk.userInfo.load([address], true).catch(() => {});
  }

  get #data(): Data {
    const { app, sdk, zsdk } = this.#screen;
    const { address } = this.#lock;
    return {
      mode: this.#mode,
      steps: STEPS[this.#mode],
      replaced: this.#replaced,
      step: this.#step,
      profile: this.#mode === "unlock" && address ? zsdk.userInfo.getShortForm(address) : undefined,
      entered: this.#pin.length,
      message: this.#message,
      isWrong: this.#isWrong,
      isBusy: this.#isBusy,
      isRight: this.#isRight,
      block: this.#block,
      pressed: this.#pressed,
      isTouch: app.mobileview || app.shell.kind === "phone",
      forgot: this.#forgot,
      hasNoWords: address !== undefined && sdk.registrations.showprivate(address),
      timeouts: this.#lock.timeouts,
      timeout: this.#lock.getTimeout(),
      on: this.#on,
    };
  }

  #show(): void {
    this.#started?.draw(this.#data);
  }

  /** Runs something after a while, unless the screen has ended by then. */
  #later(action: () => void, time: number): () => void {
    return this.#started?.scope.timeout(action, time) ?? (() => {});
  }

  readonly #on: Data["on"] = {
    digit: (digit) => this.#type(String(digit)),
    delete: () => this.#erase(this.#pin.slice(0, -1)),
    hold: () => (this.#stopHolding = this.#later(() => this.#erase(""), HOLD)),
    release: () => this.#stopHolding(),
    forget: () => {
      this.#forgot = "open";
      this.#show();
      this.#focus(".dialog .button-strong");
      this.#later(() => {
        if (this.#forgot === "open") this.#forgot = "ready";
        this.#show();
      }, CONSIDER);
    },
    remember: () => {
      if (this.#forgot === "leaving") return;
      this.#forgot = "closed";
      this.#show();
      this.#focus(".lock > .button");
    },
    signOut: () => {
      if (this.#forgot !== "ready") return;
      this.#forgot = "leaving";
      this.#show();
      void this.#lock.signOut();
    },
    after: (minutes) => {
      this.#lock.setTimeout(minutes);
      this.#show();
    },
    finish: () => this.#finish("enabled"),
    cancel: () => this.#screen.close(),
  };

  /** Moves the focus once the screen is drawn. */
  #focus(selector: string): void {
    rifticker.add(() => this.#started?.el.querySelector<HTMLElement>(selector)?.focus());
  }

  get #isClosed(): boolean {
    return this.#isBusy || this.#isRight || this.#block !== undefined || this.#step === "done";
  }

  #type(digit: string): void {
    if (this.#isClosed || this.#pin.length === PIN_LENGTH) return;
    this.#pin += digit;
    this.#isWrong = false;
    this.#screen.mobile.vibration.small(true);
    this.#show();
    if (this.#pin.length === PIN_LENGTH) void this.#submit();
  }

  #erase(rest: string): void {
    if (this.#isClosed || this.#pin === rest) return;
    this.#pin = rest;
    this.#show();
  }

  #key(event: KeyboardEvent): void {
    const { key, ctrlKey, metaKey, altKey } = event;
    // This keypad may stand in a window behind the lock, which has a keypad of its own
    const isBehind = this.#mode !== "unlock" && this.#lock.locked();
    if (isBehind || this.#forgot !== "closed" || this.#step === "done" || ctrlKey || metaKey || altKey) return;
    if (!/^(?:\d|Backspace)$/.test(key)) return;
    event.preventDefault();
    event.stopImmediatePropagation();
    this.#stopPressed();
    this.#pressed = key;
    this.#stopPressed = this.#later(() => {
      this.#pressed = undefined;
      this.#show();
    }, PRESSED);
    if (key === "Backspace") this.#on.delete();
    else this.#type(key);
    this.#show();
  }

  async #submit(): Promise<void> {
    const pin = this.#pin;
    if (this.#step === "new") {
      this.#first = pin;
      this.#go("repeat");
    } else if (this.#step === "repeat") {
      if (pin !== this.#first) return this.#refuse(this.#screen.e("pinlock_mismatch"), "new");
      const trouble = await this.#work(this.#lock.set(pin));
      if (trouble) return this.#explain(trouble);
      this.#first = "";
      if (this.#mode === "change") this.#finish("changed");
      else this.#go("done");
    } else await this.#check(pin);
  }

  async #check(pin: string): Promise<void> {
    const refusal = await this.#work(this.#mode === "unlock" ? this.#lock.unlock(pin) : this.#lock.verify(pin));
    if (refusal) return this.#explain(refusal);
    if (this.#mode === "change") return this.#go("new");
    if (this.#mode === "disable") {
      this.#lock.clear();
      return this.#finish("disabled");
    }
    this.#isRight = true;
    this.#show();
  }

  async #work<Result>(work: Promise<Result>): Promise<Result> {
    this.#isBusy = true;
    this.#show();
    try {
      return await work;
    } finally {
      this.#isBusy = false;
    }
  }

  #go(step: Step): void {
    this.#step = step;
    this.#pin = "";
    this.#message = "";
    this.#show();
  }

  #explain(reason: PinRefusal | PinTrouble): void {
    const { e } = this.#screen;
    const { fails, left } = this.#lock.info();
    if (reason === "blocked") {
      this.#refuse("");
      this.#countDown();
    } else if (reason === "occupied") this.#refuse(e("pinlock_occupied", this.#replaced));
    else if (reason !== "wrong") this.#refuse(e("pinlock_error"));
    else if (fails < WARNING || left === 0) this.#refuse(e("pinlock_wrong"));
    else this.#refuse(`${e("pinlock_wrong")} · ${e("pinlock_attemptsleft", left)}`);
  }

  /** Says that the PIN is wrong, and takes the next one at once. */
  #refuse(message: string, step = this.#step): void {
    this.#go(step);
    this.#message = message;
    this.#isWrong = true;
    this.#show();
    this.#stopWrong();
    this.#stopWrong = this.#later(() => {
      this.#isWrong = false;
      this.#show();
    }, WRONG);
    const { kind, plugins } = this.#screen.app.shell;
    if (kind !== "phone") return;
    const shake = () => plugins.vibrate?.(40);
    shake();
    this.#later(shake, 100);
  }

  /** Shows how long no PIN is taken. */
  #countDown(): void {
    this.#stopBlock();
    const { e } = this.#screen;
    const { blockedUntil, blockedFor } = this.#lock.info();
    const remaining = blockedUntil - Date.now();
    const wasBlocked = this.#block !== undefined;
    if (remaining <= 0) {
      this.#block = undefined;
      if (wasBlocked) this.#message = "";
    } else {
      const seconds = Math.ceil(remaining / SECOND);
      const time = `${Math.floor(seconds / 60)}:${String(seconds % 60).padStart(2, "0")}`;
      const announced = this.#block?.announced ?? e("pinlock_blocked", time);
      this.#pin = "";
      this.#block = { time, left: remaining / Math.max(blockedFor, remaining), announced };
      this.#stopBlock = this.#later(() => this.#countDown(), SECOND);
    }
    if (wasBlocked || this.#block) this.#show();
  }

  #finish(outcome: "enabled" | "changed" | "disabled"): void {
    const { close, e, widgets } = this.#screen;
    widgets.sitemessage(e(`pinlock_${outcome}`));
    this.#options.onsuccess?.(outcome);
    close();
  }
}
