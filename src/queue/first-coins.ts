/**
 * The coins with which an account begins. A proxy gives them once, behind a captcha; since its answer may get lost, it
 * is remembered who was asked, so that no other proxy gives them a second time.
 */
import { CodedError, codeOf } from "../base/coded-error";
import { isUnanswered } from "../net/failures";
import type { Account } from "./account";
import type { Action } from "./action";
import { confirmationsOf } from "./coins";
import type { Reason } from "./host";
import type { Questions } from "./questions";

/** First coins that a proxy has promised. */
export interface Awaited {
  readonly transaction: null;
  readonly id: unknown;
  readonly until: Date;
  readonly proxy: string;
}

/** The latest request. Until `until` its coins may be on their way, even if no answer has come. */
export interface Asked {
  readonly proxy: string;
  readonly until: string;
  /** The proxy's answer: mostly the txid of its payment. */
  readonly id?: unknown;
}

const COINS_TAKE = 280_000;
/** Pause after a request that nobody has answered. */
const COINS_AGAIN = 20_000;
/** Another proxy is asked only after so many requests without an answer. Time alone won't do: a clock may jump. */
const MOST_SILENCES = COINS_TAKE / COINS_AGAIN;
const TXID = /^[\da-f]{64}$/;
/** Refusals that only the support can settle. */
const FOR_SUPPORT: readonly unknown[] = ["noproxywithwallet", "error", "iplimit", "uniq"];

export class FirstCoins {
  /** Stored with the account. */
  asked: Asked | null = null;
  readonly #account: Account;
  readonly #questions: Questions;
  /** When a request last had no answer. */
  #unheard = 0;
  /** How many requests in a row had no answer. */
  #silences = 0;
  /**
   * The person has just asked for the coins, so the screen may show that a proxy is looked for. At other times that
   * would disturb whoever reads or writes.
   */
  #isWished = false;
  /** The person has said no, so this tab doesn't ask again. Another tab or a later start may. */
  #checkRequestUnspentsInAnotherSession = false;

  constructor(account: Account, questions: Questions) {
    this.#account = account;
    this.#questions = questions;
  }

  /** Asks for first coins for an act that finds nothing to spend. Fails while that isn't allowed. */
  async getFor(action: Action): Promise<void> {
    const { parent } = this.#account;
    const isResting = Math.abs(parent.host.now() - this.#unheard) < COINS_AGAIN;
    if (this.#checkRequestUnspentsInAnotherSession || isResting) throw new CodedError("actions_noinputs");
    const reason = action.options.registers && this.#account.getStatus() !== "registered" ? "registration" : "balance";
    try {
      await this.#questions.ask(action, "actions_noinputs", () => this.requestUnspents(reason));
    } catch (error) {
      // Without an answer, or without room to note the request, nobody has said no: it is tried again after a pause
      if (isUnanswered(error) || codeOf(error) === "actions_notsaved") {
        this.#unheard = parent.host.now();
        this.#silences += 1;
        return;
      }
      if (this.#questions.isPutOff(error)) throw error;
      action.checkInAnotherSession = true;
      this.#checkRequestUnspentsInAnotherSession = true;
    }
  }

  /** The device has its connection back. */
  wake(): void {
    this.#unheard = 0;
  }

  /** The person wants to be asked again. */
  release(): void {
    this.#unheard = 0;
    this.#isWished = true;
    this.#checkRequestUnspentsInAnotherSession = false;
  }

  /** A proxy has promised them. */
  willChangeUnspentsCallback(id: unknown, proxy: string): void {
    const account = this.#account;
    const until = new Date(account.parent.host.now() + COINS_TAKE);
    account.unspents = { ...account.unspents, willChange: { transaction: null, id, until, proxy } };
    account.trigger();
  }

  /** Gives up promised coins that are overdue. */
  checkWillChangeUnspents(): void {
    const account = this.#account;
    const { willChange } = account.unspents;
    if (!willChange) return;
    const left = willChange.until.getTime() - account.parent.host.now();
    if (left > 0 && left <= COINS_TAKE) return;
    account.unspents = { ...account.unspents, willChange: null };
    account.trigger();
  }

  /** Asks a proxy for first coins, once the person has solved a captcha. Without `proxy` one is looked for. */
  async requestUnspents(reason: Reason, proxy?: string): Promise<void> {
    const account = this.#account;
    const { host } = account.parent;
    const { network, prompts } = host;
    const isQuiet = !this.#isWished;
    this.#isWished = false;
    let asked = proxy;
    try {
      if (await this.#isPaymentOut()) return this.willChangeUnspentsCallback(this.asked?.id, this.asked?.proxy ?? "");
      asked ??= await network.proxyWithCoins(isQuiet, this.#mayComeFrom);
      for (;;) {
        if (!account.isCurrentAccount()) throw new CodedError("state");
        const captcha = await prompts.captcha(reason, asked);
        // Meanwhile the coins may have come, or another tab may have asked for them
        await account.loadUnspents();
        account.parent.follow();
        if (account.balanceOf() > 0 || account.unspents.willChange) return;
        if (!account.isCurrentAccount()) throw new CodedError("state");
        const before = this.asked;
        const until = new Date(host.now() + COINS_TAKE).toISOString();
        // The same proxy keeps its first request's `until`. Otherwise one that never answers would be asked for ever
        this.#note(before && this.#mayComeFrom === asked ? before : { proxy: asked, until });
        // If the request can't be noted, a later start would ask another proxy, and get the coins twice
        if (account.parent.isFull) {
          this.#note(before);
          throw new CodedError("actions_notsaved");
        }
        try {
          const id = await network.requestCoins(asked, { address: account.address, captcha, key: reason });
          this.#silences = 0;
          this.#note({ proxy: asked, until, id });
          this.willChangeUnspentsCallback(id, asked);
          return;
        } catch (error) {
          if (isUnanswered(error)) throw error;
          // "uniq": this account has had its coins, so an earlier request has arrived
          const areComing = codeOf(error) === "uniq" && before !== null;
          this.#note(areComing ? null : before);
          if (areComing) return this.willChangeUnspentsCallback(null, asked);
          // After a refused captcha comes a new one: the person sets the pace
          if (codeOf(error) !== "captcha") throw error;
        }
      }
    } catch (error) {
      if (FOR_SUPPORT.includes(codeOf(error))) prompts.support(reason, codeOf(error), asked);
      throw error;
    }
  }

  #note(asked: Asked | null): void {
    const { parent } = this.#account;
    // Before `asked` is set: `save` reads what other tabs have stored, which would replace it
    parent.follow();
    this.asked = asked;
    parent.save();
  }

  /** The proxy whose coins may still be on their way. Another one would give them a second time. */
  get #mayComeFrom(): string | undefined {
    const { proxy, until = "" } = this.asked ?? {};
    const left = Date.parse(until) - this.#account.parent.host.now();
    const isOver = left <= 0 || left > COINS_TAKE;
    return isOver && this.#silences >= MOST_SILENCES ? undefined : proxy;
  }

  /** Whether the proxy's payment exists and waits for its block. */
  async #isPaymentOut(): Promise<boolean> {
    const { id } = this.asked ?? {};
    if (typeof id !== "string" || !TXID.test(id)) return false;
    const record = await this.#account.parent.host.network.transaction(id).catch((error: unknown) => {
      if (isUnanswered(error)) throw error;
    });
    return record !== undefined && confirmationsOf(record) === 0;
  }
}
