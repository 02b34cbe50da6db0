/** What helps a refused act when time alone doesn't: first coins, another name, a search for its lost transaction. */
import { CodedError, codeOf, type ErrorCode } from "../base/coded-error";
import type { Account } from "./account";
import type { Action } from "./action";
import { LOST } from "./attempts";
import type { FirstCoins } from "./first-coins";
import { MINUTE } from "./host";
import type { Questions } from "./questions";
import { LOST_BY_NODES, LOST_FOR_GOOD, refusals } from "./refusals";

export class Remedies {
  readonly #account: Account;
  readonly #questions: Questions;
  readonly #firstCoins: FirstCoins;

  constructor(account: Account, questions: Questions, firstCoins: FirstCoins) {
    this.#account = account;
    this.#questions = questions;
    this.#firstCoins = firstCoins;
  }

  /** Looks for a remedy. Fails with what remains of the failure. */
  async actionRejected(action: Action, failure: ErrorCode): Promise<void> {
    const treatment = refusals.get(failure);
    if (treatment === "wait") {
      // An act that was cancelled meanwhile must not be tried again
      if (action.rejected === failure) action.rejectWait ??= new Date(this.#now + 2 * MINUTE);
      return;
    }
    if (action.checkInAnotherSession) throw new CodedError(failure);
    if (failure === "actions_noinputs") return this.#firstCoins.getFor(action);
    if (failure === LOST_BY_NODES) return this.#searchLost(action);
    if (failure === 18 && action.options.registers) return this.#askForName(action);
    if (treatment !== "useraction") throw new CodedError(failure);
  }

  /** Nodes forget; only when no proxy knows the transaction any more is it really lost. */
  async #searchLost(action: Action): Promise<void> {
    const { sent, options } = action;
    // `sent` may lie in the future, if the clock ran ahead then
    if (!sent || !action.transaction || Math.abs(this.#now - sent.getTime()) < LOST) return;
    const verdict = await action.checkTransactionWide().catch(() => 0);
    if (verdict > 0) action.setCompleted();
    else if (verdict === 0) action.checkInAnotherSession = true;
    else if (options.sendAgain) action.sendAgain();
    else action.refuse(LOST_FOR_GOOD);
  }

  async #askForName(action: Action): Promise<void> {
    const { parent, status } = this.#account;
    // The person has chosen another name in the meantime, with a newer profile
    if (action.isReplaced === true) action.replaced();
    if (action.isReplaced) return;
    try {
      await this.#questions.ask(action, 18, () => parent.host.prompts.changeUserName());
      // The new profile takes its place
      action.replaced();
    } catch (error) {
      if (this.#questions.isPutOff(error)) throw error;
      if (codeOf(error) === "close" && status.value) action.rejectedByUser();
      else action.checkInAnotherSession = true;
    }
  }

  get #now(): number {
    return this.#account.parent.host.now();
  }
}
