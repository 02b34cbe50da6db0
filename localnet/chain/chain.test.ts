import { secp256k1 } from "@noble/curves/secp256k1.js";
import { beforeEach, expect, test } from "vitest";
import { Refusal, type Act } from "../contract";
import { LocalChain } from "./chain";
import { addressOf, addressOfKey, hex, scriptOf } from "./scripts";
import { announce, FEES, sign, spend, type Spending } from "./spending";
import { writeTransaction, type Input, type Output, type Transaction } from "./transaction";

const COIN = 100_000_000;
const NOW = 1_767_000_000;
const LATER = NOW + 3600;
const person = (seed: number) => {
  const privateKey = new Uint8Array(32).fill(seed);
  return { privateKey, address: addressOfKey(secp256k1.getPublicKey(privateKey)) };
};
const ann = person(1);
const bert = person(2);
const post = { tag: "share", record: { u: "", c: "", m: "hello", t: ["first"], i: [], l: "en" } };
const profile = { tag: "userInfo", record: { n: "Bert", l: "en" } };

let now: number;
let chain: LocalChain;
let told: [string, number | undefined][];
let check: (act: Act) => void;
beforeEach(() => {
  now = NOW;
  check = () => {};
  chain = new LocalChain({ clock: () => now, check: (act) => check(act) });
  chain.give(ann.address, 10 * COIN);
  chain.mine();
  told = [];
  chain.listeners.act.add(({ tag }, height) => told.push([tag, height]));
});

const refusal = (work: () => unknown): unknown => {
  try {
    return work();
  } catch (error) {
    return error instanceof Refusal ? error.code : error;
  }
};
const act = (by: typeof ann, done: NonNullable<Spending["act"]>, when: Spending = {}) =>
  chain.send(spend(chain, by, { ...when, act: done }), done.record, done.tag);
const pay = (by: typeof ann, address: string, amount: number) =>
  chain.send(spend(chain, by, { pays: { [address]: amount } }));
const input = (txid: string, vout = 0): Input => ({
  txid,
  vout,
  script: new Uint8Array(),
  sequence: 0xffff_ffff,
  witness: [],
});
const says = (length: number) => ({
  value: 0,
  script: Uint8Array.of(0x6a, 0x4c, length, ...new Uint8Array(length)),
});
const pays = (value: number, { address } = bert) => [{ value, script: scriptOf(address) }];

test("a payment moves coins once, however often it is sent", () => {
  const payment = spend(chain, ann, { pays: { [bert.address]: 3 * COIN } });
  const txid = chain.send(payment);
  expect([
    chain.send(payment),
    chain.transaction(txid).confirmations,
    chain.unspent([ann.address, bert.address]),
  ]).toEqual([txid, undefined, []]);
  chain.mine(2);
  expect(chain.transaction(txid)).toMatchObject({ confirmations: 2, vin: [{ address: ann.address }] });
  expect(chain.unspent([bert.address])).toMatchObject([{ amount: 3, tessarinetx: false }]);
  expect(chain.unspent([ann.address])).toMatchObject([{ amount: 7 - FEES.payment / COIN }]);
  expect(told).toEqual([
    ["", undefined],
    ["", chain.height - 1],
  ]);
  expect(["ab", "0".repeat(64)].map((id) => refusal(() => chain.transaction(id)))).toEqual([-8, -5]);
});

test("an act is filed with who did it and what it cost, unless the records refuse it", () => {
  check = () => {
    throw new Refusal(18);
  };
  expect([refusal(() => act(ann, post)), told]).toEqual([18, []]);
  let filed: Act | undefined;
  check = (seen) => (filed = seen);
  const txid = act(ann, post, { pays: { [bert.address]: COIN } });
  expect(filed).toMatchObject({ ...post, txid, author: ann.address, time: NOW, burnt: FEES.payment });
  expect([...(filed?.payments ?? [])]).toEqual([[bert.address, COIN]]);
  expect(chain.transaction(txid).vout[0]?.scriptPubKey).toMatchObject({ type: "nulldata", addresses: [""] });
});

