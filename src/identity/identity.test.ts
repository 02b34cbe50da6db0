import { createCipheriv, pbkdf2Sync } from "node:crypto";
import { hexToBytes, utf8ToBytes } from "@noble/hashes/utils.js";
import { beforeEach, expect, onTestFinished, test, vi } from "vitest";
import { startWorld } from "../../localnet/world";
import { signer } from "../../localnet/proxy/signature";
import { hexEncode } from "../base/hex-text";
import { sha256 } from "../chain/crypto";
import { ECPair } from "../chain/ecpair";
import { openDeviceStorage } from "../page/device-storage";
import { decrypt, encrypt, isOldForm, randomHex } from "./cryptography";
import type { InstallationKey } from "./installation-key";
import { cryptoKeys, keysFromMnemo, keysPairFromPrivate, path33, sign, walletAddress } from "./keys";
import { User } from "./user";

const OLD_KEY = "quietharborlamp";
const { people } = startWorld();
const [nora, wren] = people.filter(({ phrase }) => phrase);
const phrase = nora?.phrase ?? "";

/** Encrypts a text as older versions did. */
function oldForm(text: string, key: string): string {
  const derived = pbkdf2Sync(Buffer.from(key, "latin1"), "vombix", 1, 16, "sha1").toString("hex");
  const start = Buffer.from([151, 7, 96, 143, 58, 170, 11, 182, 89, 64, 117, 45, 198, 6, 139, 77]);
  const cipher = createCipheriv("aes-256-cbc", derived, start);
  return cipher.update(text, "utf8", "hex") + cipher.final("hex");
}

/** What is stored on the device, and in the session of the browser's tab. */
let local: Map<string, string>;
let session: Map<string, string>;
let key: string | undefined;
let keystore: "works" | "locked" | "hangs";
/** Lets a key store that hangs answer. */
let answer: () => void;
/** What a server has to hear before somebody leaves. */
let farewell: Promise<void> | undefined;
/** Storages that take no more. */
let full: readonly Map<string, string>[];

const storageOf = (values: () => Map<string, string>) =>
  openDeviceStorage(
    () =>
      ({
        getItem: (name: string) => values().get(name) ?? null,
        setItem: (name: string, value: string) => {
          if (full.includes(values()) && value.length > 50) throw new TypeError("Full");
          values().set(name, value);
        },
        removeItem: (name: string) => values().delete(name),
      }) as unknown as Storage,
  );

const reach = async () => {
  if (keystore === "locked") throw new Error("Locked");
  if (keystore === "hangs") await new Promise<void>((resolve) => (answer = resolve));
};
const installationKey: InstallationKey = {
  find: () => reach().then(() => key),
  make: () => reach().then(() => (key ??= randomHex())),
};

/** The next page on the same device. A new tab has a session of its own. */
const open = (tab = session) => {
  const events: string[] = [];
  // What a test leaves unfinished stays on its own device
  const device = local;
  const user = new User({
    local: storageOf(() => device),
    session: storageOf(() => tab),
    installationKey,
    oldStorageKey: OLD_KEY,
    embedded: false,
    time: async () => new Date(),
    status: () => undefined,
    lost: async () => void events.push("lost"),
    late: (letIn) => {
      letIn();
      events.push("late");
    },
    mayRemain: () => void events.push("may remain"),
    entered: async () => void events.push("entered"),
    leaving: async () => {
      events.push("leaving");
      await farewell;
    },
    left: async () => void events.push("left"),
  });
  return Object.assign(user, { events });
};

beforeEach(() => {
  local = new Map();
  session = new Map();
  key = undefined;
  keystore = "works";
  farewell = undefined;
  full = [];
});

test("signs in with a phrase, its key as digits or as text, and is still there after a reload", async () => {
  const pair = await keysFromMnemo(phrase);
  const digits = Buffer.from(pair.privateKey ?? []).toString("hex");
  for (const secret of [phrase, digits, pair.toWIF()]) {
    const user = open();
    expect(await user.signin(secret)).toBe(1);
    expect([user.address.value, user.isItMe(nora?.address ?? ""), user.events]).toEqual([
      nora?.address,
      true,
      ["entered"],
    ]);
    expect(await user.isSecretKept()).toBe(true);
    expect(local.get("mnemonic")).toMatch(/^v2:/);
    const later = open(new Map());
    expect([await later.isState(), await later.secret(), later.events]).toEqual([1, secret, []]);
  }
  local.clear();
  const user = open();
  const long = ECPair.fromPrivateKey(pair.privateKey ?? new Uint8Array(), { compressed: false });
  expect([await user.signin(long.toWIF()), await user.isSecretKept()]).toEqual([1, true]);
  expect(user.address.value).not.toBe(nora?.address);
});

