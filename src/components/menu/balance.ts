/** The person's coins in the bar. A change counts up or down to the new sum, so that it is noticed. */
import type { Scope } from "../../base/scope";
import { rand } from "../../base/ids";
import type { Screen } from "../../frame/screen";
import { rifticker } from "../../page/ticker";

const DURATION = { shortest: 400, longest: 1200 };

export function followBalance(screen: Screen<"menu">, line: HTMLElement, scope: Scope): void {
  const balance = new Balance(screen, line, scope);
  balance.update();
  screen.Actions.clbk("change", "menu", () => balance.update());
  scope.own(() => screen.Actions.clbk("change", "menu"));
}

class Balance {
  readonly #screen: Screen<"menu">;
  readonly #line: HTMLElement;
  readonly #scope: Scope;
  #shown: number | undefined;

  constructor(screen: Screen<"menu">, line: HTMLElement, scope: Scope) {
    this.#screen = screen;
    this.#line = line;
    this.#scope = scope;
  }

  update(): void {
    const account = this.#screen.Actions.getCurrentAccount();
    const balance = account?.actualBalance(account.allAddresses()) ?? { actual: 0, total: 0, tempbalance: 0 };
    const before = this.#shown;
    if (balance.actual === before) return;
    this.#shown = balance.actual;
    if (before === undefined || matchMedia("(prefers-reduced-motion: reduce)").matches) this.#write(balance.actual);
    else this.#count(before, balance.actual);
    const holder = this.#line.querySelector<HTMLElement>(".numberWrp");
    if (holder) this.#screen.sdk.wallet.drawSpendLineActions(holder, balance);
  }

  #count(from: number, to: number): void {
    const begin = performance.now();
    const duration = rand(DURATION.shortest, DURATION.longest);
    const step = () => {
      // A newer sum has begun its own count
      if (this.#scope.closed || this.#shown !== to) return;
      const part = Math.min((performance.now() - begin) / duration, 1);
      this.#write(Number((from + (to - from) * part).toFixed(8)));
      if (part < 1) requestAnimationFrame(step);
    };
    requestAnimationFrame(step);
  }

  #write(amount: number): void {
    const place = this.#line.querySelector(".amount");
    if (!place) return;
    rifticker.add(() => (place.textContent = this.#screen.platform.mp.coin(amount)));
  }
}