const draft = (changes: Partial<Transaction> = {}): Transaction => {
  const inputs = chain.unspent([ann.address]).map(({ txid, vout }) => input(txid, vout));
  return { version: 2, time: now, inputs, outputs: pays(COIN), lockTime: 0, ...changes };
};
/** With this in place of the signature, whose kind stands in its last byte. */
const resigned = (change: (signature: Uint8Array) => Uint8Array): Transaction => {
  const signed = sign(draft(), ann);
  const inputs = signed.inputs.map(({ script, ...rest }) => {
    const length = script[0] ?? 0;
    const signature = change(script.slice(1, length + 1));
    return { ...rest, script: Buffer.concat([Uint8Array.of(signature.length), signature, script.slice(length + 1)]) };
  });
  return { ...signed, inputs };
};
const withHighS = (signature: Uint8Array) => {
  const { r, s } = secp256k1.Signature.fromBytes(signature.slice(0, -1), "der");
  return Uint8Array.of(...new secp256k1.Signature(r, secp256k1.Point.Fn.ORDER - s).toBytes("der"), 1);
};
/** R begins with a zero that it does not need. */
const withPadding = ([start, length = 0, kind, ofR = 0, ...rest]: Uint8Array) =>
  Uint8Array.from([start ?? 0, length + 1, kind ?? 0, ofR + 1, 0, ...rest]);

const UNSIGNED = "mandatory-script-verify-flag-failed";
test.each<[string, string, () => Transaction]>([
  ["coins that do not exist", "Missing inputs", () => sign(draft({ inputs: [input("ab".repeat(32))] }), ann)],
  [
    "an output that does not exist",
    "Missing inputs",
    () => sign(draft({ inputs: [input(draft().inputs[0]?.txid ?? "", 1)] }), ann),
  ],
  [
    "coins named twice",
    "bad-txns-inputs-duplicate",
    () => sign(draft({ inputs: [...draft().inputs, ...draft().inputs] }), ann),
  ],
  ["more than it has", "bad-txns-in-belowout", () => sign(draft({ outputs: pays(10 * COIN + 1) }), ann)],
  ["too low a fee", "min relay fee not met", () => sign(draft({ outputs: pays(10 * COIN - 10_000) }), ann)],
  [
    "a script that nobody can open",
    "scriptpubkey",
    () => sign(draft({ outputs: [{ value: 1, script: Uint8Array.of(1) }] }), ann),
  ],
  ["a message of 81 bytes", "scriptpubkey", () => sign(draft({ outputs: [...pays(COIN), says(81)] }), ann)],
  ["a clock that is slow", "time-too-old", () => sign(draft({ time: NOW - 7201 }), ann)],
  ["a clock that is fast", "time-too-new", () => sign(draft({ time: NOW + 7201 }), ann)],
  ["no signature", UNSIGNED, () => draft()],
  ["somebody else's signature", UNSIGNED, () => sign(draft(), { ...bert, address: ann.address })],
  ["an amount changed after signing", UNSIGNED, () => ({ ...sign(draft(), ann), outputs: pays(2 * COIN) })],
  ["a time changed after signing", UNSIGNED, () => ({ ...sign(draft(), ann), time: NOW + 1 })],
  ["a signature of the other s", UNSIGNED, () => resigned(withHighS)],
  ["a signature in loose DER", UNSIGNED, () => resigned(withPadding)],
  ["a signature of another kind", UNSIGNED, () => resigned((signature) => Uint8Array.of(...signature.slice(0, -1), 2))],
  [
    "a lock that is still closed",
    "non-final",
    () => sign(draft({ inputs: draft().inputs.map((coin) => ({ ...coin, sequence: 0 })), lockTime: LATER }), ann),
  ],
])("a payment with %s is refused", (_, message, make) => {
  const code = message === "Missing inputs" ? -25 : -26;
  expect(() => chain.send(hex(writeTransaction(make())))).toThrow(expect.objectContaining({ code, message }));
  expect(told).toEqual([]);
  // Without the fault the same payment is taken
  expect(chain.send(hex(writeTransaction(resigned((signature) => signature))))).toHaveLength(64);
});