test("a reload knows whose account it is before any key is there, and never takes one account for another", async () => {
  await open().signin(phrase);
  await expect.poll(() => local.get("mnemonic")).toMatch(/^v2:/);
  const user = open(new Map());
  expect([await user.isState(), user.address.value, user.keys()]).toEqual([1, nora?.address, undefined]);
  // Whoever needs the keys waits for them
  expect((await user.signature()).address).toBe(nora?.address);
  expect(user.keys()).toBeDefined();
  // Another account has taken its place between two loads, by a version that notes nothing beside the secret
  local.set("mnemonic", await encrypt(wren?.phrase ?? "", key ?? ""));
  const next = open(new Map());
  expect([await next.isState(), next.address.value]).toEqual([1, wren?.address]);
  expect(next.events).toEqual([]);
});

test("whoever doesn't want to stay is known to this window only", async () => {
  const user = open();
  user.setstay(0);
  await user.signin(phrase);
  await user.isSecretKept();
  expect(local.get("mnemonic")).toBeUndefined();
  expect([await open().isState(), await open(new Map()).isState()]).toEqual([1, 0]);
});

test("a wrong secret changes nothing", async () => {
  const user = open();
  await user.signin(phrase);
  await user.isSecretKept();
  const before = new Map(local);
  for (const wrong of ["", "hello", phrase.toUpperCase(), "0".repeat(64), `${phrase} zoo`])
    expect(await user.signin(wrong)).toBe(0);
  expect([local, user.address.value]).toEqual([before, nora?.address]);
  expect((await keysPairFromPrivate(phrase.toUpperCase()))?.toWIF()).toBe((await keysFromMnemo(phrase)).toWIF());
});

test("a secret that can't be read now is there when it can", async () => {
  await open().signin(phrase);
  await expect.poll(() => local.get("mnemonic")).toMatch(/^v2:/);
  keystore = "locked";
  const user = open(new Map());
  // Who it is can be told, but not proven
  expect([await user.isState(), user.address.value]).toEqual([1, nora?.address]);
  await user.opened();
  expect([user.events, await user.isState(), user.trouble]).toEqual([["lost"], 0, "locked"]);
  keystore = "works";
  expect([await user.isState(), user.trouble]).toEqual([1, undefined]);
  // What was read and is no secret goes
  local.set("mnemonic", await encrypt("no phrase", key ?? ""));
  expect([await open(new Map()).isState(), local.get("mnemonic")]).toEqual([0, ""]);
});

test("a silent key store keeps nobody waiting, and whoever is signed in comes back when it answers", async () => {
  await open().signin(phrase);
  await expect.poll(() => local.get("mnemonic")).toMatch(/^v2:/);
  const before = local.get("mnemonic");
  vi.useFakeTimers({ toFake: ["setTimeout"] });
  onTestFinished(() => void vi.useRealTimers());
  keystore = "hangs";
  const user = open(new Map());
  const found = vi.fn();
  void user
    .isState()
    .then(() => user.opened())
    .then(() => found(user.getstate()));
  await expect.poll(() => vi.advanceTimersByTimeAsync(1000).then(() => found.mock.calls)).toEqual([[0]]);
  // The next one waits no more
  expect([await user.isState(), user.trouble, local.get("mnemonic")]).toEqual([0, "locked", before]);
  keystore = "works";
  answer();
  await expect.poll(() => user.events).toEqual(["lost", "late"]);
  expect([await user.isState(), user.trouble, user.address.value]).toEqual([1, undefined, nora?.address]);
});

test.each(["works", "locked"] as const)(
  "a newer copy of the secret goes with the sign-out, or people are told (%s)",
  async (state) => {
    const [one, two] = [open(), open(new Map())];
    for (const user of [one, two]) {
      await user.signin(phrase);
      await user.isSecretKept();
    }
    keystore = state;
    await one.signout();
    const isTold = one.events.includes("may remain");
    expect([local.get("mnemonic") === "", isTold]).toEqual(state === "works" ? [true, false] : [false, true]);
  },
);

