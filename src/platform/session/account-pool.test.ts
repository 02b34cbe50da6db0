/**
 * Random histories of one device with two windows, in which people add, change and remove accounts, also in both at once.
 *
 *     HISTORIES=300 SEED=1 npm test -- --project unit src/platform/session/account-pool     as long as you like
 */
import { beforeEach, expect, onTestFinished, test, vi } from "vitest";
import { codeOf } from "../../base/coded-error";
import { bytesToHex } from "../../base/hex-bytes";
import { entropyToMnemonic } from "../../chain/bip39";
import { ECPair } from "../../chain/ecpair";
import { randomHex } from "../../identity/cryptography";
import { addressOf, keysPairFromPrivate } from "../../identity/keys";
import { User } from "../../identity/user";
import { openDeviceStorage } from "../../page/device-storage";
import AccountPool from "./pool.service";

const key = (byte: number) => Uint8Array.from({ length: 32 }, () => byte);
const words = (byte: number) => entropyToMnemonic(key(byte).subarray(0, 16));
/** What people have written down: words, digits, and a key of an old kind. */
const secrets = [
  words(1),
  words(2),
  words(3),
  bytesToHex(key(4)),
  ECPair.fromPrivateKey(key(5), { compressed: false }).toWIF(),
  words(6),
  words(7),
];
const addresses = await Promise.all(
  secrets.map(async (secret) => addressOf((await keysPairFromPrivate(secret))?.publicKey ?? key(0))),
);

let local: Map<string, string>;
let isFull: boolean;
let installation: string | Promise<string>;

const storageOf = (values: Map<string, string>) =>
  openDeviceStorage(
    () =>
      ({
        getItem: (name: string) => values.get(name) ?? null,
        setItem: (name: string, value: string) => {
          if (isFull && value.length > (values.get(name) ?? "").length) throw new TypeError("Full");
          values.set(name, value);
        },
        removeItem: (name: string) => values.delete(name),
      }) as unknown as Storage,
  );

function openWindow() {
  const deviceStorage = storageOf(local);
  const session = new Map<string, string>();
  const user = new User({
    local: deviceStorage,
    session: storageOf(session),
    installationKey: { find: async () => installation, make: async () => installation },
    oldStorageKey: "",
    embedded: false,
    time: async () => new Date(),
    status: () => undefined,
    lost: async () => {},
    late: () => {},
    mayRemain: () => {},
    entered: () => pool.init().catch(() => {}),
    leaving: async () => {},
    left: async () => {},
  });
  const pool: AccountPool = new AccountPool({ deviceStorage, user, meta: { embedded: false, test: false } } as never);
  return { pool, user, session };
}

type Window = ReturnType<typeof openWindow>;

/** Other windows hear of what has changed. */
async function tellAll(windows: readonly Window[]): Promise<void> {
  for (const { user } of windows) {
    await user.isSecretKept();
    user.endIfSignedOut();
    await user.isState();
  }
}

beforeEach(() => {
  local = new Map();
  isFull = false;
  installation = randomHex();
  const last = new Map<string, Promise<unknown>>();
  const request = (name: string, work: () => Promise<void>) => {
    const turn = (last.get(name) ?? Promise.resolve()).then(work, work);
    last.set(name, turn);
    return turn;
  };
  // All windows see at once what is stored
  vi.stubGlobal("navigator", { locks: { request, query: async () => ({ held: [] }) } });
  return () => vi.unstubAllGlobals();
});

/** What a person expects: which accounts are together. */
type Groups = readonly (readonly number[])[];

interface Wish {
  readonly what: "add" | "remove" | "change";
  readonly me: number;
  readonly other: number;
}

function expected(known: Groups, { what, me, other }: Wish): { groups: Groups; answer: string } {
  // The other window has just removed who wishes it
  if (!known.flat().includes(me)) return { groups: known, answer: "state" };
  const own = known.find((group) => group.includes(me)) ?? [];
  const others = known.find((group) => group.includes(other)) ?? [];
  const without = known.map((group) => group.filter((one) => one !== other)).filter((group) => group.length > 0);
  if (what === "remove") {
    const isHere = own.includes(other) && me !== other;
    return { groups: isHere ? without : known, answer: isHere ? "" : "nothing" };
  }
  if (what === "change") return { groups: known, answer: own.includes(other) ? "" : "address" };
  if (own.includes(other)) return { groups: known, answer: "hasinthispack" };
  if (others.length > 1) return { groups: known, answer: "hasinanotherpack" };
  if (own.length >= 5) return { groups: known, answer: "full" };
  return { groups: without.map((group) => (group.includes(me) ? [...group, other] : group)), answer: "" };
}

