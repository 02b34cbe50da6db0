/**
 * Addresses of other networks' coins, which people show in their profiles for donations. An address counts only whole and with its
 * checksum: what is sent to a mistyped one is gone.
 */
import { keccak_256 } from "@noble/hashes/sha3.js";
import { bech32, bech32m } from "@scure/base";
import { bytesToHex } from "../base/hex-bytes";
import { fromBase58Check } from "./address";

type Check = (address: string) => boolean;

/** Version bytes of plain addresses, and how the newer ones begin. */
const CHECKS = {
  btc: either(plain(0x00, 0x05), witness("bc")),
  eth: isHexAddress,
  "usdt|erc20": isHexAddress,
  "usdt|trc20": plain(0x41),
  ltc: either(plain(0x30, 0x32), witness("ltc")),
  doge: plain(0x1e, 0x16),
  dash: plain(0x4c, 0x10),
} as const satisfies Readonly<Record<string, Check>>;

/** As they stand in profiles on the chain. */
export type Currency = keyof typeof CHECKS;
export const CURRENCIES = Object.keys(CHECKS) as readonly Currency[];

export function isCoinAddress(currency: Currency, address: string): boolean {
  return CHECKS[currency](address);
}

function either(...checks: readonly Check[]): Check {
  return (address) => checks.some((check) => check(address));
}

function plain(...versions: readonly number[]): Check {
  return (address) => {
    try {
      return versions.includes(fromBase58Check(address).version);
    } catch {
      return false;
    }
  };
}

/** Addresses of the newer kind. Version 0 has a checksum of its own and hashes of two lengths. */
function witness(prefix: string): Check {
  return (address) => {
    const [first, later] = [bech32, bech32m].map((code) => {
      const found = code.decodeUnsafe(address);
      const [version, ...words] = found?.prefix === prefix ? found.words : [];
      const data = version === undefined ? undefined : code.fromWordsUnsafe(words);
      return data ? { version: version ?? 0, length: data.length } : undefined;
    });
    if (first) return first.version === 0 && [20, 32].includes(first.length);
    return later !== undefined && later.version > 0 && later.version <= 16 && later.length >= 2 && later.length <= 40;
  };
}

/**
 * The checksum lies in which letters are capitals. An address with letters of one kind only carries none, and wallets
 * take it.
 */
function isHexAddress(address: string): boolean {
  const [, digits = ""] = /^0x([\da-f]{40})$/i.exec(address) ?? [];
  if (digits === "") return false;
  const small = digits.toLowerCase();
  if (digits === small || digits === digits.toUpperCase()) return true;
  const hash = bytesToHex(keccak_256(new TextEncoder().encode(small)));
  return (
    digits ===
    small.replace(/./g, (digit, place: number) => (/[89a-f]/.test(hash.charAt(place)) ? digit.toUpperCase() : digit))
  );
}
