/**
 * Random histories of somebody who takes coins out of a node's wallet, in several windows: double presses, answers that are lost before or after
 * the coins have gone, pages that are closed meanwhile. Nothing is sent while there is anything that they don't know of.
 */
import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { COIN } from "../../base/amounts";
import { Refused } from "../../net/administration";
import { NetworkFailure } from "../../net/failures";
import { openDeviceStorage } from "../../page/device-storage";
import { isUnderWay, NodeWithdrawals, type Doubtful } from "./node-withdrawals";

const SECOND = 1000;
const ORDER = { address: "anybody", amount: COIN, before: 5 };

let stored: Record<string, string>;
let isFull: boolean;

beforeEach(() => {
  vi.useFakeTimers();
  stored = {};
  isFull = false;
  const turns = new Map<string, Promise<unknown>>();
  const request = (name: string, work: () => unknown) => {
    const turn = (turns.get(name) ?? Promise.resolve()).then(work);
    turns.set(name, turn);
    return turn;
  };
  // Turns leave their marks there
  vi.stubGlobal("localStorage", { getItem: () => null, setItem: () => {}, removeItem: () => {} });
  vi.stubGlobal("addEventListener", () => {});
  vi.stubGlobal("navigator", { locks: { request, query: async () => ({ held: [] }) } });
});
afterEach(() => {
  vi.useRealTimers();
  vi.unstubAllGlobals();
});

/** Each page has its own view of the same storage. */
function openPage(person = "me", server = "pearl.example"): NodeWithdrawals {
  const place = new Proxy({} as Storage, {
    ownKeys: () => Object.keys(stored),
    getOwnPropertyDescriptor: () => ({ configurable: true, enumerable: true }),
    get: (_, name) =>
      ({
        getItem: (key: string) => stored[key] ?? null,
        removeItem(key: string) {
          delete stored[key];
        },
        setItem(key: string, text: string) {
          if (isFull) throw new DOMException("full", "QuotaExceededError");
          stored[key] = text;
        },
      })[String(name)],
  });
  return new NodeWithdrawals(
    openDeviceStorage(() => place),
    person,
    server,
  );
}

function dice(seed: number): (chance: number) => boolean {
  let state = seed;
  return (chance) => {
    state = (state + 0x6d2b79f5) | 0;
    let mixed = Math.imul(state ^ (state >>> 15), 1 | state);
    mixed = (mixed + Math.imul(mixed ^ (mixed >>> 7), 61 | mixed)) ^ mixed;
    return ((mixed ^ (mixed >>> 14)) >>> 0) / 2 ** 32 < chance;
  };
}

test("whatever happens, nothing is sent while there is one that the person doesn't know of", async () => {
  for (let seed = 1; seed <= 200; seed++) {
    stored = {};
    await play(seed);
  }
});

async function play(seed: number): Promise<void> {
  const happens = dice(seed);
  let pages = [openPage(), openPage()];
  /** What the node was told, and nobody knows the end of. */
  const open = new Set<object>();
  let sent = 0;
  let unknown = 0;
  const answering = new Set<object>();
  let atOnce = 0;
  /** A form that was opened in another window, and left open. */
  let before: { readonly shown: readonly Doubtful[]; readonly known: ReadonlySet<object> } | undefined;

  const press = async (page: NodeWithdrawals, shown: readonly Doubtful[], known: ReadonlySet<object>) => {
    const attempt = {};
    const answer = async (): Promise<string> => {
      unknown += [...open].filter((one) => !known.has(one)).length;
      atOnce += answering.size;
      open.add(attempt);
      sent += 1;
      const [isLost, isGone, isRefused] = [happens(0.3), happens(0.15), happens(0.2)];
      // The page is closed: nobody hears anything any more
      if (isGone) await new Promise(() => {});
      answering.add(attempt);
      await new Promise((answered) => setTimeout(answered, happens(0.5) ? SECOND : 25 * SECOND));
      answering.delete(attempt);
      if (isLost) throw new NetworkFailure();
      if (isRefused) {
        open.delete(attempt);
        throw new Refused(-6, "Insufficient funds");
      }
      for (const one of [...known, attempt]) open.delete(one);
      return "txid";
    };
    await page.send(ORDER, shown, answer).catch(() => {});
  };

  for (let step = 0; step < 12; step++) {
    const page = pages[happens(0.5) ? 0 : 1] as NodeWithdrawals;
    const shown = page.doubtful;
    expect(shown.length, `seed ${seed}: what the form begins with`).toBe(open.size);
    const known = new Set(open);
    // Somebody reads it, and wants another one all the same
    const isWanted = shown.length === 0 || happens(0.3);
    const wait = happens(0.3) ? 0 : SECOND;
    if (isWanted) {
      void press(page, shown, known);
      if (happens(0.3)) void press(page, shown, known);
      if (happens(0.3)) void press(pages[0] as NodeWithdrawals, shown, known);
    } else if (before && happens(0.5)) void press(page, before.shown, before.known);
    if (happens(0.5)) before = { shown, known };
    await vi.advanceTimersByTimeAsync(wait + (happens(0.3) ? 70 * SECOND : 2 * SECOND));
    if (happens(0.2)) pages = [openPage(), openPage()];
  }
  expect({ seed, unknown, atOnce, hasSent: sent > 0 }).toEqual({ seed, unknown: 0, atOnce: 0, hasSent: true });
}

test("a refusal leaves the earlier one in doubt, and whose wallet it is counts, not the port", async () => {
  const page = openPage();
  const lost = page.send(ORDER, [], () => Promise.reject(new NetworkFailure())).catch(() => {});
  await vi.advanceTimersByTimeAsync(SECOND);
  await lost;
  const shown = page.doubtful;
  expect(shown).toMatchObject([ORDER]);
  expect(isUnderWay(shown[0] as Doubtful)).toBe(false);
  const refused = page.send({ ...ORDER, amount: COIN }, shown, () => Promise.reject(new Refused(-6, "")));
  await Promise.all([expect(refused).rejects.toBeInstanceOf(Refused), vi.advanceTimersByTimeAsync(SECOND)]);
  expect(page.doubtful).toEqual(shown);
  expect(
    [openPage("me", "Pearl.example"), openPage("her"), openPage("me", "attic.example")].map(
      (one) => one.doubtful.length,
    ),
  ).toEqual([1, 0, 0]);
});

test("a node's own no is clear, and that of a proxy that hasn't asked it: others may have lost sight of it when the coins had gone", async () => {
  const failures = [
    new Refused(-6, ""),
    new Refused("noadmin", ""),
    new Refused("ECONNRESET", ""),
    new Refused("refused", "timeout"),
    new Refused(502, ""),
  ];
  const left: number[] = [];
  for (const failure of failures) {
    stored = {};
    const page = openPage();
    const failed = page.send(ORDER, [], () => Promise.reject(failure)).catch(() => {});
    await vi.advanceTimersByTimeAsync(SECOND);
    await failed;
    left.push(page.doubtful.length);
  }
  expect(left).toEqual([0, 0, 1, 1, 1]);
});

test("nothing is sent that can't be noted", async () => {
  isFull = true;
  const send = vi.fn();
  const pressed = openPage().send(ORDER, [], send);
  await vi.advanceTimersByTimeAsync(SECOND);
  expect(await pressed).toEqual({ status: "unnoted" });
  expect(send).not.toHaveBeenCalled();
});
