/** What an account's acts ask the person: one question at a time, in all tabs together. Meanwhile the acts wait. */
import { CodedError, codeOf, type ErrorCode } from "../base/coded-error";
import type { Account } from "./account";
import type { Action } from "./action";
import { MINUTE } from "./host";

/** Somebody is being asked something. */
export interface UserWait {
  readonly action: string;
  readonly error: ErrorCode;
  /** The tab that asks, and when it last said so. */
  readonly owner?: string;
  readonly since?: string;
}

/** The tab that asks says so every minute. After this long in silence it has closed. */
const LONGEST_PROMPT = 5 * MINUTE;

export class Questions {
  readonly #account: Account;

  constructor(account: Account) {
    this.#account = account;
  }

  /** Whether the person is being asked something. A question whose tab has closed doesn't count. */
  get isOpen(): boolean {
    const { parent, waitUserAction } = this.#account;
    if (!waitUserAction) return false;
    const { since } = waitUserAction;
    return since !== undefined && Math.abs(parent.host.now() - Date.parse(since)) < LONGEST_PROMPT;
  }

  /** Asks the person, and settles as `question` does. Fails at once while another question is open. */
  async ask(action: Action, error: ErrorCode, question: () => Promise<void>): Promise<void> {
    const account = this.#account;
    const { host, id: owner } = account.parent;
    if (!account.isCurrentAccount()) throw new CodedError("actions_userInteractive");
    if (this.isOpen) throw new CodedError("actions_waitUserInteractive");
    const say = () => {
      const since = new Date(host.now()).toISOString();
      account.waitUserAction = { action: action.id, error, owner, since };
      account.trigger();
    };
    say();
    const renewal = setInterval(say, MINUTE);
    try {
      await question();
    } finally {
      clearInterval(renewal);
      account.waitUserAction = null;
      account.trigger();
    }
  }

  /** Whether it failed only because another tab asks, or somebody else has signed in: then it is asked again later. */
  isPutOff(error: unknown): boolean {
    const isElsewhere = ["state", "actions_waitUserInteractive"].includes(String(codeOf(error)));
    return isElsewhere || !this.#account.isCurrentAccount();
  }
}
