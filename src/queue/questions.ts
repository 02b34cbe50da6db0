/** What an account's acts ask the person: one question at a time, in all windows together. Meanwhile the acts wait. */
import { CodedError, codeOf, type ErrorCode } from "../base/coded-error";
import type { Account } from "./account";
import type { Action } from "./action";
import { MINUTE } from "./host";

/** Somebody is being asked something. */
export interface UserWait {
  readonly action: string;
  readonly error: ErrorCode;
  /** The window that asks, and when it last said so. */
  readonly owner?: string;
  readonly since?: string;
}

/** Whoever asks says so every minute; after this long in silence the window has gone. */
const LONGEST_PROMPT = 5 * MINUTE;

export class Questions {
  readonly #account: Account;

  constructor(account: Account) {
    this.#account = account;
  }

  /** A question whose window has gone stops nobody. */
  get isOpen(): boolean {
    const { parent, waitUserAction } = this.#account;
    if (!waitUserAction) return false;
    const { since } = waitUserAction;
    return since !== undefined && Math.abs(parent.host.now() - Date.parse(since)) < LONGEST_PROMPT;
  }

  /** Settles as the question does. */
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

  /** Whether a question failed because another window asks, or somebody else is here now: who comes back is asked again. */
  isPutOff(error: unknown): boolean {
    const isElsewhere = ["state", "actions_waitUserInteractive"].includes(String(codeOf(error)));
    return isElsewhere || !this.#account.isCurrentAccount();
  }
}
