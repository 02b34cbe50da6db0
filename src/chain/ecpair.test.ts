import { secp256k1 } from "@noble/curves/secp256k1.js";
import { bytesToHex, hexToBytes } from "@noble/hashes/utils.js";
import { afterEach, describe, expect, test } from "vitest";
import texts from "../../tests/vectors/base58-keys.json";
import signatures from "../../tests/vectors/rfc6979.json";
import { base58check } from "./crypto";
import { ECPair } from "./ecpair";
import { activeNetwork, useNetwork } from "./networks";

const one = hexToBytes("01".padStart(64, "0"));
const order = hexToBytes("fffffffffffffffffffffffffffffffebaaedce6af48a03bbfd25e8cd0364141");
const hash = new Uint8Array(32).fill(7);
const bytes = (hex: string | undefined) => hexToBytes(hex ?? "");

afterEach(() => useNetwork(false));

describe("signatures", () => {
  test.each(signatures.filter(({ kind }) => kind === "sign"))("$hash signed by $privateKey", (row) => {
    const pair = ECPair.fromPrivateKey(bytes(row.privateKey));
    const signature = pair.sign(bytes(row.hash));
    expect(bytesToHex(signature)).toBe(`${row.r}${row.s}`);
    expect(pair.verify(bytes(row.hash), signature)).toBe(true);
  });

  test("are verified as the standard says, with either value of s", () => {
    const read = signatures.flatMap((row) => {
      try {
        return { ...row, signature: secp256k1.Signature.fromBytes(bytes(row.sig), "der").toBytes("compact") };
      } catch {
        return [];
      }
    });
    expect(read.length).toBeGreaterThan(100);
    for (const { publicKey, signature, why, valid, hash: signed } of read)
      expect([why, ECPair.fromPublicKey(bytes(publicKey)).verify(bytes(signed), signature)]).toEqual([
        why,
        valid === true || why?.includes("malleability"),
      ]);
  });

  test("with r or s out of range are refused", () => {
    const pair = ECPair.fromPrivateKey(one);
    const good = pair.sign(hash);
    for (const [at, number] of [0, 32].flatMap((start) =>
      [order, new Uint8Array(32)].map((n) => [start, n] as const),
    )) {
      const broken = good.slice();
      broken.set(number, at);
      expect(pair.verify(hash, broken)).toBe(false);
    }
  });

  test("have a low r on request", () => {
    const pair = ECPair.fromPrivateKey(one);
    const hashes = Array.from({ length: 20 }, (_, index) => new Uint8Array(32).fill(index));
    expect(hashes.some((each) => (pair.sign(each)[0] ?? 0) > 0x7f)).toBe(true);
    pair.lowR = true;
    for (const each of hashes) {
      const signature = pair.sign(each);
      expect(signature[0]).toBeLessThan(0x80);
      expect(signature).toEqual(pair.sign(each, true));
      expect(pair.verify(each, signature)).toBe(true);
    }
  });

  test("need a hash of 32 bytes", () => {
    const pair = ECPair.fromPrivateKey(one);
    expect(() => pair.sign(new Uint8Array(31))).toThrow(TypeError);
    expect(() => pair.verify(new Uint8Array(33), new Uint8Array(64))).toThrow(TypeError);
  });
});

describe("keys as text", () => {
  const wif = (version = 0) => ({ ...activeNetwork(), wif: version });

  test.each(texts.filter(({ kind }) => kind === "key"))("$text", ({ text, version, privateKey, compressed }) => {
    const pair = ECPair.fromWIF(text, wif(version));
    expect([bytesToHex(pair.privateKey ?? one), pair.compressed]).toEqual([privateKey, compressed]);
    expect(pair.publicKey).toHaveLength(compressed ? 33 : 65);
    expect(pair.toWIF()).toBe(text);
  });

  test("with a fault are refused", () => {
    const broken = texts.filter(({ valid, why }) => !valid && why !== "version");
    expect(broken.length).toBeGreaterThan(30);
    for (const { text, version, why } of broken)
      expect(() => ECPair.fromWIF(text, wif(version))).toThrow(
        { length: "Invalid WIF length", flag: "Invalid compression flag", checksum: "Invalid checksum" }[why ?? ""],
      );
  });

  test("belong to a network", () => {
    const main = activeNetwork();
    const text = ECPair.fromPrivateKey(one).toWIF();
    useNetwork(true);
    const other = activeNetwork();
    expect(() => ECPair.fromWIF(text)).toThrow("Invalid network version");
    expect(() => ECPair.fromWIF(text, [other])).toThrow("Unknown network version");
    const twin = { ...main };
    expect(ECPair.fromWIF(text, [main, twin, other]).network).toBe(twin);
    expect(ECPair.fromPrivateKey(one).toWIF()).toMatch(/^5.{51}$/);
    expect(ECPair.fromPrivateKey(one, { compressed: false, network: main }).toWIF()).toMatch(/^2.{50}$/);
    expect(base58check.decode(text)[0]).toBe(0x21);
  });
});

describe("a pair", () => {
  test("has a private key from 1 to the last below the order", () => {
    const last = order.slice();
    last[31] = 0x40;
    expect(ECPair.fromPrivateKey(last).privateKey).toEqual(last);
    for (const key of [order, new Uint8Array(32)])
      expect(() => ECPair.fromPrivateKey(key)).toThrow(new TypeError("Private key not in range [1, n)"));
    expect(() => ECPair.fromPrivateKey(new Uint8Array(31).fill(1))).toThrow(TypeError);
  });

  test("made from a public key holds it compressed and can't sign", () => {
    const long = ECPair.fromPrivateKey(one, { compressed: false }).publicKey;
    const pair = ECPair.fromPublicKey(long);
    expect(pair.publicKey).toEqual(ECPair.fromPrivateKey(one).publicKey);
    expect(ECPair.fromPublicKey(pair.publicKey, { compressed: false }).publicKey).toEqual(long);
    expect(() => pair.sign(hash)).toThrow("Missing private key");
    expect(() => pair.toWIF()).toThrow("Missing private key");
    long[64] = (long[64] ?? 0) ^ 1;
    for (const broken of [long, long.slice(0, 33), new Uint8Array()])
      expect(() => ECPair.fromPublicKey(broken)).toThrow(TypeError);
  });

  test("made at random draws until the number is a key", () => {
    const draws = [new Uint8Array(32), order, one];
    expect(ECPair.makeRandom({ rng: () => draws.shift() ?? one }).privateKey).toEqual(one);
    expect(ECPair.makeRandom().privateKey).not.toEqual(ECPair.makeRandom().privateKey);
    expect(() => ECPair.makeRandom({ rng: () => new Uint8Array(16) })).toThrow(TypeError);
  });

  test("keeps its private key out of JSON", () => {
    expect(JSON.stringify(ECPair.fromPrivateKey(one))).not.toMatch(/privateKey/i);
  });
});
