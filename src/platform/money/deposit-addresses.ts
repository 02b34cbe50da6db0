/**
 * Whether a text is an address that a coin can be sent to, for all coins that the exchange desk takes. Its answers are shown to people who
 * pay there, so an error page must not pass. Every kind has its checksum.
 */
import { keccak_256 } from "@noble/hashes/sha3.js";
import { sha256 } from "@noble/hashes/sha2.js";
import { base32, base58, base58xrp, type Coder } from "@scure/base";
import { fromBase58Check } from "../../chain/address";
import { isCoinAddress } from "../../chain/coin-addresses";

type Check = (address: string) => boolean;

const token: Check = (address) => isCoinAddress("eth", address);
const bitcoin: Check = (address) => isCoinAddress("btc", address);

const CHECKS: Readonly<Record<string, Check>> = {
  BTC: bitcoin,
  ETH: token,
  USDT: token,
  BNB: token,
  UNI: token,
  DAI: token,
  BAT: token,
  DOGE: (address) => isCoinAddress("doge", address),
  LTC: (address) => isCoinAddress("ltc", address),
  DASH: (address) => isCoinAddress("dash", address),
  TRX: (address) => isCoinAddress("usdt|trc20", address),
  BSV: (address) => isPlain(address, [0]),
  BCH: (address) => isPlain(address, [0, 5]) || isCash(address),
  // Those of its present chain, and of the one before
  NEO: (address) => isPlain(address, [0x35, 0x17]),
  XRP: (address) => hashed(base58xrp, address, 25)?.[0] === 0,
  ZEC: (address) => {
    const [first, second = 0] = hashed(base58, address, 26) ?? [];
    return first === 0x1c && [0xb8, 0xbd].includes(second);
  },
  XLM: isStellar,
  XEM: isNem,
};

export function isDepositAddress(currency: string, address: string): boolean {
  const check = Object.hasOwn(CHECKS, currency) ? CHECKS[currency] : undefined;
  try {
    return check?.(address) === true;
  } catch {
    return false;
  }
}

function isPlain(address: string, versions: readonly number[]): boolean {
  try {
    return versions.includes(fromBase58Check(address).version);
  } catch {
    return false;
  }
}

/** The bytes, if the last four are the hash of the others. */
function hashed(code: Coder<Uint8Array, string>, address: string, length: number): Uint8Array | undefined {
  const bytes = code.decode(address);
  const hash = sha256(sha256(bytes.slice(0, -4)));
  return bytes.length === length && isEqual(bytes.slice(-4), hash.slice(0, 4)) ? bytes : undefined;
}

function isStellar(address: string): boolean {
  const bytes = base32.decode(address);
  let rest = 0;
  for (const byte of bytes.slice(0, -2)) {
    rest ^= byte << 8;
    for (let bit = 0; bit < 8; bit++) rest = ((rest << 1) ^ (rest & 0x8000 ? 0x1021 : 0)) & 0xffff;
  }
  return bytes.length === 35 && bytes[0] === 0x30 && isEqual(bytes.slice(-2), Uint8Array.of(rest & 0xff, rest >> 8));
}

function isNem(address: string): boolean {
  const bytes = base32.decode(address.replaceAll("-", ""));
  return (
    bytes.length === 25 && bytes[0] === 0x68 && isEqual(bytes.slice(-4), keccak_256(bytes.slice(0, -4)).slice(0, 4))
  );
}

const CASH = "bitcoincash";
const LETTERS = "qpzry9x8gf2tvdw0s3jn54khce6mua7l";
const STEPS = [0x98f2bc8e61n, 0x79b76d99e2n, 0xf33e5fb3c4n, 0xae2eabe2a8n, 0x1e4f43e470n];

function isCash(address: string): boolean {
  const words = address.toLowerCase();
  if (address !== words && address !== address.toUpperCase()) return false;
  const digits = Array.from(words.replace(`${CASH}:`, ""), (letter) => LETTERS.indexOf(letter));
  if (digits.length !== 42 || digits.includes(-1)) return false;
  const prefix = Array.from(CASH, (letter) => (letter.codePointAt(0) ?? 0) & 31);
  let rest = 1n;
  for (const digit of [...prefix, 0, ...digits]) {
    const top = rest >> 35n;
    rest = ((rest & 0x07ffffffffn) << 5n) ^ BigInt(digit);
    for (const [bit, step] of STEPS.entries()) if ((top >> BigInt(bit)) & 1n) rest ^= step;
  }
  return rest === 1n;
}

function isEqual(one: Uint8Array, other: Uint8Array): boolean {
  return one.every((byte, place) => byte === other[place]);
}
