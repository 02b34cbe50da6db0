import { bytesToHex, hexToBytes } from "@noble/hashes/utils.js";
import { afterEach, describe, expect, test } from "vitest";
import vectors from "../../tests/vectors/bip32.json";
import * as bip32 from "./bip32";
import { base58check } from "./crypto";
import { ECPair } from "./ecpair";
import { activeNetwork, useNetwork } from "./networks";

/** The version words that the published keys have. */
const published = { ...activeNetwork(), bip32: { public: 0x0488b21e, private: 0x0488ade4 } };
const seed = hexToBytes("000102030405060708090a0b0c0d0e0f");
const master = bip32.fromSeed(seed);

afterEach(() => useNetwork(false));

describe("published vectors", () => {
  test.each(vectors.filter(({ valid }) => valid))("$vector: $path", ({ seed: from, path = "", pub = "", prv = "" }) => {
    const root = bip32.fromSeed(hexToBytes(from ?? ""), published);
    const node = path === "m" ? root : root.derivePath(path);
    expect(node.toBase58()).toBe(prv);
    expect(node.neutered().toBase58()).toBe(pub);
    expect(bip32.fromBase58(prv, published).toBase58()).toBe(prv);
    expect(bip32.fromBase58(pub, published).toBase58()).toBe(pub);
  });

  const REFUSALS: Readonly<Record<string, string>> = {
    "pubkey version / prvkey mismatch": "Point is not on the curve",
    "prvkey version / pubkey mismatch": "Invalid private key",
    "invalid pubkey prefix 04": "Point is not on the curve",
    "invalid prvkey prefix 04": "Invalid private key",
    "invalid pubkey prefix 01": "Point is not on the curve",
    "invalid prvkey prefix 01": "Invalid private key",
    "zero depth with non-zero parent fingerprint": "Invalid parent fingerprint",
    "zero depth with non-zero index": "Invalid index",
    "unknown extended key version": "Invalid network version",
    "private key 0 not in 1..n-1": "Private key not in range [1, n)",
    "private key n not in 1..n-1": "Private key not in range [1, n)",
    "invalid checksum": "Invalid checksum",
  };

  test.each(vectors.filter(({ valid }) => !valid))("refused: $why", ({ key = "", why = "" }) => {
    expect(() => bip32.fromBase58(key, published)).toThrow(REFUSALS[why] ?? "Point is not on the curve");
  });
});

test("children of a public node are the public halves of the private node's", () => {
  const open = master.neutered();
  for (const path of ["5", "5/2147483647/0"])
    expect(open.derivePath(path).toBase58()).toBe(master.derivePath(path).neutered().toBase58());
  expect(open.isNeutered()).toBe(true);
  expect(() => open.derive(0x80000000)).toThrow(new TypeError("Missing private key for hardened child key"));
  expect(() => open.toWIF()).toThrow(new TypeError("Missing private key"));
  expect(() => open.sign(seed)).toThrow("Missing private key");
});

test("paths start at the master or at the node itself", () => {
  const child = master.derivePath("m/0'");
  expect(child.toBase58()).toBe(master.deriveHardened(0).toBase58());
  expect(child.toBase58()).toBe(master.derive(0x80000000).toBase58());
  expect(child.derivePath("0'/1").toBase58()).toBe(master.derivePath("0'/0'/1").toBase58());
  expect(() => child.derivePath("m/0'")).toThrow(new TypeError("Expected master, got child"));
  const paths = ["m", "", "m/", "0/", "M/0", "m//0", " m/0", "0h", "0''", "-1", "1.5", "2147483648'", "4294967296"];
  expect(paths.filter((path) => !refuses(() => master.derivePath(path)))).toEqual([]);
  for (const index of [-1, 0.5, Number.NaN, 0x80000000]) expect(() => master.deriveHardened(index)).toThrow(TypeError);
});

function refuses(action: () => unknown): boolean {
  try {
    action();
    return false;
  } catch (error) {
    return error instanceof TypeError;
  }
}

test("seeds have 16 to 64 bytes", () => {
  expect(() => bip32.fromSeed(new Uint8Array(15))).toThrow(new TypeError("Seed should be at least 128 bits"));
  expect(() => bip32.fromSeed(new Uint8Array(65))).toThrow(new TypeError("Seed should be at most 512 bits"));
  for (const size of [16, 32, 64])
    expect(bip32.fromSeed(new Uint8Array(size))).toMatchObject({ depth: 0, index: 0, parentFingerprint: 0 });
});

test("keys of nodes belong to this page's network", () => {
  expect(master.toBase58()).toMatch(/^tprv.{107}$/);
  expect(master.neutered().toBase58()).toMatch(/^tpub.{107}$/);
  const accountKey = master.derivePath("m/44'/0'/0'/0'");
  expect(ECPair.fromWIF(accountKey.toWIF()).publicKey).toEqual(accountKey.publicKey);
  useNetwork(true);
  expect(() => ECPair.fromWIF(accountKey.toWIF())).toThrow("Invalid network version");
  expect(base58check.decode(bip32.fromBase58(accountKey.toBase58()).toWIF())[0]).toBe(0x1e);
});

test("networks need version numbers that fit", () => {
  const network = activeNetwork();
  for (const broken of [{ wif: 256 }, { bip32: { public: -1, private: 0 } }])
    expect(() => bip32.fromSeed(seed, { ...network, ...broken })).toThrow(new TypeError("Expected a network"));
});

test("nodes are made from their parts", () => {
  const { privateKey = seed, publicKey, chainCode } = master;
  expect(bip32.fromPrivateKey(privateKey, chainCode).toBase58()).toBe(master.toBase58());
  expect(bip32.fromPublicKey(publicKey, chainCode).toBase58()).toBe(master.neutered().toBase58());
  expect(bytesToHex(master.fingerprint)).toBe("3442193e");
  expect(master.derive(1).parentFingerprint).toBe(0x3442193e);
  expect(() => bip32.fromPrivateKey(privateKey, chainCode.slice(1))).toThrow(TypeError);
  const long = ECPair.fromPrivateKey(privateKey, { compressed: false }).publicKey;
  expect(() => bip32.fromPublicKey(long, chainCode)).toThrow(TypeError);
  expect(() => bip32.fromBase58(base58check.encode(new Uint8Array(77)))).toThrow(
    new TypeError("Invalid buffer length"),
  );
});

test("a key below 255 others has no text", () => {
  const path = Array.from({ length: 255 }, () => "0").join("/");
  const deepest = bip32.fromSeed(seed).neutered().derivePath(path);
  expect(bip32.fromBase58(deepest.toBase58()).depth).toBe(255);
  expect(() => deepest.derive(0).toBase58()).toThrow(TypeError);
});

test("nodes sign, with a low r when set", () => {
  const node = master.derive(0);
  node.lowR = true;
  for (let index = 0; index < 10; index++) {
    const hash = new Uint8Array(32).fill(index);
    const signature = node.sign(hash);
    expect(signature[0]).toBeLessThan(0x80);
    expect(node.verify(hash, signature)).toBe(true);
    expect(node.verify(hash, node.sign(hash, false))).toBe(true);
  }
  expect(node.neutered().lowR).toBe(false);
});
