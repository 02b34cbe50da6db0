/**
 * From a secret to keys and addresses: the account's own, those of its wallet, and those for private messages. Loaded only for people
 * who sign in.
 */
import { bytesToHex, hexToBytes, utf8ToBytes } from "@noble/hashes/utils.js";
import { hexEncode } from "../base/hex-text";
import { fromSeed } from "../chain/bip32";
import { mnemonicToSeed, mnemonicToSeedSync, validateMnemonic } from "../chain/bip39";
import { sha256 } from "../chain/crypto";
import { ECPair } from "../chain/ecpair";
import { payments } from "../chain/payments";
import { canEncrypt } from "./cryptography";

/** Proves to somebody else who asks, at what time, and for what purpose. */
export interface AddressSignature {
  readonly nonce: string;
  readonly signature: string;
  readonly pubkey: string;
  readonly address: string;
  readonly v: 1;
}

const CHAT_KEYS = 12;
const VALIDITY = 360;
/** Stands for no purpose in particular. */
export const USUAL_CONTEXT = "diduruvirerove";

/** Where the key of the wallet's nth address is derived. Number 0 of a phrase is the account's own key. */
export const path = (n: number): string => `m/44'/0'/0'/${n}'`;
export const path33 = (n: number): string => `m/33'/0'/0'/${n}'`;

/** Seeds and keys that took long to work out, for as long as the page lives or until somebody signs out. */
const seeds = new Map<string, Uint8Array>();
const mains = new Map<string, string>();

export function forgetKeys(): void {
  seeds.clear();
  mains.clear();
}

export async function keysFromMnemo(phrase = ""): Promise<ECPair> {
  const words = phrase.toLowerCase();
  const seed = seeds.get(words) ?? (canEncrypt() ? await mnemonicToSeed(words) : mnemonicToSeedSync(words));
  seeds.set(words, seed);
  return keysFromSeed(seed);
}

export function keysFromSeed(seed: Uint8Array): ECPair {
  const hex = bytesToHex(seed);
  const wif = mains.get(hex) ?? fromSeed(seed).derivePath(path(0)).toWIF();
  mains.set(hex, wif);
  return ECPair.fromWIF(wif);
}

/**
 * The keys for what people type when they sign in: a phrase exactly as it was given to them, or a private key as digits
 * or in WIF form.
 */
export async function keysOf(secret: string): Promise<ECPair | undefined> {
  return validateMnemonic(secret) ? keysFromMnemo(secret) : keysFromPrivate(secret);
}

/** The same, but a phrase may be typed with capitals. */
export async function keysPairFromPrivate(secret: string): Promise<ECPair | undefined> {
  const words = secret.toLowerCase();
  return validateMnemonic(words) ? keysFromMnemo(words) : keysFromPrivate(secret);
}

function keysFromPrivate(secret: string): ECPair | undefined {
  const readings = [() => ECPair.fromPrivateKey(hexToBytes(secret)), () => ECPair.fromWIF(secret)];
  for (const read of readings) {
    try {
      return read();
    } catch {
      // The secret has the other form, or none
    }
  }
  return undefined;
}

export function addressOf(publicKey: Uint8Array): string {
  return payments.p2pkh({ pubkey: publicKey }).address ?? "";
}

/** The key of a wallet address, which hangs off the account's private key. */
export function dumpKeys(n: number, privateKey: Uint8Array): ECPair {
  return ECPair.fromWIF(fromSeed(privateKey).derivePath(path(n)).toWIF());
}

export function walletAddress(n: number, privateKey: Uint8Array): string {
  const { publicKey } = dumpKeys(n, privateKey);
  return payments.p2sh({ redeem: payments.p2wpkh({ pubkey: publicKey }) }).address ?? "";
}

/** Twelve keys for private messages; the profile publishes their public halves in this order. */
export function cryptoKeys(privateKey: Uint8Array): { readonly pair: ECPair; readonly public: string }[] {
  const root = fromSeed(privateKey);
  return Array.from({ length: CHAT_KEYS }, (_, index) => {
    const pair = ECPair.fromWIF(root.derivePath(path33(index + 1)).toWIF());
    return { pair, public: bytesToHex(pair.publicKey) };
  });
}

export function sign(pair: ECPair, context = "", validity = 0, date = new Date()): AddressSignature {
  const parts = [
    `date=${date.toISOString()}`,
    `exp=${validity || VALIDITY}`,
    `s=${hexEncode(context || USUAL_CONTEXT)}`,
  ];
  const nonce = parts.join(",");
  return {
    nonce,
    signature: bytesToHex(pair.sign(sha256(utf8ToBytes(nonce)), false)),
    pubkey: bytesToHex(pair.publicKey),
    address: addressOf(pair.publicKey),
    v: 1,
  };
}
