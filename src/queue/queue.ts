/**
 * The queue's door, which is there from the start. The queue itself (`Actions`), with all code that signs, is loaded
 * only for people who are signed in. Listeners that are added before are kept until then.
 */
import { CodedError } from "../base/coded-error";
import type { ActKind, PayloadOf } from "../payloads/acts";
import type { Account } from "./account";
import type { Action, ActionOf, ActionSettings } from "./action";
import type { Actions, QueueEvents } from "./actions";
import type { Orders } from "./orders";

type Event = keyof QueueEvents;

export class Queue {
  readonly #signedIn: () => string;
  readonly #load: () => Promise<Actions>;
  #actions: Actions | undefined;
  #opening: Promise<Actions> | undefined;
  /** Calls of `on`, `off` and `clbk` that came before the queue was loaded. */
  readonly #first: ((actions: Actions) => void)[] = [];

  /** `signedIn` answers the address of whoever can sign, or the empty text. */
  constructor(signedIn: () => string, load: () => Promise<Actions>) {
    this.#signedIn = signedIn;
    this.#load = load;
  }

  /** Loads the queue, which goes on with what waits from earlier visits. */
  async prepare(): Promise<void> {
    (await this.#open()).prepare();
  }

  /**
   * Settles with the act once it is queued, or sent if that can happen at once; fails when it is refused. What carries
   * coins has to be an order: `pay` in platform/money. It takes the kinds that `payloads/kits.ts` lists: any other
   * would be gone after a reload.
   */
  async addActionAndSendIfCan<Sent extends PayloadOf<ActKind>>(
    object: Sent,
    priority?: number,
    // Read now: somebody else may be signed in by the time the queue is loaded
    address = this.#signedIn(),
    settings?: ActionSettings,
  ): Promise<ActionOf<Sent>> {
    const actions = await this.#open();
    if (actions.orders.costOf(object) !== 0) throw new CodedError("actions_noorder");
    return actions.addActionAndSendIfCan(object, priority, address, settings);
  }

  /** For `pay` in platform/money alone. */
  async orders(): Promise<Orders> {
    return (await this.#open()).orders;
  }

  async addAccount(address: string): Promise<Account> {
    return (await this.#open()).addAccount(address);
  }

  async cancelAction(address: string, actionId: string): Promise<void> {
    return (await this.#open()).cancelAction(address, actionId);
  }

  getAccounts(): ReadonlyMap<string, Account> {
    return this.#actions?.getAccounts() ?? new Map();
  }

  getCurrentAccount(): Account | undefined {
    return this.#actions?.getCurrentAccount();
  }

  getActionById(id: string): Action | null {
    return this.#actions?.getActionById(id) ?? null;
  }

  getActionsByApp(application: string): Action[] {
    return this.#actions?.getActionsByApp(application) ?? [];
  }

  /** Answers a function that removes the listener. */
  on<Name extends Event>(event: Name, listener: (data: QueueEvents[Name]) => void): () => void {
    this.#tell((actions) => actions.on(event, listener));
    return () => this.off(event, listener);
  }

  off<Name extends Event>(event: Name, listener: (data: QueueEvents[Name]) => void): void {
    this.#tell((actions) => actions.off(event, listener));
  }

  /** Sets the one listener of that name. Without a listener it removes the one that is there. */
  clbk<Name extends Event>(event: Name, name: string, listener?: (data: QueueEvents[Name]) => void): void {
    this.#tell((actions) => actions.clbk(event, name, listener));
  }

  /** Notices from the socket. */
  readonly ws: Actions["ws"] = {
    transaction: (notice) => this.#actions?.ws.transaction(notice),
    block: (notice) => this.#actions?.ws.block(notice),
  };

  /** The device is online again: what waits for its next try is tried now. */
  wake(): void {
    this.#actions?.wake();
  }

  /** This tab closes. If it was asking the person something, another tab may ask now. */
  leave(): void {
    this.#actions?.leave();
  }

  #tell(say: (actions: Actions) => void): void {
    if (this.#actions) say(this.#actions);
    else this.#first.push(say);
  }

  async #open(): Promise<Actions> {
    this.#opening ??= this.#begin().catch((error: unknown) => {
      // The next call loads it again
      this.#opening = undefined;
      throw error;
    });
    return this.#opening;
  }

  async #begin(): Promise<Actions> {
    const actions = await this.#load();
    for (const say of this.#first.splice(0)) say(actions);
    this.#actions = actions;
    return actions;
  }
}
