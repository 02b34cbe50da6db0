import { bytesToHex, hexToBytes } from "@noble/hashes/utils.js";
import { expect, test } from "vitest";
import { hash160, hash256, ripemd160, sha1, sha256 } from "./crypto";

test.each([
  [sha1, "a9993e364706816aba3e25717850c26c9cd0d89d"],
  [sha256, "ba7816bf8f01cfea414140de5dae2223b00361a396177a9cb410ff61f20015ad"],
  [ripemd160, "8eb208f7e05d987a9b044a8e98c6b087f15a0bfc"],
  [hash160, "bb1be98c142444d7a56aa3981c3942a978e4dc33"],
  [hash256, "4f8b42c22dd3729b519ba6f68d2da7cc5b2d606d05daed5ad5128cc03e6c6358"],
])("%o of abc", (hash, digest) => {
  expect(bytesToHex(hash("abc"))).toBe(digest);
  expect(bytesToHex(hash(hexToBytes("616263")))).toBe(digest);
  expect(hash("Привет")).toEqual(hash(new TextEncoder().encode("Привет")));
});
