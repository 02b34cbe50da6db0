/**
 * Random histories of forms that pay: several for the same people at once, left open or gone with their page, pressed again with another
 * sum. Somebody is told of every payment, and what they are told is true.
 *
 *     HISTORIES=3000 SEED=1 npm test -- --project unit src/platform/money/payment-forms     as long as you like
 */
import { afterEach, beforeEach, test, vi } from "vitest";
import { COIN, units } from "../../base/amounts";
import { Scope } from "../../base/scope";
import type { Payload } from "../../payloads/payload";
import { ContentBoost } from "../../payloads/scores";
import { Transaction } from "../../payloads/transfer";
import { History, playHistories, type Step, type Wish } from "../../queue/histories-testing";
import { MINUTE } from "../../queue/host";
import {
  ann,
  refusedAndLate,
  SECOND,
  someone,
  takenBut,
  useOwnTime,
  type Device,
  type Window,
} from "../../queue/testing";
import { OnePayment } from "./one-payment";
import { payerIn } from "./testing";
import { orderIn, Untold } from "./untold";

await vi.hoisted(async () => (await import("../../queue/testing")).useLocalStorages());

beforeEach(() => {
  useOwnTime();
  vi.stubGlobal("reportError", vi.fn());
});
afterEach(() => {
  vi.restoreAllMocks();
});

interface Form {
  readonly window: Window;
  readonly payment: OnePayment;
  /** What stands in it. */
  coins: number;
  /** Acts that its presses came to first. */
  readonly acts: Set<string>;
  /** So often it has said that an earlier payment has arrived. */
  earlier: number;
  /** It still looks for a payment of the last page: until then nobody can press in it. */
  isOpening: boolean;
}

interface Errand extends Wish {
  readonly device: Device;
  readonly forms: Form[];
  /** What a new page finds of the last: orders, and how much each shall pay. */
  readonly untold: Map<string, { readonly form: Form; readonly coins: number }>;
  /** Payments that somebody was told of as those in their form, with what stood there. */
  readonly sent: Map<string, number>;
}

class Forms extends History<Errand> {
  constructor(seed: number) {
    super(seed);
    // Who presses so often pays much
    this.world.chain.give(ann.address, 90 * COIN);
    this.world.chain.mine(2);
  }

  protected place(window: Window): void {
    const { receiver, mark } = this.wish(window);
    const errand: Errand = {
      payload: this.world.happens(0.3) ? new ContentBoost(mark) : new Transaction(),
      receiver,
      mark,
      device: window.device,
      forms: [],
      untold: new Map(),
      sent: new Map(),
    };
    this.orders.push(errand);
    this.#press(this.#form(window, errand), errand);
  }

