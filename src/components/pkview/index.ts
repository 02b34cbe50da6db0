/**
 * Shows the words, or the key, that open the signed-in account. Nothing of them is ever in an address, an attribute or
 * a form.
 */
import { nModule } from "../../frame/module";
import type { OpeningOf, Screen, Started, TemplateData } from "../../frame/screen";
import { copycleartext } from "../../page/clipboard";
import { offerToPasswordStore } from "../../page/password-store";
import { html, icon, nothing, type Template } from "../../ui/html";
import { phraseOf } from "../../ui/phrase";
import type { WindowDescriptor } from "../../ui/widgets";
import { covered, revealed } from "./reveal";

declare module "../../frame/load-record" {
  interface ScreenData {
    pkview: SecretOptions;
  }
}

export interface SecretOptions {
  /** The person has just been asked, and wants to see the secret. */
  readonly dumpkey?: boolean;
  /** The screen reminds people to save the words, and they can say that they have. */
  readonly showsavelabel?: boolean;
}

interface Data {
  /**
   * The person is asked first, and nothing is read before they agree: a link may have led here, perhaps a stranger's.
   */
  readonly isAsking: boolean;
  /** The words or the key, perhaps still partly covered. */
  readonly secret: string;
  readonly isReminder: boolean;
  /** False in the first moment: nobody has written the words down by then. */
  readonly canDismiss: boolean;
  readonly isPage: boolean;
  readonly on: { see(): void; leave(): void; copy(): void; saved(): void; next(): void };
}

/** Milliseconds. */
const READING = 2000;

export default nModule("pkview", { create: (screen) => new SecretWords(screen), index });

class SecretWords {
  readonly #screen: Screen<"pkview">;
  #started: Started<"pkview", Data> | undefined;
  #isAsking = false;
  #secret = "";
  #shown = "";
  #isReminder = false;
  #canDismiss = false;
  #isPage = false;

  constructor(screen: Screen<"pkview">) {
    this.#screen = screen;
  }

  get wnd(): WindowDescriptor {
    return { class: "normalizedmobile", label: this.#screen.e("privatekey"), noButtons: true };
  }

  async getdata({ essenseData, scope, stands }: OpeningOf<"pkview">): Promise<Data> {
    this.#isPage = stands === "page";
    this.#isReminder = essenseData.showsavelabel === true;
    this.#canDismiss = false;
    this.#isAsking = essenseData.dumpkey !== true;
    scope.own(() => (this.#secret = this.#shown = ""));
    if (!this.#isAsking) await this.#read();
    return this.#data;
  }

  async init(started: Started<"pkview", Data>): Promise<void> {
    this.#started = started;
    if (!this.#isAsking) await this.#reveal();
  }

  async #read(): Promise<void> {
    this.#secret = (await this.#screen.user.secret()) ?? "";
    this.#shown = covered(this.#secret);
  }

  async #reveal(): Promise<void> {
    const secret = this.#secret;
    const { draw, scope } = this.#started ?? {};
    if (!secret || !draw || !scope) return;
    const show = () => draw(this.#data);
    if (this.#isReminder) {
      void offerToPasswordStore(this.#screen.user.address.value, secret);
      scope.timeout(() => {
        this.#canDismiss = true;
        show();
      }, READING);
    }
    for await (const text of revealed(secret)) {
      if (scope.closed) return;
      this.#shown = text;
      show();
    }
  }

  async #see(): Promise<void> {
    const { draw, scope } = this.#started ?? {};
    await this.#read();
    if (!draw || !scope || scope.closed) return void (this.#secret = this.#shown = "");
    this.#isAsking = false;
    draw(this.#data);
    const { e, platform } = this.#screen;
    if (this.#isPage) platform.titleManager.page(this.#secret && e(titleOf(this.#secret)));
    await this.#reveal();
  }

  get #data(): Data {
    return {
      isAsking: this.#isAsking,
      secret: this.#shown,
      isReminder: this.#isReminder,
      canDismiss: this.#canDismiss,
      isPage: this.#isPage,
      on: this.#on,
    };
  }

  readonly #on: Data["on"] = {
    see: () => void this.#see(),
    // Leads back to the page before: a link may have taken people away from what they were reading
    leave: () => {
      const { close, nav } = this.#screen;
      if (!this.#isPage) return close();
      const href = nav.api.backChainGet()?.full ?? "index";
      void nav.api.load({ href, history: true }).catch(() => {});
    },
    copy: () => {
      const { e, widgets } = this.#screen;
      void copycleartext(this.#secret).then((isCopied) => isCopied && widgets.sitemessage(e("successfullycopied")));
    },
    saved: () => {
      this.#screen.sdk.registrations.donotshowprivate();
      this.#screen.close();
    },
    next: () => {
      const { app, close, nav } = this.#screen;
      close();
      // Without the words the page would be empty
      if (this.#isPage || app.mobileview || app.shell.kind === "phone")
        void nav.api.load({ href: "index", history: true }).catch(() => {});
    },
  };
}

function index(data: TemplateData<Data, "pkview">): Template {
  const { isAsking, secret, isReminder, canDismiss, isPage, on, e, app } = data;
  if (isAsking) return question(data);
  if (!secret)
    return html`<div class="empty" role="alert">
      ${icon("lock-simple")}
      <p>${e("secretLocked")}</p>
    </div>`;
  const isPhrase = titleOf(secret) === "phraseTitle";
  const next = app.mobileview ? "next" : isReminder ? "e13262" : "close";
  return html`
    <div class="stack" style="--gap: var(--space-4)">
      <div class="stack" style="--gap: var(--space-2)">
        <h1 class="${isPage ? "page-title" : nothing}">${e(titleOf(secret))}</h1>
        <p class="note">${e(isPhrase ? "phraseHint" : "keyHint")}</p>
      </div>
      ${phraseOf(secret)}
      <button class="button" @click=${on.copy}>${icon("copy")}${e("copy")}</button>
      <p class="notice notice-accent">
        ${icon("eye-slash")}<span>${e(isPhrase ? "phraseWarning" : "keyWarning")}</span>
      </p>
      ${
        isReminder
          ? html`<button class="button button-strong" ?disabled=${!canDismiss} @click=${on.saved}>
              ${e("e13142")}
            </button>`
          : nothing
      }
      <button class="button ${isReminder ? "button-plain" : "button-strong"}" @click=${on.next}>${e(next)}</button>
    </div>
  `;
}

function titleOf(secret: string): "phraseTitle" | "keyTitle" {
  return secret.trim().includes(" ") ? "phraseTitle" : "keyTitle";
}

function question({ isPage, on, e }: TemplateData<Data, "pkview">): Template {
  return html`
    <div class="stack" style="--gap: var(--space-4)">
      <h1 class="${isPage ? "page-title" : nothing}">${e("doyouwantseepk")}</h1>
      <p class="notice notice-accent">${icon("eye-slash")}<span>${e("phraseWarning")}</span></p>
      <button class="button button-strong" deliberate @click=${on.see}>${e("dyes")}</button>
      <button class="button button-plain" @click=${on.leave}>${e("dno")}</button>
    </div>
  `;
}
