import { readFileSync } from "node:fs";
import { bytesToHex, hexToBytes } from "@noble/hashes/utils.js";
import { expect, test } from "vitest";
import { hash256 } from "./crypto";
import { Transaction } from "./transaction";

// One field in each line, as the network writes it
const plain = [
  "02000000", // version 2
  "40c65269", // time 1767032384
  "02", // two inputs
  "11".repeat(32), // a transaction
  "07000000", // its output 7
  "02 51 52", // script
  "feffffff", // sequence
  "22".repeat(32),
  "00000000",
  "00",
  "ffffffff",
  "02", // two outputs
  "0000000000000000", // nothing
  "04 6a 02 68 69", // data "hi"
  "00e1f50500000000", // 100000000 units
  "01 51", // script
  "11000000", // lock time 17
];
const hexOf = (fields: readonly string[]) => fields.join("").replaceAll(" ", "");
const hashOf = (fields: readonly string[]) => bytesToHex(hash256(hexToBytes(hexOf(fields))));
const witnessed = [...plain.slice(0, 2), "0001", ...plain.slice(2, -1), "02 01 aa 00", "00", "11000000"];

test("every field stands where the network expects it", () => {
  const transaction = Transaction.fromHex(hexOf(plain));
  expect(transaction).toMatchObject({ version: 2, nTime: 1_767_032_384, locktime: 17 });
  expect([transaction.toHex(), transaction.byteLength()]).toEqual([hexOf(plain), hexOf(plain).length / 2]);
  expect(transaction.getId()).toBe(bytesToHex(hexToBytes(hashOf(plain)).toReversed()));

  const other = Transaction.fromHex(hexOf(witnessed));
  expect([other.toHex(), other.getId()]).toEqual([hexOf(witnessed), transaction.getId()]);
  const [full, base] = [witnessed, plain].map((fields) => hexOf(fields).length / 2) as [number, number];
  expect([other.weight(), other.virtualSize()]).toEqual([3 * base + full, Math.ceil((3 * base + full) / 4)]);
  expect(bytesToHex(new Transaction().toBuffer())).toBe(`01${"00".repeat(13)}`);
});

const script = "76a9141d0f172a0ecb48aee1be1f2687d2963ae33f71a188ac";
const signed = (place: 0 | 1, code = `19${script}`) =>
  plain.with(place === 0 ? 5 : 9, code).with(place === 0 ? 9 : 5, "00");
const quiet = (fields: readonly string[], place: 0 | 1) => fields.with(place === 0 ? 10 : 6, "00000000");
test.each<[string, number, number, readonly string[]]>([
  ["all", 0x01, 0, [...signed(0), "01000000"]],
  ["no outputs", 0x02, 0, [...quiet(signed(0), 0).toSpliced(11, 5, "00"), "02000000"]],
  ["its own output", 0x03, 1, [...quiet(signed(1), 1).with(12, "ffffffffffffffff").with(13, "00"), "03000000"]],
  ["its own input", 0x81, 1, [...signed(1).toSpliced(3, 4).with(2, "01"), "81000000"]],
])("an old signature for %s covers these bytes", (_, hashType, place, fields) => {
  const transaction = Transaction.fromHex(hexOf(plain));
  // What the script separates is not part of it
  const spent = hexToBytes(`ab${script}`);
  expect(bytesToHex(transaction.hashForSignature(place, spent, hashType))).toBe(hashOf(fields));
  transaction.nTime += 1;
  expect(bytesToHex(transaction.hashForSignature(place, spent, hashType))).not.toBe(hashOf(fields));
});

test("an old signature for what isn't there covers the number one", () => {
  const transaction = Transaction.fromHex(hexOf(plain));
  const one = `${"00".repeat(31)}01`;
  transaction.outs.pop();
  expect(bytesToHex(transaction.hashForSignature(2, hexToBytes(script), 1))).toBe(one);
  expect(bytesToHex(transaction.hashForSignature(1, hexToBytes(script), 3))).toBe(one);
});

interface Vector {
  readonly name: string;
  readonly version: number;
  readonly lockTime: number;
  readonly inputs: readonly { readonly hash: string; readonly index: number; readonly sequence: number }[];
  readonly outputs: readonly { readonly amount: number; readonly script: string }[];
  readonly signed: readonly { input: number; scriptCode: string; amount: number; hashType: number; digest: string }[];
}

test("published digests for witnesses, whatever the time", () => {
  for (const vector of JSON.parse(readFileSync("tests/vectors/bip143.json", "utf8")) as readonly Vector[]) {
    const transaction = new Transaction();
    Object.assign(transaction, { version: vector.version, locktime: vector.lockTime, nTime: 5 });
    for (const { hash, index, sequence } of vector.inputs) transaction.addInput(hexToBytes(hash), index, sequence);
    for (const { amount, script: output } of vector.outputs) transaction.addOutput(hexToBytes(output), amount);
    for (const { input, scriptCode, amount, hashType, digest } of vector.signed)
      expect([
        vector.name,
        bytesToHex(transaction.hashForWitnessV0(input, hexToBytes(scriptCode), amount, hashType)),
      ]).toEqual([vector.name, digest]);
  }
});

test.each([
  ["more than the transaction", `${hexOf(plain)}00`, "Transaction has unexpected data"],
  [
    "witnesses without anything",
    hexOf([...witnessed.slice(0, -3), "00", "00", "11000000"]),
    "Transaction has superfluous witness data",
  ],
  ["an amount that no number holds", hexOf(plain.with(14, "00000000000000ff")), "RangeError: value out of range"],
  ["a script that is longer than all", hexOf(plain.with(5, "feffffffff")), "out of bounds"],
  ["inputs without end", hexOf(plain.with(2, "ffffffffffffff1f00")), "out of bounds"],
])("%s is refused", (_, hex, message) => {
  expect(() => Transaction.fromHex(hex)).toThrow(message);
});

test("whatever bytes come, reading ends at once: with a transaction or an error", () => {
  let seed = 42;
  const random = (below: number) => (seed = (seed * 48_271) % 2_147_483_647) % below;
  const whole = [plain, witnessed].map((fields) => hexToBytes(hexOf(fields)));
  const outcomes = { read: 0, refused: 0 };
  for (let round = 0; round < 5000; round++) {
    const source = whole[round % 2] ?? new Uint8Array();
    const bytes = source.slice(0, random(3) === 0 ? random(source.length) : source.length);
    for (let change = random(4); change > 0; change--)
      bytes[random(bytes.length || 1)] = random(3) === 0 ? 0xff : random(256);
    try {
      const transaction = Transaction.fromBuffer(bytes);
      // What reads as a transaction can be written again, and then stays the same
      const again = transaction.toHex();
      outcomes.read += Number(Transaction.fromHex(again).toHex() === again);
    } catch (error) {
      outcomes.refused += Number(error instanceof Error);
    }
  }
  expect(outcomes.read + outcomes.refused).toBe(5000);
  expect(outcomes.refused).toBeGreaterThan(1000);
});
