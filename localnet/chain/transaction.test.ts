import { readFileSync } from "node:fs";
import { expect, test } from "vitest";
import { Refusal } from "../contract";
import { checkRecord } from "./acts";
import { asm, hex, typeOf } from "./scripts";
import { maySpend } from "./signatures";
import { idOf, readTransaction, writeTransaction, writeWhole, type Transaction } from "./transaction";

// Written and signed by hand, one field in each line. Ann's key is 32 times 01, that of Bert's wallet 32 times 02
const post = [
  "02000000", // version 2
  "c0475269", // time 1767000000
  "00 01", // some inputs have witnesses
  "02", // two inputs
  "000102030405060708090a0b0c0d0e0f101112131415161718191a1b1c1d1e1f", // transaction, last byte first
  "01000000", // its second output, which pays Ann
  "6a", // script of 106 bytes
  "47 3044022017a205fc529931521bc69b3d7ed0b1158082f6810f447fbc82c8f11a169d0386" +
    "02202ea7d722306422cb7be105e6bd647ea201e5384342f903c0025858fefccc1c1a 01", // signature of everything
  "21 031b84c5567b126440995d3ed5aaba0565d71e1834604819ff9c17f5e9d5dd078f", // Ann's key
  "ffffffff", // sequence
  "202122232425262728292a2b2c2d2e2f303132333435363738393a3b3c3d3e3f",
  "00000000", // its first output, which pays Bert's wallet
  "17 16 0014 ebc0ee0b2ab9e8277a600c251475e22a3241a1c1", // script that names the key in the witness
  "feffffff",
  "02", // two outputs
  "0000000000000000", // nothing
  "28 6a", // script of 40 bytes: data
  "05 7368617265", // "share"
  "20 8d51a9132c413eaccca05374ffbf47d81d57325be4dbe2f8512f6339ed5c02fd", // digest of the record
  "15cd5b0700000000", // 123456789 units
  "19 76a914 79b000887626b294a914501a4cd226b58b235983 88ac", // for Ann
  "00", // the first input has no witness
  "02", // the second has two pieces
  "47 304402201417d66a3c6d50f42b1faa1ed68c65106e8a01d5e22b3408c9733fae4a46f58f" +
    "02200ce0fb5afb7362f2b4f1f1211981035936c2fe1a0d7fa5321873f58819b2508d 01",
  "21 024d4b6cd1361032ca9bd2aeb9d900aa4d45d9ead80ac9423374c451a7254d0766", // Bert's key
  "00000000", // lock time
];
const compact = (fields: readonly string[]) => fields.join("").replaceAll(" ", "");
const bytes = (text: string) => Buffer.from(text.replaceAll(" ", ""), "hex");
const written = compact(post);
const bare = compact([...post.slice(0, 2), ...post.slice(3, 21), ...post.slice(25)]);

const spent = [
  { value: 1000, script: bytes("76a914 79b000887626b294a914501a4cd226b58b235983 88ac") },
  { value: 250_000_000, script: bytes("a914 faca08cd78fdda4e6311ce74fbdf5c60522ab44e 87") },
];
const mayBeSpent = (transaction: Transaction, outputs = spent) =>
  outputs.map((output, place) => maySpend(transaction, place, output));

test("reads transactions as they are written, byte by byte", () => {
  const read = readTransaction(written);
  expect(read).toMatchObject({ version: 2, time: 1_767_000_000, lockTime: 0 });
  expect(read.inputs).toMatchObject([
    { txid: "1f1e1d1c1b1a191817161514131211100f0e0d0c0b0a09080706050403020100", vout: 1, sequence: 0xffff_ffff },
    { txid: "3f3e3d3c3b3a393837363534333231302f2e2d2c2b2a29282726252423222120", vout: 0, sequence: 0xffff_fffe },
  ]);
  expect(read.inputs.map(({ witness }) => witness.map(({ length }) => length))).toEqual([[], [71, 33]]);
  expect(read.outputs.map(({ value, script }) => [value, asm(script)])).toEqual([
    [0, "OP_RETURN 7368617265 8d51a9132c413eaccca05374ffbf47d81d57325be4dbe2f8512f6339ed5c02fd"],
    [123_456_789, "OP_DUP OP_HASH160 79b000887626b294a914501a4cd226b58b235983 OP_EQUALVERIFY OP_CHECKSIG"],
  ]);
  expect([writeTransaction(read), writeWhole(read)].map(hex)).toEqual([bare, written]);
  const id = "307ca2538920201df62455412e6a5fb9da17384a2632073bf084ba56df500be2";
  expect([idOf(read), idOf(readTransaction(bare))]).toEqual([id, id]);
});

test("old signatures cover the time, those of witnesses the amount, and both what is paid", () => {
  const read = readTransaction(written);
  const [first, second] = spent.map((output) => ({ ...output, value: output.value + 1 }));
  expect(mayBeSpent(read)).toEqual([true, true]);
  expect(mayBeSpent({ ...read, time: read.time + 1 })).toEqual([false, true]);
  expect(mayBeSpent(read, first && second && [first, second])).toEqual([true, false]);
  expect(mayBeSpent({ ...read, outputs: read.outputs.toReversed() })).toEqual([false, false]);
  expect(mayBeSpent({ ...read, version: -1 })).toEqual([false, false]);
});

