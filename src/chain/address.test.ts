import { bytesToHex, hexToBytes } from "@noble/hashes/utils.js";
import { afterEach, describe, expect, test } from "vitest";
import plain from "../../tests/vectors/base58-keys.json";
import vectors from "../../tests/vectors/bip173.json";
import { fromBase58Check, fromBech32, fromOutputScript, toBase58Check, toBech32, toOutputScript } from "./address";
import { fromBase58, fromSeed } from "./bip32";
import { hash160 } from "./crypto";
import { ECPair } from "./ecpair";
import { activeNetwork, useNetwork } from "./networks";

const key = ECPair.fromPrivateKey(new Uint8Array(32).fill(1));
const keyHash = hash160(key.publicKey);
const keyScript = hexToBytes(`76a914${bytesToHex(keyHash)}88ac`);

afterEach(() => useNetwork(false));

describe("published addresses", () => {
  test.each(plain.filter(({ kind }) => kind === "address"))("$text", ({ text, version = 0, hash = "", script }) => {
    const network = {
      ...activeNetwork(),
      ...([0, 111].includes(version) ? { pubKeyHash: version } : { scriptHash: version }),
    };
    const read = fromBase58Check(text);
    expect([read.version, bytesToHex(read.hash)]).toEqual([version, hash]);
    expect(toBase58Check(read.hash, version)).toBe(text);
    expect(bytesToHex(toOutputScript(text, network))).toBe(script);
    expect(fromOutputScript(hexToBytes(script ?? ""), network)).toBe(text);
  });

  const witness = vectors.filter(({ kind, version }) => kind === "address" && (version === 0 || version === null));
  const networkOf = (text: string) => ({ ...activeNetwork(), bech32: text.toLowerCase().split("1")[0] ?? "" });

  test.each(witness.filter(({ valid }) => valid))("$text", ({ text, script = "" }) => {
    expect(bytesToHex(toOutputScript(text, networkOf(text)))).toBe(script);
    expect(fromOutputScript(hexToBytes(script), networkOf(text))).toBe(text.toLowerCase());
    const { data, version, prefix } = fromBech32(text);
    expect(toBech32(data, version, prefix)).toBe(text.toLowerCase());
  });

  test.each(witness.filter(({ valid }) => !valid))("refused: $why", ({ text, why }) => {
    const wrongPrefix = why === "Invalid human-readable part";
    expect(() => toOutputScript(text, wrongPrefix ? activeNetwork() : networkOf(text))).toThrow(
      wrongPrefix ? `${text} has an invalid prefix` : `${text} has no matching Script`,
    );
  });
});

test("addresses tell their network", () => {
  const kinds = () =>
    [activeNetwork().pubKeyHash, activeNetwork().scriptHash].map((kind) => toBase58Check(keyHash, kind));
  const main = kinds();
  useNetwork(true);
  const [address = "", nested = ""] = kinds();
  useNetwork(false);
  expect([...main, address, nested].map((text) => text.length)).toEqual([34, 34, 34, 34]);
  expect([...main, address, nested].map((text) => text[0]).join("")).toBe("PZTY");
  expect(fromBase58Check(address).hash).toEqual(keyHash);
  expect(() => toOutputScript(address)).toThrow(`${address} has no matching Script`);
  expect(fromOutputScript(keyScript)).toBe(main[0]);
});

test.each([
  ["a private key", key.toWIF(), /is too long$/],
  ["nothing", "", /./],
  ["a letter outside the alphabet", "0OIl", /./],
  ["a text without end", "z".repeat(1_000_000), /./],
])("%s is no address", (_, text, message) => {
  expect(() => fromBase58Check(text)).toThrow(message);
  expect(() => toOutputScript(text)).toThrow("has no matching Script");
});

test("witness addresses of later versions and other lengths have no script", () => {
  for (const [data, version] of [[keyHash, 1] as const, [keyHash.slice(1), 0] as const])
    expect(() => toOutputScript(toBech32(data, version, "bc"))).toThrow("has no matching Script");
});

test.each([
  ["6a0568656c6c6f", "OP_RETURN 68656c6c6f"],
  [`${bytesToHex(keyScript)}51`, "OP_CHECKSIG OP_1"],
  ["", ""],
])("the script %s has no address", (script, asm) => {
  expect(() => fromOutputScript(hexToBytes(script))).toThrow(`${asm} has no matching Address`);
});

test("hashes and versions of another size are refused", () => {
  expect(() => toBase58Check(keyHash.slice(1), 0)).toThrow(TypeError);
  for (const version of [-1, 256, 0.5]) expect(() => toBase58Check(keyHash, version)).toThrow(TypeError);
});

test("a mistyped text is never read as another", () => {
  const texts = [
    { text: toBase58Check(keyHash, activeNetwork().pubKeyHash), read: toOutputScript },
    { text: toBech32(keyHash, 0, "bc"), read: toOutputScript },
    { text: key.toWIF(), read: ECPair.fromWIF },
    { text: fromSeed(keyHash).toBase58(), read: fromBase58 },
  ];
  // Numbers that are the same in every run
  let state = 1;
  const below = (limit: number) => (state = (state * 48_271) % 0x7fffffff) % limit;
  const misread: string[] = [];
  for (let round = 0; round < 2000; round++)
    for (const { text, read } of texts) {
      const [at, end] = [below(text.length), below(text.length)];
      const typed = [text.slice(0, at), text.slice(end, end + below(4)), text.slice(at + below(3))].join("");
      if (typed !== text && reads(() => read(typed))) misread.push(typed);
    }
  expect(misread).toEqual([]);
});

function reads(action: () => unknown): boolean {
  try {
    action();
    return true;
  } catch {
    return false;
  }
}