const play = ({ pool }: Window, { what, other }: Wish): Promise<string> => {
  const work = {
    add: () => pool.add((secrets[other] ?? "").replace(/^[a-z ]+$/, (phrase) => phrase.toUpperCase())),
    remove: () => pool.remove(addresses[other] ?? ""),
    change: () => pool.changeTo(addresses[other] ?? ""),
  };
  return (work[what]() as Promise<unknown>).then(
    (answer) => (answer === false ? "nothing" : ""),
    (error: unknown) => String(codeOf(error)),
  );
};

function stored(): Groups {
  const { map, packs } = JSON.parse(local.get("pool") ?? "") as {
    map: Record<string, string>;
    packs: Record<string, { addresses: string[] }>;
  };
  const groups = Object.entries(packs).map(([id, pack]) => {
    for (const address of pack.addresses) expect(map[address]).toBe(id);
    return pack.addresses.map((address) => addresses.indexOf(address));
  });
  expect(Object.keys(map)).toHaveLength(groups.flat().length);
  return groups;
}

const sorted = (groups: Groups) => groups.map((group) => group.toSorted((one, other) => one - other).join()).toSorted();

function expectNoSecrets(windows: readonly Window[]): void {
  const text = [local, ...windows.map(({ session }) => session)].flatMap((values) => [...values.values()]).join("\n");
  for (const [place, secret] of secrets.entries()) {
    expect(text.includes(secret), `secret ${place}`).toBe(false);
    const digits = bytesToHex(key(place + 1));
    expect(text.includes(digits), `key ${place}`).toBe(false);
  }
}

const HISTORIES = Number(process.env["HISTORIES"] ?? 3);
/** In the first of these one window removes the account of the other, which is adding one. */
const SEED = Number(process.env["SEED"] ?? 69);

test.each(Array.from({ length: HISTORIES }, (_, number) => SEED + number))(
  "whatever two windows do, the device has the accounts that people expect (%i)",
  async (seed) => {
    let state = seed;
    const random = (most: number) => {
      state = (state * 48_271) % 2_147_483_647;
      return state % most;
    };
    const windows = [openWindow(), openWindow()] as const;
    let groups: Groups = [];
    const present = ({ user }: Window) => addresses.indexOf(user.address.value);
    const wish = (window: Window): Wish => ({
      what: (["add", "add", "remove", "change"] as const)[random(4)] ?? "add",
      me: present(window),
      other: random(secrets.length),
    });
    for (let step = 0; step < 14; step++) {
      for (const window of windows) {
        if (present(window) !== -1) continue;
        const who = random(secrets.length);
        await window.user.signin(secrets[who] ?? "");
        if (!groups.flat().includes(who)) groups = [...groups, [who]];
        await tellAll(windows);
      }
      const [first, second] = windows;
      const one = wish(first);
      const two = wish(second);
      const isTogether = random(2) === 0 && one.what !== "change" && two.what !== "change";
      const label = `step ${step}: ${JSON.stringify([one, isTogether && two, groups])}`;
      const answers = isTogether ? await Promise.all([play(first, one), play(second, two)]) : [await play(first, one)];
      const orders = isTogether ? [[one, two] as const, [two, one] as const] : [[one]];
      const outcomes = orders.map((order) => {
        let result = groups;
        const said = new Map<Wish, string>();
        for (const each of order) {
          const { groups: after, answer } = expected(result, each);
          result = after;
          said.set(each, answer);
        }
        return { groups: result, answers: isTogether ? [said.get(one), said.get(two)] : [said.get(one)] };
      });
      const found = JSON.stringify([sorted(stored()), answers]);
      expect(
        outcomes.map((outcome) => JSON.stringify([sorted(outcome.groups), outcome.answers])),
        `after ${label}`,
      ).toContain(found);
      groups = stored();
      const others = present(second);
      await tellAll(windows);

      // Nobody is somebody else all at once, nor signed out unless their account is gone from here, nor stays when it is
      const hasChanged = !isTogether && one.what === "change" && answers[0] === "";
      const [mine, theirs] = [hasChanged ? one.other : one.me, others];
      const isAs = (window: Window, who: number) => present(window) === (groups.flat().includes(who) ? who : -1);
      expect([isAs(first, mine), isAs(second, theirs)], `after ${label}`).toEqual([true, true]);
      expectNoSecrets(windows);
    }
    // Each member opens all others, and those who came with words still have them
    for (const { pool, user } of windows) {
      if (!user.getstate()) continue;
      for (const address of await pool.members()) {
        const place = addresses.indexOf(address);
        expect(await pool.dumpKey(address)).toBe(secrets[place]);
      }
    }
  },
);

