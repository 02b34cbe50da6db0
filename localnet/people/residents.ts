/** Gives everybody of the seeded world a key and an address. */
import { pbkdf2Sync } from "node:crypto";
import { secp256k1 } from "@noble/curves/secp256k1.js";
import { sha256 } from "@noble/hashes/sha2.js";
import { utf8ToBytes } from "@noble/hashes/utils.js";
import { HDKey } from "@scure/bip32";
import { entropyToMnemonic } from "@scure/bip39";
import { wordlist } from "@scure/bip39/wordlists/english.js";
import { addressOfKey } from "../chain/scripts";
import type { Person } from "../contract";
import { TIRED } from "./latecomers";

const { Point } = secp256k1;
const PATH = "m/44'/0'/0'/0'";
/** People to sign in as. Their phrases outlive every change of seed. */
const SIGN_IN: ReadonlySet<string> = new Set(["Nora Vance", "Дмитрий Солнцев", "Wren Okafor", TIRED]);

/** Keys of one world. They are neighbours, since adding on the curve takes a fraction of the time of multiplying. */
export class Residents {
  #key: bigint;
  #point: InstanceType<typeof Point>;

  constructor(seed: string) {
    this.#key = Point.Fn.create(BigInt(`0x${Buffer.from(sha256(utf8ToBytes(seed))).toString("hex")}`));
    this.#point = Point.BASE.multiply(this.#key);
  }

  add(name: string, language: string): Person {
    if (SIGN_IN.has(name)) return withPhrase(name, language);
    this.#key = Point.Fn.create(this.#key + 1n);
    this.#point = this.#point.add(Point.BASE);
    return {
      name,
      address: addressOfKey(this.#point.toBytes(true)),
      privateKey: Point.Fn.toBytes(this.#key),
      language,
    };
  }
}

function withPhrase(name: string, language: string): Person {
  const phrase = entropyToMnemonic(sha256(utf8ToBytes(name)).slice(0, 16), wordlist);
  // The seed of the phrase without a password, many times faster than the library makes it
  const seed = pbkdf2Sync(phrase, "mnemonic", 2048, 64, "sha512");
  const { privateKey, publicKey } = HDKey.fromMasterSeed(seed).derive(PATH);
  if (!privateKey || !publicKey) throw new Error("A master seed gives both keys");
  return { name, address: addressOfKey(publicKey), phrase, privateKey, language };
}
