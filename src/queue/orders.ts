/**
 * An order is an act with an idempotency key: its id, which the caller makes. The same id again, from an impatient
 * finger, another tab or a later start, is the same order, and it is carried out once. All that carries coins comes
 * this way, through `pay` in platform/money.
 *
 * An order that was refused may be given again, also with another sum. Then it has several acts, `order.1-…`,
 * `order.2-…`, and any of them may still arrive. So each spends a coin of the one before it: the chain takes only one
 * of them. `insteadOf` does the same for other orders that an act takes the place of. The caller hears which act has
 * counted, and by its `press` whether that act is its own.
 */
import { units, unitsOf, type Units } from "../base/amounts";
import { CodedError, codeOf, type ErrorCode } from "../base/coded-error";
import { makeid } from "../base/ids";
import type { UnspentRecord } from "../net/wire/records";
import type { Payload } from "../payloads/payload";
import type { Account } from "./account";
import type { Action, ActionSettings } from "./action";
import type { Actions } from "./actions";
import { isSame } from "./coins";
import { optionsOf } from "./options";
import { LOST_BY_NODES, refusals } from "./refusals";
import { findAnywhere } from "./search";

/**
 * Several forms may press one order, each with another sum. By this a form knows which of the order's acts is its own.
 */
export interface Press {
  readonly form: string;
  /** A mark of the payload: the same for two presses that pay the same. */
  readonly content: string;
}

type Result =
  /** The network has it. */
  | {
      readonly status: "sent";
      readonly txid: string;
      readonly actionId: string;
      /** It had been refused, and has arrived after all. */
      readonly isLate?: true;
    }
  /** The queue sends it as soon as it can; until then it can be cancelled. `code` says what it waits for. */
  | { readonly status: "waiting"; readonly code: ErrorCode | undefined; readonly actionId: string }
  /** It may have arrived. The queue finds out by itself. */
  | { readonly status: "unclear"; readonly actionId: string }
  /**
   * Nothing was paid, and nothing will be unless the order is given again. `errorHandler` finds the node's own words in
   * `error`.
   */
  | { readonly status: "refused"; readonly code: ErrorCode; readonly actionId?: string; readonly error?: unknown };

export type Outcome = Result & { readonly press?: Press | undefined };

export interface Estimate {
  /** As far as it was worked out. */
  readonly fee: Units;
  /** The reason that would hold the payment back. */
  readonly failure: ErrorCode | undefined;
}

/** An order's act as it is remembered once it has left the queue's list. */
export type Remains = Pick<
  Action,
  "id" | "transaction" | "rejected" | "completed" | "refused" | "inputs" | "outputs"
> & {
  readonly settings: Pick<ActionSettings, "press">;
};

/**
 * The id of an order's act: the order's, how often the order was given, and a random end. Two tabs may count the same,
 * as when one of them had no room to store a refusal: their acts must not have the same id.
 */
const actOf = (order: string, time: number) => `${order}.${time}-${makeid()}`;
const orderOf = (actId: string) => actId.slice(0, actId.lastIndexOf("."));
const timeOf = (actId: string) => Number.parseInt(actId.slice(actId.lastIndexOf(".") + 1));
export const isOrdered = (actId: string): boolean => actId.includes(".");
/** Earlier versions wrote form and content at the end of the act's id. */
const PRESSED = /\.\d+-[\da-f-]{36}([\da-f-]{36})(.+)$/;

export class Orders {
  readonly #actions: Actions;
  /** Orders that this tab is giving right now. How an earlier attempt ended says nothing about this one. */
  readonly #given = new Set<string>();
  readonly #followers = new Set<() => void>();

  constructor(actions: Actions) {
    this.#actions = actions;
  }

