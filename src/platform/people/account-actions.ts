/**
 * Writes to the chain whom the person follows and blocks. If they press again before the answer is there, only what
 * they wanted last is sent. Until the queue has it, all screens show it as done.
 */
import { lastWish } from "../../base/wishes";
import { CodedError, codeOf } from "../../base/coded-error";
import { nameOf } from "../../cards/person";
import type { Bond } from "../../cards/relation";
import type { Application } from "../../frame/application";
import { TOO_LATE } from "../../net/failures";
import { Miniapp } from "../../payloads/apps";
import { Blocking, Subscribe, SubscribePrivate, Unblocking, Unsubscribe } from "../../payloads/relations";
import type { Action } from "../../queue/action";
import { isPassing, refusals } from "../../queue/refusals";
import { isFirstToTell, isLeftOver, TAKEN_BACK } from "../session/late-refusals";
import type { Outcome } from "../money/orders.service";
import { bringErrorTable } from "../session/errors";
import type { BondPart } from "./api";

type App = Pick<
  Application,
  "Actions" | "deviceStorage" | "localization" | "platform" | "sdk" | "user" | "widgets" | "zsdk"
>;
/** Shows on all screens what account `me` wants. Without `bond` they show again what chain and queue say. */
type Expect = (me: string, address: string, part: BondPart, bond: Partial<Bond> | undefined) => void;

const WISHES = {
  subscribe: { part: "following", Act: Subscribe, means: { follows: true, notices: false } },
  subscribePrivate: { part: "following", Act: SubscribePrivate, means: { follows: true, notices: true } },
  unsubscribe: { part: "following", Act: Unsubscribe, means: { follows: false, notices: false } },
  blocking: { part: "blocking", Act: Blocking, means: { blocked: true } },
  unblocking: { part: "blocking", Act: Unblocking, means: { blocked: false } },
} as const;
type Wish = keyof typeof WISHES;

/** Refusals that say: it is so already. The own lists were out of date. */
const SO_ALREADY: readonly unknown[] = [7, 8, 22, 23];

/** Presses about the same account and the same part that have no answer yet. */
interface Line {
  readonly send: (wish: Wish) => Promise<void>;
  wanted: Wish;
  /** The latest press: only that one is told how it ended. */
  press: symbol;
}

export type MiniappData = Pick<
  Miniapp,
  "id" | "hash" | "address" | "name" | "description" | "tscope" | "tags" | "scope"
>;

export class AccountActions {
  readonly #app: App;
  readonly #expect: Expect;
  readonly #lines = new Map<string, Line>();
  /**
   * Ids of acts that wait for coins or the network. When they are refused later, no press is left that would be told,
   * so the person gets a message.
   */
  readonly #waiting = new Set<string>();

  constructor(app: App, expect: Expect) {
    this.#app = app;
    this.#expect = expect;
    const hear = (action: Action, isMine: boolean) => {
      if (action.status === "completed") this.#waiting.delete(action.id);
      // After some refusals the queue goes on by itself
      const isOver = action.status === "rejected" && !isPassing(action.rejected);
      const isMissed = () =>
        this.#waiting.delete(action.id) || (isMine && Object.hasOwn(WISHES, action.object.type) && isLeftOver(action));
      if (isOver && isMissed()) void this.#tellOfRefusal(action).catch(reportError);
    };
    app.Actions.on("actionFiltered", ({ action, address }) => hear(action, address === this.#me));
    // What has waited too long is refused when the page starts, before this listens
    for (const action of app.Actions.getCurrentAccount()?.getActions() ?? []) hear(action, true);
  }

  /** Does nothing by itself: calling it loads this code, whose constructor begins to tell of refusals. */
  attend = async (): Promise<void> => {};

  /** Publicly, and without notices. */
  subscribe = (address: string): Promise<void> => this.#wish(address, "subscribe");
  unsubscribe = (address: string): Promise<void> => this.#wish(address, "unsubscribe");
  notificationsTurnOn = (address: string): Promise<void> => this.#wish(address, "subscribePrivate");
  /** The person goes on following, without notices. */
  notificationsTurnOff = (address: string): Promise<void> => this.#wish(address, "subscribe");
  blocking = (address: string): Promise<void> => this.#wish(address, "blocking");
  unblocking = (address: string): Promise<void> => this.#wish(address, "unblocking");

  /** Registers a mini-app, which costs coins, or changes its registration. An order is carried out once. */
  async miniapp(data: MiniappData, order: string): Promise<Outcome> {
    const { id, hash, address, name, description, tscope, tags, scope } = data;
    const payload = Object.assign(new Miniapp(), { id, hash, address, name, description, tscope, tags, scope });
    const outcome = await this.#app.sdk.orders.pay({ id: order, payload, author: address, ifNotNow: "refuse" });
    if (outcome.status === "sent") this.#app.widgets.successCheck();
    return outcome;
  }

  /**
   * Opens a menu to follow with notices or without, and settles once that is open. What fails after the choice is shown
   * by the error handler.
   */
  async subscribeWithDialog(address: string, anchor?: Element): Promise<void> {
    const { localization, platform, widgets } = this.#app;
    await localization.more("interface").catch(() => {});
    const { e } = localization;
    const me = this.#me;
    const choose = (follow: (address: string) => Promise<void>) => (close: () => void) => {
      close();
      // Another account may have signed in while the menu was open
      if (this.#me === me) follow(address).catch((error: unknown) => platform.errorHandler(error));
    };
    widgets.menuDialog({
      // The button may be gone, as signing in loads the page's screens anew
      ...(anchor?.isConnected && { anchor }),
      items: [
        { text: e("e13263"), icon: "bell", class: "itemmain", action: choose(this.notificationsTurnOn) },
        { text: e("e13264"), icon: "bell-slash", action: choose(this.subscribe) },
      ],
    });
  }

  async #wish(address: string, wish: Wish): Promise<void> {
    const { part, means } = WISHES[wish];
    const me = this.#me;
    const key = `${me} ${part} ${address}`;
    const press = Symbol(wish);
    const line = this.#lines.get(key) ?? this.#open(me, address, wish, press);
    this.#lines.set(key, Object.assign(line, { wanted: wish, press }));
    this.#expect(me, address, part, means);
    const isLast = () => line.press === press;
    const isHeard = () => isLast() && this.#me === me;
    try {
      await line.send(wish);
      if (isHeard()) this.#app.widgets.successCheck();
    } catch (error) {
      if (!isHeard()) return;
      await this.#learnFrom(codeOf(error));
      throw isLimit(codeOf(error)) ? new CodedError("relationlimit", { cause: error }) : error;
    } finally {
      if (isLast()) {
        this.#lines.delete(key);
        this.#expect(me, address, part, undefined);
      }
    }
  }

  get #me(): string {
    return this.#app.user.address.value;
  }

  #open(me: string, address: string, wanted: Wish, press: symbol): Line {
    const send = async (wish: Wish) => {
      try {
        await this.#send(me, address, wish);
      } catch (error) {
        // If the person wants something else by now, this failure doesn't matter: the newer wish is sent next
        if (line.wanted === wish) throw error;
      }
    };
    const line: Line = { send: lastWish(send), wanted, press };
    return line;
  }