test("the choice not to stay takes nothing away before a sign-in has succeeded", async () => {
  const user = open();
  await user.signin(phrase);
  await user.isSecretKept();
  const before = local.get("mnemonic");
  keystore = "locked";
  const later = open(new Map());
  await later.isState();
  later.setstay(0);
  expect([await later.signin("hello"), local.get("mnemonic")]).toEqual([0, before]);
  keystore = "works";
  expect([await later.signin(phrase), await later.isSecretKept(), local.get("mnemonic")]).toEqual([1, true, ""]);
});

test("a secret that lasts only as long as the window isn't called kept", async () => {
  full = [local];
  const user = open();
  await user.signin(phrase);
  expect([await user.isSecretKept(), await open().isState(), await open(new Map()).isState()]).toEqual([false, 1, 0]);
  // Nor is a sign-out counted that only this page would know of
  for (const secret of [phrase, wren?.phrase ?? "", wren?.phrase ?? ""]) {
    await user.signout();
    await user.signin(secret);
    await user.isSecretKept();
  }
  expect(await open().isState()).toBe(1);
});

test.each(["at the next step", "at the next start"])(
  "a full device keeps the secret as soon as it can, %s",
  async (when) => {
    full = [local];
    const user = open();
    await user.signin(phrase);
    expect(await user.keepSecret()).toBe(false);
    const next = open();
    expect([await next.isState(), await next.isSecretKept()]).toEqual([1, false]);
    full = [];
    await (when === "at the next step" ? user.keepSecret() : open().isState());
    await expect.poll(() => open(new Map()).isState()).toBe(1);
    // An account that isn't to stay isn't stored because the one before was
    await user.signout();
    const passing = open();
    passing.setstay(0);
    await passing.signin(phrase);
    await passing.isSecretKept();
    passing.setstay(1);
    const later = open();
    expect([await later.isState(), await later.keepSecret()]).toEqual([1, true]);
    expect(await open(new Map()).isState()).toBe(0);
  },
);

test("what old versions kept in the clear goes with the first sign-in", async () => {
  for (const name of ["mncacheproduction", "seedcacheproduction"]) local.set(name, phrase);
  await open().signin(phrase);
  expect([...local.values()].join()).not.toContain(phrase);
});

test("a window never takes away the account of another one", async () => {
  const [first, second] = [new Map<string, string>(), new Map<string, string>()];
  const one = open(first);
  const two = open(second);
  await one.signin(phrase);
  await one.isSecretKept();
  // The second tab was open before the first one signed in, and hasn't heard of it
  expect([await two.signin(wren?.phrase ?? ""), await two.isSecretKept()]).toEqual([1, false]);
  const present = async () => {
    const pages = [one, two, open(first), open(second), open(new Map())];
    for (const page of pages) if (!page.endIfSignedOut()) await page.isState();
    return pages.map(({ address }) => people.find((person) => person.address === address.value)?.name);
  };
  const [a, b] = [nora?.name, wren?.name];
  expect(await present()).toEqual([a, b, a, b, a]);
  // When the second tab signs out, it doesn't show the first one's account all at once
  await two.signout();
  expect(await present()).toEqual([a, undefined, a, undefined, a]);
  await one.signout();
  expect(await present()).toEqual([undefined, undefined, undefined, undefined, undefined]);
  await one.signin(wren?.phrase ?? "");
  await one.isSecretKept();
  expect(await present()).toEqual([b, b, b, b, b]);
});

test.each([1, 0] as const)("nobody hears of another account before a reload finds it (stays: %i)", async (stays) => {
  const user = open();
  await user.signin(phrase);
  await user.isSecretKept();
  user.setstay(stays);
  const found: Map<string, string>[][] = [];
  user.events.push = () => found.push([new Map(local), new Map(session)]);
  expect([await user.changeTo(wren?.phrase ?? ""), await user.isSecretKept()]).toEqual([1, true]);
  const names = found.map(async ([device = local, window]) => {
    local = device;
    const later = open(window);
    await later.isState();
    return people.find(({ address }) => address === later.address.value)?.name;
  });
  // A reload finds the new account both times: when the old one has left, and when the new one has entered
  expect(await Promise.all(names)).toEqual([wren?.name, wren?.name]);
});