  /** Answers after the first attempt to send it, or at once what has become of the order if it was given before. */
  give(order: string, payload: Payload, settings: ActionSettings, author: string): Promise<Outcome> {
    const before = this.#find(order);
    let stop = () => {};
    // The tab whose turn it is may sleep. Then this one may hear from others that the order has been sent
    const arrived = new Promise<Outcome>((resolve) => {
      stop = this.follow(order, (outcome) => outcome?.status === "sent" && resolve(outcome));
    });
    // Whoever gives the same order meanwhile, here or in another tab, waits for the answer
    const answer: Promise<Outcome> = this.#actions.host.storage.exclusively(`order ${order}`, async () => {
      const known = this.#find(order);
      // A caller that knew of the refusal wants another attempt. One that didn't gets the refusal as its answer
      const isAgain = known?.status === "refused" && before?.status === "refused" && known.actionId === before.actionId;
      if (known && !isAgain) return known;
      if (known?.actionId) {
        const { actionId, press } = known;
        try {
          const earlier = await this.#findEarlier(order);
          if (earlier) return earlier;
        } catch {
          return { status: "unclear", actionId, press };
        }
      }
      let failure: { readonly code: ErrorCode; readonly error: unknown } | undefined;
      try {
        await this.#send(order, payload, settings, author);
      } catch (error) {
        failure = { code: codeOf(error), error };
      }
      // Ask the queue, not the error: another tab may go on with what has failed here
      const outcome = this.#find(order);
      if (outcome && outcome.status !== "refused") return outcome;
      return {
        status: "refused",
        code: "actions_rejected",
        ...outcome,
        ...failure,
      };
    });
    this.#given.add(order);
    return Promise.race([arrived, answer]).finally(() => {
      stop();
      this.#given.delete(order);
      for (const look of this.#followers) look();
    });
  }

  /** Tells once, as soon as nodes have told which coins there are now. Answers how to stop. */
  awaitCoins(tell: () => void): () => void {
    const updated = () => this.#actions.getCurrentAccount()?.unspents.updated;
    const before = updated();
    const look = () => {
      if (updated() === before) return;
      stop();
      tell();
    };
    const stop = () => this.#actions.off("change", look);
    this.#actions.on("change", look);
    return stop;
  }

  /** Tells what has become of it, now and whenever that changes. Answers how to stop. */
  follow(order: string, tell: (outcome: Outcome | undefined) => void): () => void {
    let told: string | undefined;
    const look = () => {
      const outcome = this.find(order);
      const text = JSON.stringify(outcome ?? null);
      if (text === told) return;
      told = text;
      tell(outcome);
    };
    this.#actions.on("change", look);
    this.#followers.add(look);
    look();
    return () => {
      this.#actions.off("change", look);
      this.#followers.delete(look);
    };
  }

  /** What has become of an order; nothing when nobody has given it. */
  find(order: string): Outcome | undefined {
    const outcome = this.#find(order);
    const isOpen = this.#given.has(order) && (!outcome || outcome.status === "refused");
    return isOpen ? { status: "unclear", actionId: outcome?.actionId ?? "", press: outcome?.press } : outcome;
  }

  /** The same, but the network is asked whether a refused one has arrived after all. Fails while nobody can tell. */
  async findArrived(order: string): Promise<Outcome | undefined> {
    const outcome = this.find(order);
    return outcome?.status === "refused" ? this.#findEarlier(order) : outcome;
  }

  /** The outcomes of all orders whose ids begin so, by id. */
  findAll(start: string): ReadonlyMap<string, Outcome> {
    this.#actions.follow();
    const acts = [...this.#actions.getAccounts().values()].flatMap((account) =>
      account.getWithRemains((id) => isOrdered(id) && id.startsWith(start)),
    );
    const orders = new Set([...acts.map(({ id }) => orderOf(id)), ...this.#given].filter((id) => id.startsWith(start)));
    return new Map(
      [...orders].flatMap((order) => {
        const outcome = this.find(order);
        return outcome ? [[order, outcome] as const] : [];
      }),
    );
  }

  #find(order: string): Outcome | undefined {
    this.#actions.follow();
    const outcomes = this.#actsOf(order).map(outcomeOf);
    const isSent = ({ status }: Outcome) => status === "sent";
    return outcomes.find(isSent) ?? outcomes.find(isHeld) ?? outcomes.at(-1);
  }

  async cancel(order: string): Promise<void> {
    this.#actions.follow();
    // Refused acts stay as they are: the order may just be given again
    const acts = this.#actsOf(order).filter((act) => isHeld(outcomeOf(act)));
    if (acts.length === 0) throw new CodedError("actions_noAction");
    for (const act of acts) {
      if (!("account" in act)) throw new CodedError("actions_noAction");
      await act.account.cancelAction(act.id);
    }
  }

  /**
   * Whether another act carries out the same order. Tabs that store something at the same moment may both have begun
   * it: the act that is out goes on, or else the first by its id.
   */
  isDoneBeside({ id }: Action): boolean {
    if (!isOrdered(id)) return false;
    const others = this.#actsOf(orderOf(id)).filter((act) => act.id !== id && isHeld(outcomeOf(act)));
    return others.some((act) => act.id < id || act.transaction !== null || ("account" in act && act.mayBeOut));
  }

  /** Whether a refused act before this one has arrived after all. Fails while nobody can tell. */
  async isDoneBefore(action: Action): Promise<boolean> {
    const { account, id, inputs, settings } = action;
    if (!isOrdered(id)) return false;
    // The shared coin may only seem to be gone, because this tab hasn't the latest list
    if (this.mayBeBefore(action) || (inputs.length > 0 && !(await account.updateUnspents(0))))
      throw new CodedError("actions_inputs_not_updated");
    if (await this.#findEarlier(orderOf(id), id)) return true;
    for (const other of settings.insteadOf ?? [])
      if (await this.#findEarlier(orderOf(other), id, timeOf(other))) return true;
    return false;
  }

  /**
   * The coins that the act has to spend if they are still there, so that the chain takes only one of several acts: the
   * coin of its own earlier attempts, and those of the orders in `insteadOf`. Each comes once.
   */
  sharedWith({ account, inputs, settings }: Action): readonly UnspentRecord[] {
    const others = (settings.insteadOf ?? []).map((act) => this.#sharedBy(orderOf(act), account, timeOf(act)));
    const all = [inputs.slice(0, 1), ...others].flat();
    return all.filter((coin, place) => all.findIndex((other) => isSame(coin, other)) === place);
  }

  /** The coin that all attempts of an order spend. */
  #sharedBy(order: string, account: Account, latest = Infinity): readonly UnspentRecord[] {
    const acts = this.#actsOf(order, [account]).filter(({ id }) => timeOf(id) <= latest);
    return acts.findLast(({ inputs }) => inputs.length > 0)?.inputs.slice(0, 1) ?? [];
  }

  /**
   * Whether some other act may have spent a coin that this one shares with refused acts. While it isn't known whether
   * that other act has arrived, a refused one still can.
   */
  mayBeBefore(action: Action): boolean {
    const { account, id } = action;
    if (!isOrdered(id)) return false;
    const shared = this.sharedWith(action);
    const isUnclear = (act: Action) => act.id !== id && act.isLive && act.mayBeOut && act.transaction === null;
    return account
      .getActions(undefined, isUnclear)
      .some(({ inputs }) => inputs.some((coin) => shared.some((other) => isSame(coin, other))));
  }

  /** The fee that the network would take for a payload now. */
  async estimate(payload: Payload): Promise<Estimate> {
    const action = this.#actions.getCurrentAccount()?.prepareAction(payload);
    if (!action) return { fee: units(0), failure: "actions_address" };
    try {
      return { fee: unitsOf((await action.prepareTransaction()).calculatedFee), failure: undefined };
    } catch (error) {
      return { fee: unitsOf(action.estimatedFee), failure: codeOf(error) };
    }
  }

  /** Base units that leave the account with it, its fee aside. */
  costOf(payload: Payload): number {
    return optionsOf(payload).amount?.(payload, this.#actions.host.test) ?? 0;
  }

  async #send(order: string, payload: Payload, settings: ActionSettings, author: string): Promise<void> {
    const account = this.#actions.getCurrentAccount();
    if (account?.address !== author) throw new CodedError("actions_address");
    // Right after the start the coins aren't known yet
    if (!account.checkAccountReadySend()) await account.updateUnspents();
    // The queue of a typed key ends with its form. Typed again, the key has a new queue, which may have paid by now
    if (this.#actions.isOver) throw new CodedError("closed");
    const earlier = this.#actsOf(order);
    // Only this account's: another one's coins can't be spent here
    const shared = this.#sharedBy(order, account);
    // The latest act of each: if those orders are given again, that is another payment
    const insteadOf = settings.insteadOf?.flatMap((other) => this.#actsOf(other).at(-1)?.id ?? []);
    const id = actOf(order, timeOf(earlier.at(-1)?.id ?? ".0") + 1);
    const action = account.addAction(payload, undefined, { ...settings, ...(insteadOf && { insteadOf }) }, id);
    // It spends the same coin as the order's earlier act, so the chain takes only one of them
    action.inputs = shared;
    action.report();
    await this.#actions.sendIfCan(action);
  }

  /** A refused order's transaction that the network has after all. Fails while nobody can tell. */
  async #findEarlier(order: string, besides?: string, latest = Infinity): Promise<Outcome | undefined> {
    const acts = this.#actsOf(order).filter(({ id }) => id !== besides && timeOf(id) <= latest);
    const made = acts.flatMap((act) =>
      [...act.refused, ...(act.transaction ? [act.transaction] : [])].map((txid) => [txid, act] as const),
    );
    const madeBy = new Map(made);
    const txid = await findAnywhere(this.#actions.host.network, [...madeBy.keys()], true);
    const act = madeBy.get(txid ?? "");
    if (txid === undefined || !act) return undefined;
    this.#actions.emit("arrived", { txid, act });
    // Since the refusal its coins have counted as unspent
    void this.#actions
      .getCurrentAccount()
      ?.updateUnspents(0)
      .catch(() => {});
    return { status: "sent", txid, actionId: act.id, press: pressOf(act) };
  }

  /** The latest comes last. */
  #actsOf(
    order: string,
    accounts: Iterable<Account> = this.#actions.getAccounts().values(),
  ): readonly (Action | Remains)[] {
    return [...accounts]
      .flatMap((account) => account.getWithRemains((id) => isOrdered(id) && orderOf(id) === order))
      .toSorted((one, other) => timeOf(one.id) - timeOf(other.id));
  }
}

function isHeld({ status }: Outcome): boolean {
  return status !== "refused";
}

function pressOf({ id, settings }: Action | Remains): Press | undefined {
  if (settings.press) return settings.press;
  const [, form, content] = PRESSED.exec(id) ?? [];
  return form && content ? { form, content } : undefined;
}

function outcomeOf(act: Action | Remains): Outcome {
  return { ...resultOf(act), press: pressOf(act) };
}

function resultOf(act: Action | Remains): Result {
  const { id: actionId, transaction, refused, rejected, completed } = act;
  const action = "account" in act ? act : undefined;
  if (rejected !== null && !completed) {
    // Nodes forget; one of them may still have it
    const isLost = transaction !== null && rejected === LOST_BY_NODES;
    if (action?.isInDoubt || isLost) return { status: "unclear", actionId };
    const willTryAgain = action !== undefined && refusals.get(rejected) === "wait";
    return { status: willTryAgain ? "waiting" : "refused", code: rejected, actionId };
  }
  if (transaction)
    return { status: "sent", txid: transaction, actionId, ...(refused.includes(transaction) && { isLate: true }) };
  return action?.mayBeOut
    ? { status: "unclear", actionId }
    : { status: "waiting", code: action?.currentState, actionId };
}
