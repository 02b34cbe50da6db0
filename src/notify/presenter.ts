/** Takes a notice to the person: a sound, a pop-up, the desktop's own notice, and a place in the list. */
import { CodedError } from "../base/coded-error";
import { markup } from "../base/safe-html";
import type { Scope } from "../base/scope";
import type { Application } from "../frame/application";
import type { TransactionRecord } from "../net/wire/records";
import type { DesktopChannels } from "../page/desktop-channels";
import { element, html } from "../ui/html";
import { drawRoundedImage } from "../ui/rounded-picture";
import type { CoinsOrigin } from "./messages";
import { keyOf, type Notice } from "./notice";
import { noticeRow } from "./notice-row";
import type { NoticeStore } from "./notice-store";
import { isHeard, isWanted, viewOf, type NoticeHost } from "./notice-view";
import { PopUps } from "./pop-ups";

declare module "../page/desktop-channels" {
  interface Channels {
    "electron-notification-show": { told: DesktopNotice };
    "electron-notification-close": { told: "all" };
  }
}

type App = NoticeHost & Pick<Application, "shell">;

/** The desktop's window draws it. */
export interface DesktopNotice {
  readonly title: string;
  readonly body: string;
  /** A data URL. */
  readonly image: string;
  /** Of the chat that a press on it opens. */
  readonly roomid?: string | undefined;
}

const FACE = 200;

export class NoticePresenter {
  readonly #app: App;
  readonly #store: NoticeStore;
  readonly #scope: Scope;
  #popUps: Promise<PopUps> | undefined;

  constructor(app: App, store: NoticeStore, scope: Scope) {
    this.#app = app;
    this.#store = store;
    this.#scope = scope;
    scope.own(() => app.platform.titleManager.clear());
  }

  /** Settles when the notice is stored, or when there is nothing to show. */
  async present(message: Notice): Promise<void> {
    const { platform, sdk, shell, television } = this.#app;
    if (television) return;
    const notice = { ...message, nblock: message.nblock ?? platform.currentBlock };
    const popUps = await this.#place();
    if (this.#scope.closed) return;
    if (shell.kind !== "phone" && !platform.focus && sdk.usersettings.meta.sound.value && isHeard(notice, this.#app))
      platform.sounds?.play("water_droplet");
    const view = isWanted(notice, this.#app) ? viewOf(notice, this.#app) : undefined;
    if (!view) return;
    const key = keyOf(notice);
    // The person may have read it in another tab
    if (!this.#store.find(key)?.seen) {
      popUps.fastMessage(key, (left) => noticeRow(notice, view, this.#app, { left }));
      if (view.effect) void platform.effects[view.effect]().catch(() => {});
      if (!platform.focus) this.#tellAway(element(html`<div>${noticeRow(notice, view, this.#app)}</div>`));
    }
    await this.#store.add(notice);
  }

  /** Who has sent coins, and why. */
  async origin(transaction: TransactionRecord, isNew: boolean): Promise<CoinsOrigin> {
    const { sdk, user, zsdk } = this.#app;
    const [first] = transaction.vin;
    const [opmessage, cointype, address] = await Promise.all([
      sdk.transactions.getOpreturn(transaction),
      sdk.transactions.getCoibaseType(transaction, user.address.value),
      first?.address ?? sdk.transactions.addressFromScryptSig(first?.scriptSig?.asm),
    ]);
    if (address) await zsdk.userInfo.load(address, !isNew, isNew);
    const { name, image, letter, real, dev } = zsdk.userInfo.getShortForm(address);
    return { address, opmessage, ...(cointype && { cointype }), user: { address, name, image, letter, real, dev } };
  }

  destroyMessages(): void {
    void this.#popUps?.then((popUps) => popUps.destroyMessages());
  }

  /** What was read in the list or in another tab needn't be shown any more. */
  dropSeen(): void {
    if (this.#store.unseen === 0) {
      this.#app.platform.titleManager.clear();
      this.#app.shell.channels?.send("electron-notification-close", "all");
    }
    void this.#popUps?.then((popUps) => {
      const seen = new Set(this.#store.notices.filter((notice) => notice.seen).map(keyOf));
      if (seen.size > 0) popUps.drop((key) => seen.has(key));
    });
  }

  /** Its texts come after the first screen. */
  #place(): Promise<PopUps> {
    const { localization, nav, platform } = this.#app;
    return (this.#popUps ??= localization.more("interface").then(
      () =>
        new PopUps(
          {
            e: localization.e,
            touch: () => this.#app.mobileview,
            // What fills the screen covers them
            focus: () => platform.focus && !document.fullscreenElement,
            links: (el, scope) => nav.api.links(el, scope),
          },
          this.#scope,
        ),
      (error: unknown) => {
        this.#popUps = undefined;
        throw new CodedError("notloaded", { cause: error });
      },
    ));
  }

  /** Whoever looks at something else sees it in the window's title, and on the desktop. */
  #tellAway(el: HTMLElement): void {
    const { platform, shell } = this.#app;
    const textOf = (selector: string) => el.querySelector(selector)?.textContent.trim().replace(/\s+/g, " ") ?? "";
    const [title, body] = [textOf(".notice-text > :first-child"), `${textOf("q")} ${textOf(".notice-holds")}`.trim()];
    // The window doesn't hear of people who come back to a frame in it, as that of a mini-app
    platform.titleManager.add(markup`${title}`, () => document.hasFocus());
    if (shell.channels) void this.#tellDesktop(el, { title, body }, shell.channels);
  }

  async #tellDesktop(
    el: HTMLElement,
    words: Pick<DesktopNotice, "title" | "body">,
    channels: DesktopChannels,
  ): Promise<void> {
    const face = el.querySelector<HTMLImageElement>(".avatar > img")?.src;
    const image = face ? await drawRoundedImage(face, FACE / 2, FACE, FACE) : "";
    channels.send("electron-notification-show", { ...words, image });
  }
}