  async #send(me: string, address: string, wish: Wish): Promise<void> {
    // Another account has signed in while an earlier wish was being sent
    if (this.#me !== me) return;
    const { Act, part, means } = WISHES[wish];
    const hasTakenBack = await this.#takeBack(address, part);
    if (hasTakenBack && this.#isSo(address, means)) return;
    const act = new Act();
    act.address.set(address);
    const action = await this.#app.Actions.addActionAndSendIfCan(act, undefined, me);
    if (action.status === "relay" || isPassing(action.rejected)) this.#waiting.add(action.id);
  }

  /**
   * Takes back earlier acts about the same that haven't left the device: they would come to nothing, or be refused.
   * Answers whether there were any.
   */
  async #takeBack(address: string, part: BondPart): Promise<boolean> {
    const account = this.#app.Actions.getCurrentAccount();
    const isAboutIt = ({ object, mayBeCancelled }: Action) =>
      mayBeCancelled &&
      Object.hasOwn(WISHES, object.type) &&
      WISHES[object.type as Wish].part === part &&
      object.export(true)["vsaddress"] === address;
    const acts = account?.getActions(undefined, isAboutIt) ?? [];
    for (const { id } of acts) await account?.cancelAction(id).catch(() => {});
    return acts.length > 0;
  }

  #isSo(address: string, means: Partial<Bond>): boolean {
    const bond = this.#app.platform.api.known(address);
    return Object.entries(means).every(([name, value]) => bond[name as keyof Bond] === value);
  }

  async #tellOfRefusal({ account, id, object, rejected }: Action): Promise<void> {
    if (TAKEN_BACK.includes(rejected)) return;
    await this.#learnFrom(rejected);
    if (!(await isFirstToTell(this.#app, id, account.address))) return;
    const { localization, platform, sdk, widgets, zsdk } = this.#app;
    const address = String(object.export(true)["vsaddress"]);
    await Promise.all([localization.more("interface"), sdk.users.get(address, true)]).catch(() => {});
    const code = isLimit(rejected) ? "relationlimit" : rejected === TOO_LATE ? "relationlate" : rejected;
    bringErrorTable();
    // The message names the account, as the press may be long ago
    const label = nameOf(zsdk.userInfo.getShortForm(address));
    widgets.sitemessage(localization.e("labelled", { label, value: platform.errorHandlerSimple(code) }));
  }

  async #learnFrom(code: unknown): Promise<void> {
    if (SO_ALREADY.includes(code)) await this.#app.sdk.user.get(true).catch(() => {});
  }
}

/**
 * Whether a limit was reached. The codes' own words are about posts and stars, so "relationlimit" takes their place.
 */
function isLimit(code: unknown): boolean {
  return refusals.get(code) === "limit";
}