test.each(["locked", "hangs"] as const)(
  "a key that can't be reached stops no change of account (%s)",
  async (state) => {
    vi.useFakeTimers({ toFake: ["setTimeout"] });
    onTestFinished(() => void vi.useRealTimers());
    const user = open();
    await user.signin(phrase);
    await user.isSecretKept();
    keystore = state;
    const change = user.changeTo(wren?.phrase ?? "").then(() => user.isSecretKept());
    const isKept = vi.fn();
    void change.then(isKept);
    await expect.poll(() => vi.advanceTimersByTimeAsync(1000).then(() => isKept.mock.calls)).toEqual([[false]]);
    expect([user.address.value, await user.secret()]).toEqual([wren?.address, wren?.phrase]);
    keystore = "works";
    // The account before is still there for others, and doesn't come back in this tab
    const [here, elsewhere] = [open(), open(new Map())];
    expect([await here.isState(), await elsewhere.isState(), elsewhere.address.value]).toEqual([0, 1, nora?.address]);
    if (state === "locked") return;
    answer();
    await expect.poll(() => user.isSecretKept()).toBe(true);
    const later = open();
    expect([await later.isState(), later.address.value]).toEqual([1, wren?.address]);
  },
);

test("whoever changes to another account takes none from other windows, nor the last copy from this one", async () => {
  const [one, two] = [open(new Map()), open()];
  await one.signin(phrase);
  await one.isSecretKept();
  const present = async () => {
    const pages = [one, open(new Map())];
    for (const page of pages) if (!page.endIfSignedOut()) await page.isState();
    return pages.map(({ address }) => address.value);
  };
  await two.isState();
  // An account for which the device has no room lies in this tab only, and goes with it
  full = [local];
  await two.changeTo(wren?.phrase ?? "");
  await two.signout();
  expect(await present()).toEqual([nora?.address, nora?.address]);
  full = [];
  // A tab that doesn't stay signed in changes to the account that the device keeps
  two.setstay(0);
  await two.signin(wren?.phrase ?? "");
  await two.isSecretKept();
  await two.changeTo(phrase);
  expect(await present()).toEqual([nora?.address, nora?.address]);
  // Neither the new account nor the old one could be kept
  keystore = "locked";
  await expect(two.changeTo(wren?.phrase ?? "")).rejects.toThrow("notkept");
  keystore = "works";
  const later = open();
  expect([await later.isState(), later.address.value]).toEqual([1, nora?.address]);
});

test("what another window does while the key is slow holds", async () => {
  const [one, two] = [open(), open(new Map())];
  const slowly = async (work: () => Promise<unknown>, meanwhile: () => Promise<unknown>) => {
    keystore = "hangs";
    answer = () => {};
    const before = answer;
    const working = work();
    await expect.poll(() => answer).not.toBe(before);
    keystore = "works";
    await meanwhile();
    answer();
    await working;
  };
  const signin = (user: User, secret = "") => user.signin(secret).then(() => user.isSecretKept());
  const signedIn = async () => {
    const later = open(new Map());
    await later.isState();
    return people.find(({ address }) => address === later.address.value)?.name;
  };
  // The other tab signs the account out before this one has stored it
  await slowly(
    () => signin(one, phrase),
    () => signin(two, phrase).then(() => two.signout()),
  );
  expect([one.endIfSignedOut(), await signedIn()]).toEqual([true, undefined]);
  // The other tab removes an account while this one is changing to it
  await signin(one, phrase);
  await slowly(
    async () => expect(await one.changeTo(wren?.phrase ?? "")).toBe(0),
    () => two.forget(wren?.address ?? ""),
  );
  expect([one.address.value, await signedIn()]).toEqual([nora?.address, nora?.name]);
  // The other tab removes an account that this one is leaving for another
  await slowly(
    () => two.forget(nora?.address ?? ""),
    () => one.changeTo(wren?.phrase ?? ""),
  );
  expect([one.endIfSignedOut(), await signedIn()]).toEqual([false, wren?.name]);
});

test.each(["signs out", "signs in"])(
  "a window that %s before it hears of a new account takes it from nobody unnoticed",
  async (what) => {
    const one = open();
    const device = local;
    /** What others store reaches this window late. */
    class Late extends Map<string, string> {
      override set(name: string, value: string): this {
        device.set(name, value);
        return super.set(name, value);
      }
    }
    local = new Late();
    const two = open(new Map());
    local = device;
    const signIn = () => two.signin(wren?.phrase ?? "").then(() => two.isSecretKept());
    if (what === "signs out") {
      two.setstay(0);
      await signIn();
    }
    await one.signin(phrase);
    await one.isSecretKept();
    await (what === "signs out" ? two.signout() : signIn());
    // Whoever loses the device's place hears that their words are nowhere else
    expect([one.endIfSignedOut(), await one.isSecretKept()]).toEqual([false, what === "signs out"]);
  },
);

