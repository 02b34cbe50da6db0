import { bytesToHex, hexToBytes } from "@noble/hashes/utils.js";
import { expect, test } from "vitest";
import { sha256 } from "./crypto";
import { ECPair } from "./ecpair";
import { HTLS } from "./lock-script";
import type { Payment } from "./payment";
import { payments } from "./payments";
import { toASM } from "./script";
import { classify, witnessCommitment } from "./templates";

const [first, second, third] = [1, 2, 3].map(
  (seed) => ECPair.fromPrivateKey(new Uint8Array(32).fill(seed)).publicKey,
) as [Uint8Array, Uint8Array, Uint8Array];
const long = ECPair.fromPrivateKey(new Uint8Array(32).fill(1), { compressed: false }).publicKey;
const signature = hexToBytes("300602010002010001");
const { p2ms, p2pk, p2pkh, p2sh, p2wpkh, p2wsh, htlc, embed } = payments;
const address = p2pkh({ pubkey: first }).address ?? "";
const lock = { secret: "s".repeat(64), lock: 965_504, reciever: address, sender: address };

test.each<[string, Payment, string, number, string]>([
  // name, payment, kind of its output, length of it, first letter of the address
  ["p2pkh", p2pkh({ pubkey: first, signature }), "pubkeyhash", 25, "P"],
  ["p2wpkh", p2wpkh({ pubkey: first, signature }), "witnesspubkeyhash", 22, "b"],
  ["p2pk", p2pk({ pubkey: first, signature }), "pubkey", 35, ""],
  [
    "p2ms(2 of 3)",
    p2ms({ m: 2, pubkeys: [first, second, third], signatures: [signature, signature] }),
    "multisig",
    105,
    "",
  ],
  ["p2sh-p2wpkh", p2sh({ redeem: p2wpkh({ pubkey: first, signature }) }), "scripthash", 23, "Z"],
  ["p2wsh-p2pk", p2wsh({ redeem: p2pk({ pubkey: first, signature }) }), "witnessscripthash", 34, "b"],
  ["htlc", htlc({ htlc: lock, pubkey: first, signature }), "htlc", 93, ""],
  ["embed", embed({ data: [new Uint8Array(5), new Uint8Array(32)] }), "nulldata", 40, ""],
])("%s: the parts follow from each other", (name, payment, type, length, letter) => {
  const { output = new Uint8Array(), input, witness } = payment;
  expect([payment.name, classify.output(output), output.length, payment.address?.[0] ?? ""]).toEqual([
    name,
    type,
    length,
    letter,
  ]);
  // What spends it can be read again
  const make = payments[name.replace(/[-(].*/, "") as keyof typeof payments];
  const again = make({ output, ...(input?.length && { input }), ...(witness?.length && { witness }) });
  const parts = (from: Payment) =>
    [from.signature, from.signatures, from.data, from.redeem?.output].map((part) => part && String(part));
  expect(parts(again)).toEqual(parts(payment));
});

test("a wallet's coins are spent by one push and a witness", () => {
  const { input, witness } = p2sh({ redeem: p2wpkh({ pubkey: first, signature }) });
  expect(bytesToHex(input ?? new Uint8Array())).toMatch(/^160014[\da-f]{40}$/);
  expect(witness).toEqual([signature, first]);
});

test.each<[string, () => unknown]>([
  ["Not enough data", () => p2pkh({})],
  ["Invalid version or Network mismatch", () => p2pkh({ address: p2sh({ hash: new Uint8Array(20) }).address })],
  ["Hash mismatch", () => p2pkh({ pubkey: second, address })],
  ["Output is invalid", () => p2pkh({ output: new Uint8Array(25) })],
  ["Input has invalid signature", () => p2pkh({ input: hexToBytes("5151") })],
  ["Invalid pubkey for p2wpkh", () => p2wpkh({ pubkey: long })],
  ["Empty input", () => p2sh({ redeem: { output: hexToBytes("51"), input: new Uint8Array() } })],
  ["Non push-only scriptSig", () => p2sh({ redeem: { output: hexToBytes("51"), input: hexToBytes("76") } })],
  ["redeem.input or redeem.output contains uncompressed pubkey", () => p2wsh({ redeem: p2pk({ pubkey: long }) })],
  ["Redeem.output too long", () => p2sh({ redeem: p2ms({ m: 1, pubkeys: Array<Uint8Array>(16).fill(first) }) })],
  ["Pubkey count cannot be less than m", () => p2ms({ m: 2, pubkeys: [first] })],
  ["Too many signatures provided", () => p2ms({ m: 1, pubkeys: [first], signatures: [signature, signature] })],
  ["Output is invalid", () => embed({ output: embed({ data: [Uint8Array.of(5)] }).output })],
  [
    "Output is invalid",
    () => htlc({ output: hexToBytes(`00${bytesToHex(htlc({ htlc: lock }).output ?? first).slice(2)}`) }),
  ],
  ["Expected a secret or its hash", () => htlc({ htlc: { ...lock, secret: "" } }).output],
])("%s", (message, make) => {
  expect(make).toThrow(message);
});

test("only what is read is worked out", () => {
  const payment = p2pkh({ address: "no address" }, { validate: false });
  expect(payment.name).toBe("p2pkh");
  expect(() => payment.output).toThrow("Unknown letter");
});

test("odd outputs keep their names", () => {
  const commitment = witnessCommitment.encode(new Uint8Array(32).fill(7));
  expect(witnessCommitment.decode(commitment)).toEqual(new Uint8Array(32).fill(7));
  expect(
    [commitment, hexToBytes("6a"), hexToBytes("6ac0"), new Uint8Array()].map((script) => classify.output(script)),
  ).toEqual(["witnesscommitment", "nonstandard", "nulldata", "nonstandard"]);
  expect(() => classify.output(hexToBytes("6a05aa"))).toThrow("Invalid script");
  expect([classify.input(new Uint8Array()), classify.witness([signature, long])]).toEqual([
    "nonstandard",
    "nonstandard",
  ]);
});

test("a lock's secret follows from a key and a transaction", () => {
  const maker = new HTLS();
  const [secret, another] = ["ab", "cd"].map((id) => maker.hash("key", id.repeat(32))) as [string, string];
  expect([secret.length, secret === another]).toEqual([64, false]);
  const { redeem, address: lockAddress } = maker.createPayment("key", "ab".repeat(32), 500_000, address, address);
  const asm = toASM(redeem?.output ?? new Uint8Array());
  expect(asm).toContain(`OP_IF OP_SHA256 ${bytesToHex(sha256(secret))} OP_EQUALVERIFY`);
  expect(asm).toContain("OP_ELSE 20a107 OP_CHECKLOCKTIMEVERIFY");
  expect(lockAddress).toMatch(/^Z/);
});
