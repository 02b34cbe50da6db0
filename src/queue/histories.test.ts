/**
 * Random histories of acts, with all trouble at once: none may be paid twice, told wrong, forgotten or left hanging.
 *
 *     HISTORIES=3000 SEED=1 npm test -- --project unit src/queue/histories     as long as you like
 */
import { afterEach, beforeEach, test, vi } from "vitest";
import { History, playHistories, type Step, type Wish } from "./histories-testing";
import { ann, useOwnTime, type Device, type Window } from "./testing";

/** Refusals after which the queue tries again by itself. */
const PASSING: readonly unknown[] = [1, 261, 28, 37];

beforeEach(useOwnTime);
afterEach(() => {
  vi.restoreAllMocks();
});

interface Order extends Wish {
  readonly told: Set<string>;
  id: string;
  hasFailed: boolean;
}

class Acts extends History<Order> {
  protected override open(device: Device): Window {
    const window = super.open(device);
    window.actions.on("actionFiltered", ({ action, status }) => {
      const order = this.orders.find(({ id, payload }) => id === action.id || payload === action.object);
      if (!order) return;
      order.id = action.id;
      order.told.add(status === "rejected" && PASSING.includes(action.rejected) ? "waits" : status);
    });
    return window;
  }

  protected place(window: Window): void {
    const order: Order = { ...this.wish(window), told: new Set(), id: "", hasFailed: false };
    this.orders.push(order);
    const settings = this.world.draw([{}, { rejectIfError: true }]);
    const { payload } = order;
    const placed = window.run(() => window.actions.addActionAndSendIfCan(payload, undefined, ann.address, settings));
    placed.catch(() => (order.hasFailed = true));
  }

  protected override readonly steps: readonly Step[] = [
    () => this.world.forget(),
    (_, window) => {
      const order = this.world.draw(this.orders);
      const cancelled = window.run(() => window.actions.cancelAction(ann.address, order.id));
      cancelled.then(
        () => (order.hasFailed = true),
        () => {},
      );
    },
  ];

  protected judgeOrder({ payload, told, hasFailed, id }: Order, times: number): string[] {
    const shown = new Set(this.world.windows.map(({ actions }) => actions.getActionById(id)?.status));
    const wrongs: readonly (readonly [string, boolean])[] = [
      ["paid twice", times > 1],
      ["called done, but not paid", times === 0 && (told.has("completed") || shown.has("completed"))],
      ["called refused, but paid", times > 0 && (hasFailed || told.has("rejected") || shown.has("rejected"))],
      ["left hanging", shown.has("relay") || shown.has("sent")],
      ["forgotten", !["completed", "rejected", "waits"].some((status) => told.has(status))],
    ];
    return wrongs.filter(([, isSo]) => isSo).map(([wrong]) => `${payload.type} ${wrong}`);
  }
}

test("whatever happens, every act is paid once, or refused and not paid", async () => {
  await playHistories((seed) => new Acts(seed));
}, 3_600_000);
