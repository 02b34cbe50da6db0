/** What scripts say: whom an output pays, what it carries, and how both are written for people. */
import { ripemd160 } from "@noble/hashes/legacy.js";
import { sha256 } from "@noble/hashes/sha2.js";
import { createBase58check } from "@scure/base";

const KEY_HASH = 0x37;
const SCRIPT_HASH = 0x50;
const RETURN = 0x6a;
const base58check = createBase58check(sha256);
/** Addresses by their scripts in hex. Writing one takes long, and every coin asks for its own. */
const known = new Map<string, string>();

/** An output that waits for a secret: its hash, and the key hash of whoever may take the coins with it. */
export interface SecretLock {
  readonly secretHash: Uint8Array;
  readonly receiver: Uint8Array;
}

/** Data, or the number of an operation. */
type Piece = Uint8Array | number;

/** The script that pays an address, whether a person's or a wallet's. */
export function scriptOf(address: string): Uint8Array {
  const [version, ...hash] = base58check.decode(address);
  if (hash.length !== 20 || (version !== KEY_HASH && version !== SCRIPT_HASH))
    throw new RangeError(`${address} is no address of this network`);
  const script =
    version === KEY_HASH ? Uint8Array.of(0x76, 0xa9, 20, ...hash, 0x88, 0xac) : Uint8Array.of(0xa9, 20, ...hash, 0x87);
  known.set(hex(script), address);
  return script;
}

/** Whom a key belongs to. */
export function addressOfKey(publicKey: Uint8Array): string {
  return base58check.encode(Uint8Array.of(KEY_HASH, ...hash160(publicKey)));
}

export function hash160(bytes: Uint8Array): Uint8Array {
  return ripemd160(sha256(bytes));
}

/** The hash of the key that an output pays. */
export function keyHash(script: Uint8Array): Uint8Array | undefined {
  return parts(script, /^76a914(.{40})88ac$/)?.[0];
}

/** The hash of the script that an output pays. */
export function scriptHash(script: Uint8Array): Uint8Array | undefined {
  return parts(script, /^a914(.{40})87$/)?.[0];
}

/** The hash of the key behind a witness. */
export function witnessKeyHash(script: Uint8Array): Uint8Array | undefined {
  return parts(script, /^0014(.{40})$/)?.[0];
}

export function secretLock(script: Uint8Array): SecretLock | undefined {
  const shape = /^7663a820(.{64})8876a914(.{40})6703.{6}b17576a914.{40}6888ac$/;
  const [secretHash, receiver] = parts(script, shape) ?? [];
  return secretHash && receiver && { secretHash, receiver };
}

export function addressOf(script: Uint8Array): string | undefined {
  const text = hex(script);
  const address = known.get(text) ?? writeAddress(script);
  if (address !== undefined) known.set(text, address);
  return address;
}

function writeAddress(script: Uint8Array): string | undefined {
  const key = keyHash(script) ?? secretLock(script)?.receiver;
  const hash = key ?? scriptHash(script);
  return hash && base58check.encode(Uint8Array.of(key ? KEY_HASH : SCRIPT_HASH, ...hash));
}

export function typeOf(script: Uint8Array): string {
  if (keyHash(script)) return "pubkeyhash";
  if (scriptHash(script)) return "scripthash";
  if (secretLock(script)) return "htlc";
  if (witnessKeyHash(script)) return "witness_v0_keyhash";
  if (parts(script, /^0020.{64}$/)) return "witness_v0_scripthash";
  return dataOf(script) ? "nulldata" : "nonstandard";
}

/** The pushes of an output that carries data and pays nobody. */
export function dataOf(script: Uint8Array): readonly Uint8Array[] | undefined {
  if (script[0] !== RETURN) return undefined;
  return pushes(script.subarray(1));
}

/** A script that does nothing but push; nothing when it does more or is cut off. */
export function pushes(script: Uint8Array): readonly Uint8Array[] | undefined {
  const pieces = piecesOf(script);
  return pieces?.every((piece) => typeof piece !== "number") ? pieces : undefined;
}

/** As nodes write scripts for people. */
export function asm(script: Uint8Array): string {
  const words = piecesOf(script)?.map((piece) => (typeof piece === "number" ? nameOf(piece) : hex(piece) || "0"));
  return words?.join(" ") ?? "[error]";
}

export function hex(bytes: Uint8Array): string {
  return Buffer.from(bytes).toString("hex");
}

const NAMES: Readonly<Record<number, string>> = {
  0x63: "OP_IF",
  0x67: "OP_ELSE",
  0x68: "OP_ENDIF",
  [RETURN]: "OP_RETURN",
  0x75: "OP_DROP",
  0x76: "OP_DUP",
  0x87: "OP_EQUAL",
  0x88: "OP_EQUALVERIFY",
  0xa8: "OP_SHA256",
  0xa9: "OP_HASH160",
  0xac: "OP_CHECKSIG",
  0xb1: "OP_CHECKLOCKTIMEVERIFY",
  0xc0: "OP_WINNER_POST",
  0xc1: "OP_WINNER_POST_REFERRAL",
  0xc2: "OP_WINNER_COMMENT",
  0xc3: "OP_WINNER_COMMENT_REFERRAL",
};

function nameOf(operation: number): string {
  return NAMES[operation] ?? "OP_UNKNOWN";
}

function piecesOf(script: Uint8Array): readonly Piece[] | undefined {
  const pieces: Piece[] = [];
  let place = 0;
  while (place < script.length) {
    const operation = script[place] ?? 0;
    place += 1;
    if (operation > 78) {
      // Small numbers have operations of their own
      if (operation === 0x4f) pieces.push(Uint8Array.of(0x81));
      else if (operation > 0x50 && operation <= 0x60) pieces.push(Uint8Array.of(operation - 0x50));
      else pieces.push(operation);
      continue;
    }
    const width = operation < 76 ? 0 : 1 << (operation - 76);
    let length = width === 0 ? operation : 0;
    for (let byte = 0; byte < width; byte += 1) length += (script[place + byte] ?? NaN) * 256 ** byte;
    place += width;
    if (!(place + length <= script.length)) return undefined;
    pieces.push(script.slice(place, place + length));
    place += length;
  }
  return pieces;
}

/** What a script of this shape, in hex, has in its groups. */
function parts(script: Uint8Array, shape: RegExp): readonly Uint8Array[] | undefined {
  return shape
    .exec(hex(script))
    ?.slice(1)
    .map((part) => Buffer.from(part, "hex"));
}
