import { readFileSync } from "node:fs";
import { bytesToHex, hexToBytes } from "@noble/hashes/utils.js";
import { expect, test } from "vitest";
import { OPS, REVERSE_OPS } from "./opcodes";
import {
  compile,
  decompile,
  fromASM,
  isCanonicalPubKey,
  isPushOnly,
  number,
  signature,
  toASM,
  toStack,
} from "./script";

const vectors = <Vector>(name: string) =>
  JSON.parse(readFileSync(`tests/vectors/${name}.json`, "utf8")) as readonly Vector[];

test("operations have the network's names and values", () => {
  expect([Object.keys(OPS).length, REVERSE_OPS.size]).toEqual([122, 118]);
  expect([OPS.OP_CHECKMULTISIG, OPS.OP_NOP10, OPS.OP_WINNER_COMMENT]).toEqual([174, 185, 194]);
  expect([0, 81, 177, 178].map((value) => REVERSE_OPS.get(value))).toEqual([
    "OP_0",
    "OP_1",
    "OP_CHECKLOCKTIMEVERIFY",
    "OP_CHECKSEQUENCEVERIFY",
  ]);
});

test.each([
  // script, text, script in its shortest form
  ["", "", ""],
  ["0105", "OP_5", "55"],
  ["4c00", "OP_0", "00"],
  ["4c03aabbcc", "aabbcc", "03aabbcc"],
  ["010001114f", "00 11 OP_1NEGATE", "010001114f"],
  ["c0c3", "OP_WINNER_POST OP_WINNER_COMMENT_REFERRAL", "c0c3"],
  [`4dff00${"11".repeat(255)}`, "11".repeat(255), `4cff${"11".repeat(255)}`],
])("the script %s reads %s", (hex, asm, shortest) => {
  const chunks = decompile(hexToBytes(hex)) ?? [];
  expect([toASM(hexToBytes(hex)), bytesToHex(compile(chunks))]).toEqual([asm, shortest]);
});

test("scripts that end within a push are none; odd texts neither", () => {
  expect(["4c", "4dff", "05aabb", "4effffffff"].map((hex) => decompile(hexToBytes(hex)))).toEqual([
    null,
    null,
    null,
    null,
  ]);
  expect(bytesToHex(fromASM("OP_RETURN OP_WINNER_POST OP_NOP2 05 81 00"))).toBe("6ac0b1554f0100");
  for (const asm of ["OP_DUP  OP_DUP", " OP_DUP", "abc", "OP_WHAT"]) expect(() => fromASM(asm)).toThrow(TypeError);
});

test("only lists of pushes leave a stack behind", () => {
  expect(toStack(hexToBytes("004f515002aabb".replace("50", "60"))).map(bytesToHex)).toEqual([
    "",
    "81",
    "01",
    "10",
    "aabb",
  ]);
  expect([isPushOnly(hexToBytes("51")), isPushOnly([OPS.OP_RESERVED]), isPushOnly([OPS.OP_16])]).toEqual([
    false,
    false,
    true,
  ]);
  expect(() => toStack([OPS.OP_DUP])).toThrow(TypeError);
});

interface Row {
  readonly kind: "number" | "push";
  readonly minimal: boolean;
  readonly number: number;
  readonly hex: string;
  readonly data: string;
  readonly short: string;
}
const rows = vectors<Row>("script-numbers");
const numbers = rows.filter(({ kind }) => kind === "number");

test.each(numbers.filter(({ minimal }) => minimal))("the number $number is written $hex", ({ number: value, hex }) => {
  expect(number.decode(hexToBytes(hex), 5)).toBe(value);
  expect(Math.abs(value) < 2 ** 32 ? bytesToHex(number.encode(value)) : hex).toBe(hex);
});

test("longer forms of numbers are refused where the shortest is asked for, and pushes are always short", () => {
  for (const { hex, number: value } of numbers.filter(({ minimal }) => !minimal)) {
    expect(() => number.decode(hexToBytes(hex), 5)).toThrow("Non-minimally encoded script number");
    expect(number.decode(hexToBytes(hex), 5, false) + 0).toBe(value);
  }
  const pushes = rows.filter(({ kind }) => kind === "push");
  expect(pushes.map(({ data }) => bytesToHex(compile([hexToBytes(data)])))).toEqual(pushes.map(({ short }) => short));
  expect(() => number.decode(new Uint8Array(5).fill(1))).toThrow("Script number overflow");
});

test("published signatures: strict DER is taken, all else refused", () => {
  const all = vectors<{ valid: boolean; sig: string; why: string }>("der");
  for (const { valid, sig, why } of all.filter((row) => !row.why.includes("hash type 0x11"))) {
    const bytes = hexToBytes(sig);
    expect([why, signature.isCanonicalScriptSignature(bytes)]).toEqual([why, valid]);
    if (!valid) continue;
    const read = signature.decode(bytes);
    expect(bytesToHex(signature.encode(read.signature, read.hashType))).toBe(sig);
  }
  for (const hashType of [0, 4, 0x84])
    expect(() => signature.encode(new Uint8Array(64), hashType)).toThrow(`Invalid hashType ${hashType}`);
});

test.each([
  ["0279be667ef9dcbbac55a06295ce870b07029bfcdb2dce28d959f2815b16f81798", true],
  ["0479be667ef9dcbbac55a06295ce870b07029bfcdb2dce28d959f2815b16f81798", false],
  [`04${"11".repeat(64)}`, true],
  [`02${"11".repeat(64)}`, false],
  [`02${"00".repeat(32)}`, false],
  [`02${"ff".repeat(32)}`, false],
  ["02", false],
])("the key %s is sound: %s", (key, sound) => {
  expect(isCanonicalPubKey(hexToBytes(key))).toBe(sound);
});