test("who removes the account that another window has gone on as is still there once all windows have closed", async () => {
  const windows = [openWindow(), openWindow()] as const;
  const [one, other] = windows;
  await one.user.signin(secrets[0] ?? "");
  await one.pool.add(secrets[1] ?? "");
  await one.pool.add(secrets[2] ?? "");
  await tellAll(windows);
  await one.pool.changeTo(addresses[1] ?? "");
  await tellAll(windows);
  await one.pool.changeTo(addresses[0] ?? "");
  await other.pool.remove(addresses[2] ?? "");
  await tellAll(windows);
  // It lies on the device again, if in other letters
  expect(await other.user.isSecretKept()).toBe(true);
  await one.pool.changeTo(addresses[1] ?? "");
  await tellAll(windows);
  await other.pool.remove(addresses[1] ?? "");
  const next = openWindow();
  await next.user.isState();
  await next.user.opened();
  // The first window hears of it late, and isn't somebody else all at once
  await tellAll(windows);
  expect([...windows, next].map(({ user }) => addresses.indexOf(user.address.value))).toEqual([-1, 0, 0]);
});

test("what is damaged is put aside, and the rest stays", async () => {
  const { pool, user } = openWindow();
  local.set("pool", "{damaged");
  await user.signin(secrets[0] ?? "");
  await pool.add(secrets[1] ?? "");
  expect([...local].filter(([name]) => name.startsWith("pool.")).map(([, text]) => text)).toEqual(["{damaged"]);
  expect(stored()).toEqual([[0, 1]]);

  // An entry that opens nothing any more doesn't keep its owner out, nor the others
  const text = local.get("pool") ?? "";
  const pool2 = JSON.parse(text) as { packs: Record<string, { aes: string[] }> };
  for (const { aes } of Object.values(pool2.packs)) aes[0] = "v2:00";
  local.set("pool", JSON.stringify(pool2));
  await pool.init();
  expect(stored()).toEqual([[1], [0]]);
  await pool.add(secrets[1] ?? "");
  expect(stored()).toEqual([[0, 1]]);
});

test("where the device can't keep the present account, nobody leaves it", async () => {
  const { pool, user } = openWindow();
  isFull = true;
  await user.signin(secrets[0] ?? "");
  expect(await pool.add(secrets[1] ?? "").catch(codeOf)).toBe("notkept");
  expect(await pool.changeTo(addresses[1] ?? "").catch(codeOf)).toBe("notkept");
  expect([user.address.value, local.get("pool")]).toEqual([addresses[0], undefined]);
});

test("whoever signs out while a change waits for its turn is signed out", async () => {
  const { pool, user } = openWindow();
  await user.signin(secrets[0] ?? "");
  await pool.add(secrets[1] ?? "");
  const turn = new Promise<void>((resolve) => void navigator.locks.request("pool", () => user.signout().then(resolve)));
  await Promise.all([pool.changeTo(addresses[1] ?? "").catch(() => {}), turn]);
  expect(user.getstate()).toBe(0);
});

test("where the present account's words can't be read, people change to another one, and back, remove one, and sign out", async () => {
  const { pool, user } = openWindow();
  await user.signin(secrets[0] ?? "");
  await pool.add(secrets[1] ?? "");
  await user.isSecretKept();
  vi.useFakeTimers({ toFake: ["setTimeout"] });
  onTestFinished(() => void vi.useRealTimers());
  // Never answers
  installation = new Promise(() => {});
  const inTime = async (work: Promise<unknown>) => {
    const ended = vi.fn();
    void work.then(ended);
    await expect.poll(() => vi.advanceTimersByTimeAsync(1000).then(() => ended.mock.calls)).toHaveLength(1);
    return ended.mock.calls[0]?.[0] as unknown;
  };
  for (const place of [1, 0]) {
    expect(await inTime(pool.changeTo(addresses[place] ?? ""))).toBe(true);
    expect([user.address.value, await user.secret()]).toEqual([addresses[place], secrets[place]]);
  }
  expect(await inTime(pool.remove(addresses[1] ?? ""))).toBe(true);
  await inTime(user.signout());
  expect([await pool.members(), user.getstate()]).toEqual([[], 0]);
});