test("coins are spent once: while the first payment waits, and when it is in a block", () => {
  const [first = "", second = ""] = [1, 2].map((coins) =>
    spend(chain, ann, { pays: { [bert.address]: coins * COIN } }),
  );
  const txid = chain.send(first);
  expect(refusal(() => chain.send(second))).toBe(-26);
  chain.forget(txid);
  expect(refusal(() => chain.transaction(txid))).toBe(-5);
  chain.send(second);
  chain.mine();
  expect(refusal(() => chain.send(first))).toBe(-25);
});

test.each<[string, number, () => string]>([
  ["a payment", 1, () => pay(ann, bert.address, COIN)],
  ["an act", 15, () => act(ann, post, { pays: { [bert.address]: COIN } })],
  ["a reward", 115, () => chain.reward(bert.address, COIN)],
])("coins from %s rest for %i blocks, but not for a profile", (_, blocks, make) => {
  const txid = make();
  const vout = chain.transaction(txid).vout.findIndex(({ scriptPubKey }) => scriptPubKey.addresses[0] === bert.address);
  const spending = (...data: readonly Output[]) =>
    hex(
      writeTransaction(
        sign(draft({ inputs: [input(txid, vout)], outputs: [...data, ...pays(COIN - FEES.payment)] }), bert),
      ),
    );
  chain.mine(blocks - 1);
  expect(refusal(() => chain.send(spending()))).toBe(-26);
  chain.forget(chain.send(spending(announce(profile)), profile.record, profile.tag));
  chain.mine();
  expect(chain.send(spending())).toHaveLength(64);
});

test("a planned post waits for its time, and its change with it", () => {
  const txid = act(ann, post, { time: LATER, lockTime: LATER });
  chain.mine();
  expect([told, chain.transaction(txid).confirmations]).toEqual([[], undefined]);
  const change = draft({ inputs: [input(txid, 1)], outputs: [announce(profile), ...pays(COIN)] });
  const early = hex(writeTransaction(sign(change, ann)));
  expect(refusal(() => chain.send(early, profile.record, profile.tag))).toBe(-25);
  now = LATER;
  chain.mine();
  expect(told).toEqual([
    ["share", undefined],
    ["share", chain.height],
  ]);
});

test("who forgets a payment forgets what was made of it", () => {
  const txid = pay(ann, bert.address, COIN);
  const next = draft({ inputs: [input(txid)], outputs: [announce(profile), ...pays(COIN - 1)] });
  const name = chain.send(hex(writeTransaction(sign(next, bert))), profile.record, profile.tag);
  chain.forget(txid);
  expect(refusal(() => chain.transaction(name))).toBe(-5);
  chain.mine();
  expect([chain.unspent([bert.address]), chain.unspent([ann.address]).length]).toEqual([[], 1]);
});

test("rewards and coins of a wallet can be told from others", () => {
  const wallet = addressOf(Uint8Array.of(0xa9, 20, ...new Uint8Array(20), 0x87)) ?? "";
  const txid = chain.reward(bert.address, COIN);
  chain.give(wallet, COIN);
  chain.mine();
  expect(chain.unspent([bert.address, wallet])).toMatchObject([
    { address: bert.address, coinstake: true },
    { address: wallet, coinstake: false, scriptPubKey: `a914${"00".repeat(20)}87` },
  ]);
  const [marker] = chain.transaction(txid).vout;
  expect(marker?.scriptPubKey).toEqual({ hex: "c0", asm: "OP_WINNER_POST", type: "nonstandard", addresses: [] });
});

test("whoever keeps a coin in a node gets it back with more", () => {
  const [kept] = chain.unspent([ann.address]);
  const { coinstake, vin, vout } = chain.transaction(chain.stake(ann.address, 2 * COIN));
  expect([coinstake, vin, vout.map(({ value }) => value)]).toMatchObject([
    true,
    [{ txid: kept?.txid, vout: kept?.vout, address: ann.address }],
    [0, 12],
  ]);
});