test("a key has its short form in a witness, even where the long one is signed for", () => {
  const long = [
    ...post.slice(0, 12),
    "17 16 0014 c7233270f01a2e49f94c0040ec0d0d711b802bfd",
    ...post.slice(13, 23),
    "48 3045022100badfa8dcf23707e345c704b6f67ad85694c90d4a88963d81785494c861b4bf31" +
      "02201d27bacb94422e0ee3794f65eab4806b131a4107faec1a880dc2a92b86ef574b 01",
    "41 044d4b6cd1361032ca9bd2aeb9d900aa4d45d9ead80ac9423374c451a7254d0766" +
      "2a3eada2d0fe208b6d257ceb0f064284662e857f57b66b54c198bd310ded36d0",
    "00000000",
  ];
  const script = bytes("a914 adbc2e8db7388ca2bf4e1c5990a75591166ee7b2 87");
  expect(maySpend(readTransaction(compact(long)), 1, { value: 250_000_000, script })).toBe(false);
});

test("the record's digest is that of its texts", () => {
  const [output] = readTransaction(written).outputs;
  const record = {
    u: "https://example.com/",
    c: "Привет",
    m: "first line",
    t: ["one", "two"],
    i: ["https://example.com/a.png"],
    l: "ru",
  };
  expect(checkRecord(output, record, "share", 1)).toBe("share");
  expect(() => checkRecord(output, { ...record, c: "привет" }, "share", 1)).toThrow(Refusal);
});

test("a lock opens with its secret and the receiver's key", () => {
  const lock = [
    "76 63 a8 20 41ef4bb0b23661e66301aac36066912dac037827b4ae63a7b1165a5aa93ed4eb 88", // hash of the secret
    "76 a9 14 79b000887626b294a914501a4cd226b58b235983", // Ann's key
    "67 03 80bb0e b1 75", // or, from height 965504 on,
    "76 a9 14 ebc0ee0b2ab9e8277a600c251475e22a3241a1c1", // Bert's
    "68 88 ac",
  ];
  const opening = [
    ...post.slice(0, 2),
    "01", // one input
    ...post.slice(4, 5),
    "00000000",
    "77", // script of 119 bytes
    "48 3045022100cdb579904251f9aa016fc4e28c771bc6cf3ec10d2ca9dfa07a1b23ab49b79687" +
      "0220372b336d1e999ee8cc57a20e9ee51a7b48693bdf0f5e8e22fa86b6a132ff728d 01",
    "21 031b84c5567b126440995d3ed5aaba0565d71e1834604819ff9c17f5e9d5dd078f",
    "0b 6f70656e20736573616d65", // "open sesame"
    "ffffffff",
    "01", // one output
    "8813000000000000", // 5000 units
    "19 76a914 79b000887626b294a914501a4cd226b58b235983 88ac",
    "00000000",
  ];
  const script = bytes(compact(lock));
  const opens = (fields: readonly string[]) => maySpend(readTransaction(compact(fields)), 0, { value: 5001, script });
  const otherSecret = opening.map((field) => (field.startsWith("0b") ? "0b 6f70656e20736573616d66" : field));
  expect([opens(opening), opens(otherSecret)]).toEqual([true, false]);
  expect([typeOf(script), typeOf(bytes(compact(lock).replace("b175", "b176")))]).toEqual(["htlc", "nonstandard"]);
});

test("takes the signature that the published example of a wallet's payment has", () => {
  const examples = JSON.parse(readFileSync("tests/vectors/bip143.json", "utf8")) as readonly Example[];
  const { version, lockTime, inputs, outputs, signed } = examples.find(({ name }) => name === "P2SH-P2WPKH") as Example;
  const { amount, publicKey, signature } = signed[0] as Example["signed"][number];
  const transaction = {
    version,
    lockTime,
    time: 0,
    inputs: inputs.map(({ hash, index, sequence }) => ({
      txid: hex(bytes(hash).toReversed()),
      vout: index,
      sequence,
      script: bytes("16 0014 79091972186c449eb1ded22b78e40d009bdf0089"),
      witness: [bytes(signature), bytes(publicKey)],
    })),
    outputs: outputs.map((output) => ({ value: output.amount, script: bytes(output.script) })),
  };
  const script = bytes("a914 4733f37cf4db86fbc2efed2500b4f4e49f312023 87");
  expect(maySpend(transaction, 0, { value: amount, script })).toBe(true);
});

interface Example {
  readonly name: string;
  readonly version: number;
  readonly lockTime: number;
  readonly inputs: readonly { readonly hash: string; readonly index: number; readonly sequence: number }[];
  readonly outputs: readonly { readonly amount: number; readonly script: string }[];
  readonly signed: readonly { readonly amount: number; readonly publicKey: string; readonly signature: string }[];
}

const start = compact(post.slice(0, 2));
test.each([
  ["empty", ""],
  ["not in hex", "zz"],
  ["followed by a byte", `${written}00`],
  ["with a count in more bytes than it needs", bare.replace(`${start}02`, `${start}fd0200`)],
  ["with more inputs than bytes", `${start}feffffffff`],
  ["with a place for witnesses but none in it", compact([...post.slice(0, 21), "00", "00", ...post.slice(25)])],
  ["with more units than there are", bare.replace("15cd5b0700000000", "ffffffffffffffff")],
  ["of a hundred megabytes", "00".repeat(100_000_000)],
])("a text %s is no transaction", (_, text) => {
  expect(() => readTransaction(text)).toThrow(expect.objectContaining({ code: -22 }));
});

test("what is cut off is no transaction, wherever it ends", () => {
  for (let end = 0; end < written.length; end += 1)
    expect(() => readTransaction(written.slice(0, end))).toThrow(expect.objectContaining({ code: -22 }));
});
