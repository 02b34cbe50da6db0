/**
 * Random histories of somebody who changes the same thing again and again, with all trouble at once: what was meant last stays, and no change is
 * lost because of one that came to nothing.
 *
 *     HISTORIES=3000 SEED=1 npm test -- --project unit src/queue/changes     as long as you like
 */
import { afterEach, beforeEach, test, vi } from "vitest";
import { UserInfo } from "../payloads/account";
import type { Payload } from "../payloads/payload";
import { Share } from "../payloads/share";
import { History, playHistories, type Step, type Wish } from "./histories-testing";
import { isPassing, LOST_BY_NODES } from "./refusals";
import { ann, SECOND, useOwnTime, type Device, type Window } from "./testing";

const ID = "ab".repeat(32);
/** By something newer. */
const REPLACED = "actions_collision";

beforeEach(useOwnTime);
afterEach(() => {
  vi.restoreAllMocks();
});

interface Change extends Wish {
  readonly device: Device;
  readonly time: number;
  id: string;
  /** Or taken back. */
  isRefused: boolean;
  isReplaced: boolean;
}

class Changes extends History<Change> {
  readonly #make: (mark: string) => Payload;
  /** The transactions in the order in which nodes have taken them last. */
  #taken: readonly string[] = [];

  constructor(seed: number) {
    super(seed);
    this.#make = seed % 3 === 0 ? profile : post;
    this.world.chain.listeners.act.add(({ txid }, height) => {
      if (height === undefined) this.#taken = [...this.#taken.filter((other) => other !== txid), txid];
    });
  }

  protected override open(device: Device): Window {
    const window = super.open(device);
    window.actions.on("actionFiltered", ({ action, status }) => {
      const change = this.orders.find(({ id, payload }) => id === action.id || payload === action.object);
      if (!change) return;
      change.id = action.id;
      const willTryAgain =
        isPassing(action.rejected) || (action.options.sendAgain && action.rejected === LOST_BY_NODES);
      if (status === "rejected" && !willTryAgain && action.rejected !== REPLACED) change.isRefused = true;
      // Its author wants the newer one, whatever becomes of that
      if (action.rejected === REPLACED) change.isReplaced = true;
    });
    return window;
  }

  protected place(window: Window): void {
    if (this.orders.length === 4) return;
    const mark = `change${this.orders.length}`;
    const payload = this.#make(mark);
    const { device, world } = window;
    const state = { id: "", isRefused: false, isReplaced: false };
    const change: Change = { payload, mark, receiver: "", device, time: world.now, ...state };
    this.orders.push(change);
    const placed = window.run(() => window.actions.addActionAndSendIfCan(payload, undefined, ann.address));
    placed.catch(() => (change.isRefused = true));
  }

  protected override readonly steps: readonly Step[] = [
    (_, window) => this.place(window),
    (_, window) => this.place(window),
    (_, window) => {
      const { id } = this.world.draw(this.orders);
      window.run(() => window.actions.cancelAction(ann.address, id)).catch(() => {});
    },
  ];

  protected judgeOrder(change: Change, times: number): string[] {
    const { id, device, time, mark, isRefused, isReplaced } = change;
    const place = (one: Change) => Math.max(-1, ...this.transactionsOf(one).map((txid) => this.#taken.indexOf(txid)));
    const shown = new Set(this.world.windows.map(({ actions }) => actions.getActionById(id)?.status));
    // Devices don't know of each other, and windows need a moment for it
    const later = this.orders.filter((other) => other.device === device && other.time > time + SECOND);
    const isAlone = this.orders.every((other) => other === change || Math.abs(other.time - time) > SECOND);
    const isMeant =
      isAlone && !isRefused && !isReplaced && later.every((other) => other.isRefused && !this.acts.has(other.mark));
    const wrongs: readonly (readonly [string, boolean])[] = [
      ["published twice", times > 1],
      ["undid a newer one", times > 0 && later.some((other) => place(other) >= 0 && place(other) < place(change))],
      ["called refused, but published", times > 0 && isRefused],
      ["lost", times === 0 && isMeant],
      ["left hanging", shown.has("relay") || shown.has("sent")],
    ];
    return wrongs.filter(([, isSo]) => isSo).map(([wrong]) => `${mark} ${wrong}`);
  }
}

function post(words: string): Payload {
  const made = new Share("en");
  made.import({ message: words, tags: ["river"] });
  made.aliasid = ID;
  return made;
}

function profile(about: string): Payload {
  const made = new UserInfo();
  made.name.set("Ann");
  made.about.set(about);
  return made;
}

test("whatever happens, an older change never undoes a newer one, and none is lost", async () => {
  await playHistories((seed) => new Changes(seed));
}, 3_600_000);
