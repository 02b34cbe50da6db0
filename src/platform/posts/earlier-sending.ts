/**
 * The words in a field may have been sent before: the page closed meanwhile, or another tab sends them. Whoever wrote
 * on in them would publish the same words twice. A manuscript asks here when it shows what is kept; `publish` looks
 * once more.
 */
import type { Scope } from "../../base/scope";
import type OrdersService from "../money/orders.service";
import { isOnItsWay, isUndecided } from "./publishing";

interface Sdk {
  readonly orders: Pick<OrdersService, "follow">;
}

interface Writer {
  /** Under which id what stands there now is sent: see `orderOf` of the drafts. */
  order(): string;
  isSending(): boolean;
  /** What stands there is on its way, and no draft any more. */
  gone(order: string): void;
  changed(): void;
}

/** Milliseconds for which nobody can write on in what may just be going out. */
const LONGEST_HOLD = 15_000;
const LONGEST_SEARCH = 2000;

export class EarlierSending {
  readonly #sdk: Sdk;
  readonly #writer: Writer;
  readonly #scope: Scope;
  #following: Scope | undefined;
  /** It may just be going out: nobody writes on in it. */
  isHeld = false;

  constructor(sdk: Sdk, writer: Writer, scope: Scope) {
    this.#sdk = sdk;
    this.#writer = writer;
    this.#scope = scope;
  }

  /** For each draft that is shown. Settles when it is known whether that was sent before, or when it takes too long to find out. */
  async look(): Promise<void> {
    const patience = new Promise<void>((resolve) => this.#scope.timeout(resolve, LONGEST_SEARCH));
    await Promise.race([this.#follow().catch(() => {}), patience]);
  }

  async #follow(): Promise<void> {
    const writer = this.#writer;
    const order = writer.order();
    this.#following?.close();
    const scope = (this.#following = this.#scope.child());
    const hold = (isHeld: boolean) => {
      if (isHeld === this.isHeld) return;
      this.isHeld = isHeld;
      writer.changed();
    };
    scope.own(() => hold(false));
    scope.timeout(() => hold(false), LONGEST_HOLD);
    const end = Date.now() + LONGEST_HOLD;
    await this.#sdk.orders.follow(
      order,
      (outcome) => {
        const isOpen = !writer.isSending() && isUndecided(outcome);
        if (order !== writer.order()) return scope.close();
        hold(isOpen && Date.now() < end);
        if (!isOnItsWay(outcome) || writer.isSending()) return;
        scope.close();
        writer.gone(order);
      },
      scope,
    );
  }
}
