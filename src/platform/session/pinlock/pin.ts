/** A PIN as it is kept, and what wrong ones cost. The lock uses it; nothing is encrypted with a PIN. */
import { bytesToHex, hexToBytes } from "../../../base/hex-bytes";
import type { PinLockConfig } from "./records";

export const PIN_LENGTH = 4;
const ITERATIONS = 100_000;
const SALT_BYTES = 16;
const HASH_BITS = 256;

/** The first wrong PIN that blocks, and for how many milliseconds that one and those after it do. The last holds for all others. */
const FIRST_BLOCK = 5;
const BLOCKS = [30_000, 60_000, 300_000, 900_000];

export function isPin(text: string): boolean {
  return /^\d{4}$/.test(text);
}

/** Wrong PINs that are left before one blocks. */
export function leftAfter(fails: number): number {
  return Math.max(0, FIRST_BLOCK - fails);
}

/** How long the last of so many wrong PINs in a row blocks, in milliseconds. */
export function blockAfter(fails: number): number {
  return fails < FIRST_BLOCK ? 0 : (BLOCKS[fails - FIRST_BLOCK] ?? BLOCKS.at(-1) ?? 0);
}

export function canHash(): boolean {
  return "crypto" in globalThis && "subtle" in crypto && "TextEncoder" in globalThis;
}

export async function keepPin(pin: string): Promise<Pick<PinLockConfig, "salt" | "iterations" | "hash">> {
  const kept = { salt: bytesToHex(crypto.getRandomValues(new Uint8Array(SALT_BYTES))), iterations: ITERATIONS };
  return { ...kept, hash: await hashPin(pin, kept) };
}

export async function hashPin(
  pin: string,
  { salt, iterations }: Pick<PinLockConfig, "salt" | "iterations">,
): Promise<string> {
  const key = await crypto.subtle.importKey("raw", new TextEncoder().encode(pin), "PBKDF2", false, ["deriveBits"]);
  const way = { name: "PBKDF2", hash: "SHA-256", salt: hexToBytes(salt), iterations };
  return bytesToHex(new Uint8Array(await crypto.subtle.deriveBits(way, key, HASH_BITS)));
}
