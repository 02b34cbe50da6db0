import { bytesToHex, hexToBytes, utf8ToBytes } from "@noble/hashes/utils.js";
import { beforeEach, expect, test, vi } from "vitest";
import { LocalChain } from "../../localnet/chain/chain";
import { hash256 } from "./crypto";
import { ECPair } from "./ecpair";
import { payments } from "./payments";
import { toASM } from "./script";
import { Transaction } from "./transaction";
import { TransactionBuilder } from "./transaction-builder";

const COIN = 100_000_000;
/** Enough for a payment of any size here. */
const FEE = 100_000;
const keys = [1, 2, 3].map((seed) => ECPair.fromPrivateKey(new Uint8Array(32).fill(seed)));
const [key, other, third] = keys as [ECPair, ECPair, ECPair];
const addressOf = (pair: ECPair) => payments.p2pkh({ pubkey: pair.publicKey }).address ?? "";
const program = payments.p2wpkh({ pubkey: other.publicKey });
const wallet = payments.p2sh({ redeem: program });
const ID = "ab".repeat(32);

const warn = vi.spyOn(console, "warn").mockImplementation(() => undefined);
let builder: TransactionBuilder;
beforeEach(() => {
  builder = new TransactionBuilder();
});

test("the network takes payments from an account and from the wallet, a secret's coins, and an act with its record", () => {
  const chain = new LocalChain({ clock: () => Math.floor(Date.now() / 1000), check: () => {} });
  const pay = (address: string, fill: (builder: TransactionBuilder) => void, record?: unknown, kind?: string) => {
    chain.mine();
    const [coin] = chain.unspent([address]);
    if (!coin) throw new Error(`${address} has no coins`);
    const next = new TransactionBuilder();
    next.addInput(coin.txid, coin.vout, undefined, hexToBytes(coin.scriptPubKey));
    fill(next);
    return chain.send(next.build().toHex(), record, kind);
  };

  const secret = "open sesame";
  const htlc = { secret, lock: 965_504, reciever: addressOf(third), sender: addressOf(key) };
  const locked = payments.htlc({ htlc }).output ?? new Uint8Array();
  const message = payments.embed({ data: [utf8ToBytes("for the coffee")] }).output ?? new Uint8Array();
  chain.give(addressOf(key), 10 * COIN);
  pay(addressOf(key), (next) => {
    next.addOutput(message, 0);
    next.addOutput(wallet.address ?? "", 4 * COIN);
    next.addOutput(locked, COIN);
    next.addOutput(addressOf(key), 5 * COIN - FEE);
    next.sign(0, key);
  });
  pay(wallet.address ?? "", (next) => {
    next.addOutput(addressOf(third), 4 * COIN - FEE);
    const { output: redeemScript } = program;
    next.sign({ prevOutScriptType: "p2sh-p2wpkh", vin: 0, keyPair: other, redeemScript, witnessValue: 4 * COIN });
  });
  chain.mine();
  const lock = chain.unspent([addressOf(third)]).find(({ type }) => type === "htlc");
  const opening = new TransactionBuilder();
  opening.addInput(lock?.txid ?? "", lock?.vout ?? 0, undefined, locked, { secret });
  opening.addOutput(addressOf(third), COIN - FEE);
  opening.sign({ prevOutScriptType: "htlc", vin: 0, keyPair: third });
  chain.send(opening.build().toHex());

  const digest = hash256("hellofirst");
  const txid = pay(
    addressOf(key),
    (next) => {
      next.addOutput(payments.embed({ data: [utf8ToBytes("share"), digest] }).output ?? new Uint8Array(), 0);
      next.addOutput(addressOf(key), 5 * COIN - FEE - 1);
      next.sign(0, key);
    },
    { m: "hello", t: ["first"] },
    "share",
  );
  chain.mine();
  expect(chain.transaction(txid).confirmations).toBe(1);
  expect(chain.unspent([addressOf(third)]).map(({ amount }) => amount)).toEqual([3.999, 0.999]);
});

test("a new transaction has the device's time, corrected by the node's", () => {
  builder.setNTime(1_767_000_000);
  builder.addNTime(-30);
  builder.addInput(ID, 0);
  builder.addOutput(addressOf(other), 1);
  builder.sign(0, key);
  expect(builder.build()).toMatchObject({ version: 2, nTime: 1_766_999_970, locktime: 0 });
  expect(warn).toHaveBeenCalledWith(expect.stringMatching(/^DEPRECATED: TransactionBuilder sign method/));
  expect(() => builder.setNTime(-1)).toThrow(TypeError);
});