test("signing out ends every copy of the account, also in a closed tab that comes back", async () => {
  const user = open();
  user.setstay(0);
  await user.signin(phrase);
  await user.isSecretKept();
  const [duplicate, closed, own] = [new Map(session), new Map(session), new Map<string, string>()];
  const copy = open(duplicate);
  const other = open(own);
  await copy.isState();
  await other.signin(phrase);
  await other.isSecretKept();
  await user.signout();
  expect([copy.endIfSignedOut(), other.endIfSignedOut(), copy.keys(), other.keys()]).toEqual([
    true,
    true,
    undefined,
    undefined,
  ]);
  for (const window of [duplicate, closed, own, session]) expect(await open(window).isState()).toBe(0);
  await user.signin(phrase);
  await user.isSecretKept();
  expect([await open().isState(), await open(closed).isState()]).toEqual([1, 0]);
});

test("a secret that can't be kept stays in memory, and the person can be told", async () => {
  full = [local, session];
  const user = open();
  await user.signin(phrase);
  expect([await user.isSecretKept(), await user.secret(), user.getstate()]).toEqual([false, phrase, 1]);
  // Nobody is signed in instead when the page is loaded again
  full = [];
  const other = open(new Map());
  await other.signin(wren?.phrase ?? "");
  expect([await other.isSecretKept(), await open(new Map()).isState(), await open().isState()]).toEqual([true, 1, 0]);
});

test("what older versions kept opens once and is kept anew", async () => {
  local.set("mnemonic", oldForm(phrase, hexEncode(OLD_KEY)));
  const user = open();
  expect([await user.isState(), await user.isSecretKept(), user.events]).toEqual([1, true, []]);
  expect(isOldForm(local.get("mnemonic") ?? "")).toBe(false);
  expect(await open(new Map()).isState()).toBe(1);
});

test("what belongs to an earlier session comes too late", async () => {
  const user = open();
  expect(await Promise.all([user.signin(phrase), user.signout()])).toEqual([0, undefined]);
  const other = open();
  expect(await Promise.all([other.signin(phrase), other.signin(wren?.phrase ?? "")])).toEqual([0, 1]);
  await other.isSecretKept();
  const later = open(new Map());
  expect([await later.isState(), await later.secret()]).toEqual([1, wren?.phrase]);
  await other.signout();
  expect([local.get("mnemonic"), local.get("useraddress"), await open(new Map()).isState()]).toEqual(["", "", 0]);
  expect([other.keys(), other.cryptoKeys(), other.isItMe("")]).toEqual([undefined, [], false]);
  // Signing out, they change their mind: the other account stays
  await other.signin(phrase);
  let bye = () => {};
  farewell = new Promise((resolve) => (bye = resolve));
  const leaving = other.signout();
  farewell = undefined;
  await other.changeTo(wren?.phrase ?? "");
  bye();
  await leaving;
  expect(other.address.value).toBe(wren?.address);
});

test("a proxy accepts the signature, and its text is exactly this", async () => {
  const pair = await keysFromMnemo(phrase);
  const date = new Date("2024-01-02T03:04:05.678Z");
  const { nonce, signature, pubkey, address } = sign(pair, "", 0, date);
  expect(nonce).toBe(`date=2024-01-02T03:04:05.678Z,exp=360,s=${hexEncode("diduruvirerove")}`);
  expect([address, pubkey.length]).toEqual([nora?.address, 66]);
  expect(pair.verify(sha256(utf8ToBytes(nonce)), hexToBytes(signature))).toBe(true);
  expect(signer(sign(pair, "session"), "session")).toBe(nora?.address);
});

test("chat and wallet keys hang off the private key", async () => {
  const { privateKey = new Uint8Array() } = await keysFromMnemo(phrase);
  const keys = cryptoKeys(privateKey).map((chat) => chat.public);
  expect([new Set(keys).size, path33(12)]).toEqual([12, "m/33'/0'/0'/12'"]);
  expect(cryptoKeys(privateKey).map((chat) => chat.public)).toEqual(keys);
  expect([walletAddress(0, privateKey), walletAddress(1, privateKey)].map((address) => address[0])).toEqual(["Z", "Z"]);
});

test("equal texts are encrypted differently, and only their key opens them", async () => {
  const [one, other] = [randomHex(), randomHex()];
  const sealed = [await encrypt("Привет", one), await encrypt("Привет", one)];
  expect([sealed[0] === sealed[1], await decrypt(sealed[0] ?? "", one)]).toEqual([false, "Привет"]);
  expect(await decrypt(sealed[0] ?? "", other).catch(() => "")).not.toBe("Привет");
});
