/**
 * Secret phrases of BIP-39: entropy as words, and the seed of the account's keys. Phrases are taken as they stand; whoever
 * reads them from a field trims and lower-cases them first.
 */
import { pbkdf2 } from "@noble/hashes/pbkdf2.js";
import { sha512 } from "@noble/hashes/sha2.js";
import { bytesToHex, hexToBytes, randomBytes } from "@noble/hashes/utils.js";
import { wordlist as english } from "@scure/bip39/wordlists/english.js";
import { sha256 } from "./crypto";
import { russian } from "./russian-words";

/** 2048 words; the position of a word is its value of 11 bits. */
export type Wordlist = readonly string[];

/** Pages whose code never names this record don't load the Russian words. */
export const wordlists: Readonly<Record<string, Wordlist>> = { russian, english, EN: english };

/** In Japanese phrases wide blanks stand between the words. */
const FIRST_JAPANESE_WORD = "あいこくしん";

let defaultWordlist: Wordlist = english;

export function setDefaultWordlist(language: string): void {
  const wordlist = Object.hasOwn(wordlists, language) ? wordlists[language] : undefined;
  if (!wordlist) throw new Error(`Could not find wordlist for language "${language}"`);
  defaultWordlist = wordlist;
}

export function getDefaultWordlist(): string {
  return defaultWordlist === russian ? "russian" : "english";
}

/** A new phrase of 12 words; 256 bits give 24. */
export function generateMnemonic(
  strength = 128,
  rng: (size: number) => Uint8Array = randomBytes,
  wordlist = defaultWordlist,
): string {
  const size = (strength || 128) / 8;
  if (!isEntropySize(size)) throw new TypeError("Invalid entropy");
  return entropyToMnemonic(rng(size), wordlist);
}

export function entropyToMnemonic(entropy: Uint8Array | string, wordlist = defaultWordlist): string {
  const bytes = typeof entropy === "string" ? hexToBytes(entropy) : entropy;
  if (!isEntropySize(bytes.length)) throw new TypeError("Invalid entropy");
  const bits = bitsOf(bytes) + checksumOf(bytes);
  const words = groups(bits, 11).map((group) => wordlist[Number.parseInt(group, 2)]);
  return words.join(wordlist[0] === FIRST_JAPANESE_WORD ? "\u3000" : " ");
}

/** The entropy in hexadecimal. */
export function mnemonicToEntropy(mnemonic: string | undefined, wordlist = defaultWordlist): string {
  const words = normalize(mnemonic).split(" ");
  if (words.length % 3 !== 0) throw new Error("Invalid mnemonic");
  const positions = new Map(wordlist.map((word, position) => [word, position]));
  const bits = words.map((word) => {
    const position = positions.get(word);
    if (position === undefined) throw new Error("Invalid mnemonic");
    return position.toString(2).padStart(11, "0");
  });
  const all = bits.join("");
  const size = Math.floor(all.length / 33) * 32;
  if (!isEntropySize(size / 8)) throw new Error("Invalid entropy");
  const entropy = Uint8Array.from(groups(all.slice(0, size), 8), (group) => Number.parseInt(group, 2));
  if (all.slice(size) !== checksumOf(entropy)) throw new Error("Invalid mnemonic checksum");
  return bytesToHex(entropy);
}

export function validateMnemonic(mnemonic: string | undefined, wordlist = defaultWordlist): boolean {
  try {
    mnemonicToEntropy(mnemonic, wordlist);
    return true;
  } catch {
    return false;
  }
}

/** The first word that no phrase has, for whoever has mistyped it. Capitals don't matter; one or two words are no phrase. */
export function unknownWord(mnemonic: string, wordlist = defaultWordlist): string | undefined {
  const words = normalize(mnemonic).split(" ");
  return words.length > 2 ? words.find((word) => !wordlist.includes(word.toLowerCase())) : undefined;
}

/** Checks a phrase against the word list that has all of its first five words. */
export function validateMnemonickWithLangDetection(mnemonic: string): boolean {
  const first = mnemonic.split(" ", 5);
  const wordlist = Object.values(wordlists).findLast((list) => first.every((word) => list.includes(word)));
  return validateMnemonic(mnemonic, wordlist);
}

/** Any text gives a seed: check the phrase first. */
export function mnemonicToSeedSync(mnemonic: string | undefined, password?: string): Uint8Array {
  return pbkdf2(sha512, normalize(mnemonic), saltOf(password), { c: 2048, dkLen: 64 });
}

/** The same as `mnemonicToSeedSync`, computed beside the page's own thread. */
export async function mnemonicToSeed(mnemonic: string | undefined, password?: string): Promise<Uint8Array> {
  const bytes = new TextEncoder().encode(normalize(mnemonic));
  const key = await crypto.subtle.importKey("raw", bytes, "PBKDF2", false, ["deriveBits"]);
  const salt = new TextEncoder().encode(saltOf(password));
  const seed = await crypto.subtle.deriveBits({ name: "PBKDF2", hash: "SHA-512", salt, iterations: 2048 }, key, 512);
  return new Uint8Array(seed);
}

function saltOf(password?: string): string {
  return `mnemonic${normalize(password)}`;
}

function normalize(text = ""): string {
  return text.normalize("NFKD");
}

function isEntropySize(bytes: number): boolean {
  return bytes >= 16 && bytes <= 32 && bytes % 4 === 0;
}

/** One bit for every 32 of the entropy. */
function checksumOf(entropy: Uint8Array): string {
  return bitsOf(sha256(entropy)).slice(0, entropy.length / 4);
}

function bitsOf(bytes: Uint8Array): string {
  return Array.from(bytes, (byte) => byte.toString(2).padStart(8, "0")).join("");
}

function groups(bits: string, size: number): string[] {
  return Array.from({ length: bits.length / size }, (_, index) => bits.slice(index * size, (index + 1) * size));
}