const start = () => {
  builder.addInput(ID, 1, undefined, payments.p2pkh({ pubkey: key.publicKey }).output);
  builder.addOutput(addressOf(other), 1000);
};
const { output: redeemScript } = program;
test.each<[string, () => unknown]>([
  ["Duplicate TxOut: ab", () => builder.addInput(ID, 1)],
  ["coinbase inputs not supported", () => builder.addInput("00".repeat(32), 0)],
  ["Not enough information", () => builder.build()],
  ["No, this would invalidate signatures", () => (builder.sign(0, key), builder.addInput(ID, 2))],
  ["No, this would invalidate signatures", () => (builder.sign(0, key), builder.addOutput(addressOf(key), 2))],
  ["No, this would invalidate signatures", () => (builder.sign(0, key), builder.setLockTime(2))],
  [
    "No, this would invalidate signatures",
    () => (builder.sign(0, key, undefined, 0x81), builder.addOutput(addressOf(key), 2)),
  ],
  ["Signature already exists", () => (builder.sign(0, key), builder.sign(0, key))],
  ["Key pair cannot sign for this input", () => (builder.sign(0, key), builder.sign(0, other))],
  ["pubkeyhash not supported (OP_DUP OP_HASH160 ", () => builder.sign(0, other)],
  ["No input at index: 7", () => builder.sign(7, key)],
  [
    "No output at index: 1",
    () =>
      builder.sign(
        builder.addInput(ID, 2, undefined, payments.p2pkh({ pubkey: key.publicKey }).output),
        key,
        undefined,
        3,
      ),
  ],
  ['Unknown prevOutScriptType "p2x"', () => builder.sign({ prevOutScriptType: "p2x", vin: 0, keyPair: key })],
  ["input #0 is not of type htlc: pubkeyhash", () => builder.sign({ prevOutScriptType: "htlc", vin: 0, keyPair: key })],
  [
    "p2pkh requires NO witnessValue",
    () => builder.sign({ prevOutScriptType: "p2pkh", vin: 0, keyPair: key, witnessValue: 1 }),
  ],
  [
    "p2sh-p2wpkh requires witnessValue",
    () => {
      builder.addInput(ID, 3, undefined, wallet.output);
      builder.sign({ prevOutScriptType: "p2sh-p2wpkh", vin: 1, keyPair: other, redeemScript });
    },
  ],
  [
    "PrevOutScript is scripthash, requires redeemScript",
    () => builder.sign(builder.addInput(ID, 3, undefined, wallet.output), other),
  ],
  [
    "Redeem script inconsistent with prevOutScript",
    () =>
      builder.sign(
        builder.addInput(ID, 3, undefined, payments.p2sh({ hash: new Uint8Array(20) }).output),
        other,
        redeemScript,
        1,
        9,
      ),
  ],
  ["has no matching Script", () => builder.addOutput("nobody", 1)],
  ["Expected an amount", () => builder.addOutput(addressOf(key), 1.5)],
])("%s", (message, work) => {
  start();
  expect(work).toThrow(message);
});

test("inputs may join while all signatures cover only their own", () => {
  start();
  builder.sign(0, key, undefined, 0x81);
  expect([builder.addInput(ID, 2), builder.buildIncomplete().ins.map(({ script }) => script.length > 0)]).toEqual([
    1,
    [true, false],
  ]);
});

test("a fee is refused once it is above 2500 units for a byte", () => {
  const source = new Transaction();
  source.addInput(new Uint8Array(32).fill(1), 0);
  source.addOutput(payments.p2pkh({ pubkey: key.publicKey }).output ?? new Uint8Array(), COIN);
  const build = (value: number) => {
    const next = new TransactionBuilder();
    next.addInput(source, 0);
    next.addOutput(addressOf(other), value);
    next.sign(0, key);
    return next.build();
  };
  // Signatures differ in length by a byte or two
  const size = build(COIN - 1).virtualSize();
  expect(build(COIN - 2450 * size).outs).toHaveLength(1);
  expect(() => build(COIN - 2550 * size)).toThrow("Transaction has absurd fees");
});

test("two of three keys sign; a half-signed transaction goes from one person to the next", () => {
  const redeem = payments.p2ms({ m: 2, pubkeys: keys.map(({ publicKey }) => publicKey) });
  const { output } = payments.p2sh({ redeem });
  builder.addInput(ID, 0, undefined, output);
  builder.addOutput(addressOf(key), 1000);
  builder.sign({ prevOutScriptType: "p2sh-p2ms", vin: 0, keyPair: third, redeemScript: redeem.output });
  expect(() => builder.build()).toThrow("Not enough signatures provided");

  const next = TransactionBuilder.fromTransaction(Transaction.fromHex(builder.buildIncomplete().toHex()));
  next.sign(0, key, redeem.output);
  builder.sign(0, key, redeem.output);
  expect(next.build().toHex()).toBe(builder.build().toHex());
  expect(toASM(next.build().ins[0]?.script ?? new Uint8Array()).split(" ")).toEqual([
    "OP_0",
    expect.stringMatching(/^30/),
    expect.stringMatching(/^30/),
    bytesToHex(redeem.output ?? new Uint8Array()),
  ]);
});
