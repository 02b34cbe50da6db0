/**
 * The chat as the application knows it, behind `door.ts`. Where none is configured it does nothing, and no screen leads
 * to it. Its element, with all that shows and hides it, is loaded for people who are signed in.
 */
import type { Scope } from "../../base/scope";
import { waitPromise } from "../../base/wait";
import { hexEncode } from "../../base/hex-text";
import { CodedError } from "../../base/coded-error";
import type { Application } from "../../frame/application";
import type { ChatBridge } from "../../frame/services";
import type { ChatCore, ChatEvent } from "./core";
import type { ChatElement } from "./element";
import { RoomWallet } from "./room-wallet";

const LOOK = 100;
const PATIENCE = 60_000;
/** Milliseconds in which the chat tells its server of a new address for push messages. */
const PUSHERS = 15_000;

export class Chat implements ChatBridge {
  readonly app: Application;
  readonly #scope: Scope;
  core: ChatCore | undefined;
  connectWith: string | undefined;
  joinRoom: string | undefined;
  /** Empty until the device has one. */
  pushToken = "";
  readonly clbks;
  readonly unread;
  #element: ChatElement | undefined;
  #starting: Promise<void> | undefined;
  #round = 0;

  /** `counted`: listeners that are told whenever the number of unread messages changes. */
  constructor(app: Application, scope: Scope, counted: Map<string, () => void>) {
    this.app = app;
    this.#scope = scope;
    this.clbks = {
      ALL_NOTIFICATIONS_COUNT: counted,
      NOTIFICATION: new Map<string, (event: ChatEvent) => void>(),
      SHOWING: new Map<string, (isShown: boolean) => void>(),
    };
    this.unread = { count: () => this.core?.getNotificationsCount() ?? 0, clbks: counted };
  }