  #form(window: Window, errand: Errand, coins = this.world.draw([1, 2])): Form {
    const payer = payerIn(window);
    const { orders } = payer.sdk;
    const pay = orders.pay.bind(orders);
    orders.pay = async (order) => {
      const outcome = await pay(order);
      const { actionId = "" } = outcome;
      if (!errand.forms.some(({ acts }) => acts.has(actionId))) form.acts.add(actionId);
      return outcome;
    };
    const payment: OnePayment = new OnePayment(payer, {
      scope: new Scope(),
      changed: () => {},
      untold: {
        add: (order) => errand.untold.set(order, { form, coins: form.coins }),
        remove(order) {
          for (const known of errand.untold.keys())
            if (known === order || orderIn(known) === order) errand.untold.delete(known);
        },
      },
      settled: (txid) => {
        if (txid) errand.sent.set(txid, form.coins);
        else if (payment.problem === "walletEarlier") form.earlier += 1;
      },
    });
    const form: Form = { window, payment, coins, acts: new Set(), earlier: 0, isOpening: false };
    errand.forms.push(form);
    return form;
  }

  /** Whoever pays more pays somebody else, too. A post is boosted more. */
  #payload(errand: Errand, coins: number): Payload {
    if (errand.payload instanceof ContentBoost) {
      const boost = new ContentBoost(errand.mark);
      boost.amount.set(coins);
      return boost;
    }
    const other = someone(100 + this.orders.indexOf(errand));
    const addresses = coins === 1 ? [errand.receiver] : [other, errand.receiver];
    const paid = addresses.map((address) => ({ address, amount: units(coins * COIN) }));
    return Transaction.to(paid, [ann.address]);
  }

  #press({ window, payment, coins }: Form, errand: Errand): void {
    void window.run(async () => {
      await payment.plan(this.#payload(errand, coins));
      await payment.pay(this.world.draw(["refuse", "refuse", undefined] as const));
    });
  }

  /** What its last page has left unsaid, a new one finds. */
  #resume(window: Window, errand: Errand): void {
    for (const [order, { form, coins }] of errand.untold) {
      if (!form.window.isClosed) continue;
      const found = this.#form(window, errand, coins);
      errand.untold.set(order, { form: found, coins });
      found.isOpening = true;
      const resumed = window.run(() => found.payment.resume(order, this.#payload(errand, coins)));
      void resumed.then(() => (found.isOpening = false));
    }
  }

  #someErrand(device: Device): Errand | undefined {
    return this.world.draw(this.orders.filter((errand) => errand.device === device));
  }

  protected override readonly steps: readonly Step[] = [
    // Refused, though it arrives now or later
    (device, window) => {
      const errand = this.#someErrand(device);
      const time = this.world.between(1, 600) * SECOND;
      this.world.fates.push(this.world.draw([takenBut(29), refusedAndLate(29, time)]));
      if (errand) this.#press(this.#form(window, errand), errand);
    },
    ...Array.from({ length: 3 }, (): Step => (device) => {
      const errand = this.#someErrand(device);
      const form =
        errand && this.world.draw(errand.forms.filter(({ isOpening, window }) => !isOpening && !window.isClosed));
      if (!form) return;
      const { outcome, isPaying } = form.payment;
      if (!outcome && !isPaying && this.world.happens(0.5)) form.coins = this.world.draw([1, 2]);
      this.#press(form, errand);
    }),
    (device, window) => {
      const errand = this.#someErrand(device);
      if (errand) this.#press(this.#form(window, errand), errand);
    },
    // Loaded again in the middle of a press
    (device, window) => {
      const errand = this.#someErrand(device);
      if (!errand) return;
      this.#press(this.#form(window, errand), errand);
      this.world.at(this.world.now + this.world.between(50, 1500), () => {
        window.close();
        const next = this.open(device);
        // No page is there before the storage has what the last one wrote
        this.world.at(this.world.now + 100, () => this.#resume(next, errand), next);
      });
    },
    (device, window) => {
      const errand = this.#someErrand(device);
      if (errand) this.#resume(window, errand);
    },
  ];

  /** In the end each errand is done once more, until a form says that it has paid. */
  override async play(): Promise<void> {
    await super.play();
    for (const errand of this.orders) {
      const window = this.open(errand.device);
      await this.world.run(MINUTE);
      this.#resume(window, errand);
      await this.world.run(MINUTE);
      const last = this.#form(window, errand);
      for (let press = 0; press < 20 && !last.payment.outcome; press++) {
        this.#press(last, errand);
        await this.world.run(MINUTE);
        this.world.chain.mine(16);
      }
    }
    // Another device may have spent the same coin just now: until that is settled nobody knows the balance
    const isOpen = () => this.world.windows.some(({ account }) => account.getActions().some(({ isLive }) => isLive));
    for (let minute = 0; minute < 30 && isOpen(); minute++) {
      await this.world.run(MINUTE);
      this.world.chain.mine();
    }
  }

  protected judgeOrder(errand: Errand): string[] {
    const { device, forms, receiver, sent } = errand;
    const { chain } = this.world;
    const paid = new Map(
      this.transactionsOf(errand).map((txid) => {
        const { vin, vout } = chain.transaction(txid);
        const spent = vin.map((input) => chain.transaction(input.txid ?? "").vout[input.vout ?? 0]);
        const sum = (outputs: readonly ({ readonly value: number } | undefined)[]) =>
          outputs.reduce((total, output) => total + (output?.value ?? 0), 0);
        const received = vout.find(({ scriptPubKey }) => scriptPubKey.addresses[0] === receiver)?.value;
        // What a boost takes goes to nobody
        return [txid, received ?? Math.round(sum(spent) - sum(vout))];
      }),
    );
    // One that had to give way to an earlier attempt of its order stands for that
    const told = [...sent.keys()].filter((txid) => paid.has(txid) || this.world.overtaken.has(txid)).length;
    const earlier = forms.reduce((sum, form) => sum + form.earlier, 0);
    const paidBy = ({ acts }: Form) =>
      device.windows
        .flatMap(({ account }) => account.getWithRemains((id) => acts.has(id)))
        .flatMap(({ refused, transaction }) => [transaction ?? "", ...refused].filter((txid) => paid.has(txid)));
    const isTwice = (form: Form) => {
      // Two acts of the same moment can come to the same transaction: then it is the payment of whichever form wasn't refused
      const others = new Set(forms.filter((other) => other !== form).flatMap(paidBy));
      return new Set(paidBy(form).filter((txid) => !others.has(txid))).size > 1 + form.earlier;
    };
    const isWrong = ([txid, coins]: readonly [string, number]) => paid.has(txid) && paid.get(txid) !== coins;
    const wrongs: readonly (readonly [string, boolean])[] = [
      ["told another sum than was paid", [...sent].some(isWrong)],
      [`paid ${paid.size} times, told ${told} and ${earlier} earlier`, paid.size > told + earlier],
      ["paid twice by one form", forms.some(isTwice)],
      ["can't be paid any more", !forms.at(-1)?.payment.outcome],
    ];
    return wrongs.filter(([, isSo]) => isSo).map(([wrong]) => `${receiver} ${wrong}`);
  }
}

/** Somebody wants to give somebody something, once. */
interface Gift extends Wish {
  readonly device: Device;
  form?: { readonly window: Window; readonly payment: OnePayment };
  /** Somebody was told that it has arrived. */
  isDone: boolean;
  txid?: string;
}

/** People close the tab right after the press, or look into another one meanwhile. They press whenever the form lets them. */
class ClosedTabs extends History<Gift> {
  protected place(window: Window): void {
    this.orders.push({ ...this.wish(window), payload: new Transaction(), device: window.device, isDone: false });
    void this.#open(this.orders.at(-1) as Gift, window);
  }

  async #open(gift: Gift, window: Window): Promise<void> {
    const { receiver } = gift;
    const payer = payerIn(window);
    const untold = new Untold<string>("gift", payer);
    const payment: OnePayment = new OnePayment(payer, {
      scope: new Scope(),
      untold: { add: (order) => untold.add(order, receiver), remove: (order) => untold.remove(order) },
      changed: () => this.#read(gift, payment),
    });
    gift.form = { window, payment };
    await window.run(async () => {
      const orders = [...untold.orders].filter(([, whom]) => whom === receiver);
      for (const [order] of orders.toReversed()) if (await payment.resume(order)) return;
      await payment.plan(Transaction.to([{ address: receiver, amount: units(COIN) }], [ann.address]));
    });
    if (gift.form?.payment === payment) this.#press(gift);
  }

  #read(gift: Gift, { outcome, problem }: OnePayment): void {
    if (outcome?.status === "sent") Object.assign(gift, { isDone: true, txid: outcome.txid });
    else if (problem === "walletEarlier") gift.isDone = true;
  }

  #press({ device, form, isDone }: Gift): void {
    if (!form || isDone || form.payment.outcome || form.window.isClosed) return;
    const { payment, window } = form;
    void window.run(async () => {
      if (payment.fee === undefined) return;
      await payment.pay(this.world.draw(["refuse", undefined] as const));
    });
    if (this.world.happens(0.6))
      this.world.at(this.world.now + this.world.between(0, 1500), () => {
        window.close();
        this.open(device);
      });
  }

  #goOn(gift: Gift, window: Window): void {
    const { form, isDone } = gift;
    if (isDone) return;
    if (!form || form.window.isClosed || this.world.happens(0.3)) void this.#open(gift, window);
    else this.#press(gift);
  }

  protected override readonly steps: readonly Step[] = Array.from({ length: 6 }, (): Step => (device, window) => {
    const gift = this.world.draw(this.orders.filter((one) => one.device === device));
    if (gift) this.#goOn(gift, window);
  });

  /** In the end everybody comes back until they are told. */
  override async play(): Promise<void> {
    await super.play();
    for (let round = 0; round < 60 && this.orders.some(({ isDone }) => !isDone); round++) {
      for (const gift of this.orders) this.#goOn(gift, gift.device.windows.at(-1) ?? this.open(gift.device));
      await this.world.run(MINUTE);
      this.world.chain.mine();
    }
  }

  protected judgeOrder({ isDone, receiver, txid = "" }: Gift, times: number): string[] {
    const isOvertaken = times === 0 && this.world.overtaken.has(txid);
    if (isDone && (times === 1 || isOvertaken)) return [];
    return [`${receiver} paid ${times} times, told ${isDone}`];
  }
}

test("whoever closes the tab right after the press, and opens the form again, has paid once", async () => {
  await playHistories((seed) => new ClosedTabs(seed));
}, 3_600_000);

test("whatever happens, somebody is told of every payment, and of no other sum than was paid", async () => {
  await playHistories((seed) => new Forms(seed));
}, 3_600_000);