  get #isWanted(): boolean {
    const { app } = this;
    return (
      app.meta.chat === true &&
      !app.meta.embedded &&
      !app.television &&
      app.sdk.usersettings.meta.chatenabled.value !== false
    );
  }

  /** Loads the chat for the signed-in person, once. */
  init(): Promise<void> {
    if (!this.#isWanted || this.#element) return Promise.resolve();
    if (this.#starting) return this.#starting;
    const starting = this.#start().finally(() => {
      if (this.#starting === starting) this.#starting = undefined;
    });
    return (this.#starting = starting);
  }

  async #start(): Promise<void> {
    const { platform, sdk, user } = this.app;
    const round = this.#round;
    if (!(await user.isState()) || sdk.user.reputationBlockedMe() || sdk.user.myaccauntdeleted()) return;
    // They have deleted their account, though their profile may not say so yet
    if (platform.deletedtest.has(user.address.value)) return;
    const { ChatElement: Element, loadElement } = await import("./element");
    const { hasCalls } = await loadElement(this.app);
    // Somebody may have signed out meanwhile
    if (round !== this.#round || this.#scope.closed) return;
    this.#element = new Element(this, hasCalls);
  }

  destroy(): void {
    this.#round += 1;
    this.#starting = undefined;
    this.#element?.destroy();
    this.#element = undefined;
  }

  turnOff(): void {
    this.#element?.forgetDevice();
    this.destroy();
  }

  // ---------- What screens ask for ----------

  get apptochat(): ((link?: string) => void) | undefined {
    return this.core?.apptochat;
  }

  backtoapp(): boolean {
    if (!this.core || this.core.hiddenInParent) return false;
    this.core.backtoapp?.();
    return true;
  }

  showed(): boolean {
    if (!this.core) return false;
    return this.app.mobileview ? !this.core.hiddenInParent : this.core.isactive();
  }

  get startchat(): ChatBridge["startchat"] {
    const { app, core } = this;
    if (!core) return undefined;
    return async (address) => {
      const link = `contact?id=${hexEncode(address)}`;
      if (app.mobileview) core.apptochat?.(link);
      else showPage(core, link);
    };
  }

  get stream(): ChatBridge["stream"] {
    const { core } = this;
    if (!core?.renderChatToElement) return undefined;
    return async (el, room, about) => core.renderChatToElement?.(el, room, { style: "stream", ...about });
  }

  get createStreamRoom(): ChatBridge["createStreamRoom"] {
    const { core } = this;
    if (!core?.createStreamRoom) return undefined;
    return async (name) => (await core.createStreamRoom?.(name)) ?? "";
  }

  get share(): ChatBridge["share"] {
    if (!this.core) return undefined;
    return {
      url: (url) => this.#share((core) => core.share({ urls: [url] })),
      object: (things) => this.#share((core) => core.share(things)),
    };
  }

  shareInChat(room: string, url: string): Promise<void> {
    return this.#share(async (core) => core.mtrx?.shareInChat(room, { urls: [url] }));
  }

  async #share(send: (core: ChatCore) => Promise<void>): Promise<void> {
    const { core } = this;
    if (!core) throw new CodedError("matrixchat.core");
    core.apptochat?.();
    try {
      await send(core);
    } catch (error) {
      core.backtoapp?.();
      throw error;
    }
  }

  /** Answers the chat once it is there, or nothing when there is none after a while. Never fails. */
  async waitFor(patience = PATIENCE): Promise<ChatCore | undefined> {
    if (!this.#isWanted) return undefined;
    for (let waited = 0; !this.core && waited < patience; waited += LOOK) await waitPromise(LOOK);
    return this.core;
  }

  /** Opens a room in which the person already is. */
  async openRoom(room: string): Promise<void> {
    const core = await this.waitFor();
    core?.goto(room);
    core?.apptochat?.();
  }

  readonly gopage = async (page: string): Promise<void> => {
    const core = await this.waitFor();
    if (core) showPage(core, page);
  };

  async deactivateAccount(): Promise<void> {
    if (!this.app.meta.chat) return;
    const server = this.core?.mtrx;
    if (!server) throw new CodedError("matrixchat.core");
    await server.deactivateAccount();
  }

  /** Opens the person or the room that the page's address has named. */
  async connect(): Promise<void> {
    const { app, connectWith, core, joinRoom } = this;
    if (!core || (!connectWith && !joinRoom) || !(await app.sdk.pinlock.gate("connect"))) return;
    core.apptochat?.();
    this.connectWith = undefined;
    if (!connectWith) this.joinRoom = undefined;
    await (connectWith ? core.connect(connectWith) : core.joinRoom(joinRoom ?? "")).catch(() => {});
  }

  // ---------- What the element asks for ----------

  readonly link = (core: ChatCore): void => this.#element?.link(core);
  readonly unlink = (): void => this.#element?.unlink();

  readonly wallet = new RoomWallet(this);

  /** The person's profile has changed. */
  readonly update = (): void => this.core?.updateUser();

  readonly transaction = (txid: string, room?: string): void => {
    if (room) this.core?.mtrx?.transaction(room, txid);
  };

  // ---------- What changes around it ----------

  changeFcm(token: string): void {
    this.pushToken = token;
    this.#element?.refresh();
    this.#scope.timeout(() => void this.#reportPushers().catch(() => {}), PUSHERS);
  }

  async #reportPushers(): Promise<void> {
    const server = this.core?.mtrx;
    if (!server) return;
    const { reportPushers } = await import("../../notify/pushers");
    await reportPushers(server, this.pushToken, this.app.Logger);
  }

  changeMobile = (): void => this.#element?.refresh();
  changePip = (): void => this.#element?.refresh();
  changeTheme = (): void => this.#element?.refresh();
  changeLocalization = (): void => this.#element?.refresh();
  initevents = (): void => this.#element?.listen();

  /** Tells the chat of a new block. If it hasn't started, that is tried again: the account may be allowed to by now. */
  newBlock(): void {
    this.core?.update({ block: { height: this.app.platform.currentBlock } });
    void this.init().catch(reportError);
  }
}

/** Where the chat stands beside the page, it may be hidden. */
function showPage(core: ChatCore, page: string): void {
  core.gopage(page);
  core.apptochat?.();
}
