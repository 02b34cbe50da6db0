/** Hierarchical keys of BIP-32: one seed gives a tree of keys. All keys of an account come from here. */
import { secp256k1 } from "@noble/curves/secp256k1.js";
import { hmac } from "@noble/hashes/hmac.js";
import { sha512 } from "@noble/hashes/sha2.js";
import { concatBytes, utf8ToBytes } from "@noble/hashes/utils.js";
import { expectType, isBytes, isUInt32 } from "./check";
import { base58check, hash160 } from "./crypto";
import { ECPair } from "./ecpair";
import { activeNetwork, type Network } from "./networks";

const { Point } = secp256k1;
/** Children from here on need the parent's private key. */
const HARDENED = 0x80000000;
const PATH = /^(?:m\/)?(?:\d+'?\/)*\d+'?$/;
/** Version, depth, parent's fingerprint, index, chain code and key. */
const SERIALIZED_LENGTH = 78;

interface Place {
  readonly depth: number;
  readonly index: number;
  readonly parentFingerprint: number;
}

const ROOT: Place = { depth: 0, index: 0, parentFingerprint: 0 };

export type { BIP32 };

class BIP32 {
  readonly depth: number;
  readonly index: number;
  readonly parentFingerprint: number;
  readonly #key: ECPair;

  constructor(
    key: ECPair,
    readonly chainCode: Uint8Array,
    { depth, index, parentFingerprint }: Place = ROOT,
  ) {
    expectType(isBytes(chainCode, 32), "a chain code of 32 bytes");
    this.#key = key;
    this.depth = depth;
    this.index = index;
    this.parentFingerprint = parentFingerprint;
  }

  get privateKey(): Uint8Array | undefined {
    return this.#key.privateKey;
  }

  get publicKey(): Uint8Array {
    return this.#key.publicKey;
  }

  get network(): Network {
    return this.#key.network;
  }

  get lowR(): boolean {
    return this.#key.lowR;
  }

  set lowR(lowR: boolean) {
    this.#key.lowR = lowR;
  }

  get identifier(): Uint8Array {
    return hash160(this.publicKey);
  }

  get fingerprint(): Uint8Array {
    return this.identifier.slice(0, 4);
  }

  isNeutered(): boolean {
    return this.privateKey === undefined;
  }

  /** The node without its private key. */
  neutered(): BIP32 {
    return new BIP32(ECPair.fromPublicKey(this.publicKey, { network: this.network }), this.chainCode, this);
  }

  derive(index: number): BIP32 {
    expectType(isUInt32(index), "an index of 32 bits");
    const { privateKey, publicKey, network } = this;
    if (index >= HARDENED && !privateKey) throw new TypeError("Missing private key for hardened child key");
    const parent = index >= HARDENED && privateKey ? concatBytes(Uint8Array.of(0), privateKey) : publicKey;
    const [tweak, chainCode] = halves(hmac(sha512, this.chainCode, concatBytes(parent, uint32(index))));
    const key = privateKey ? addToPrivate(tweak, privateKey, network) : addToPublic(tweak, publicKey, network);
    // Less likely than anything that ever happened, but the standard says what to do
    if (!key) return this.derive(index + 1);
    const parentFingerprint = viewOf(this.fingerprint).getUint32(0);
    return new BIP32(key, chainCode, { depth: this.depth + 1, index, parentFingerprint });
  }

  deriveHardened(index: number): BIP32 {
    expectType(isUInt32(index) && index < HARDENED, "an index of 31 bits");
    return this.derive(index + HARDENED);
  }

  /** "m/44'/0'/0'" from a master node, "0'/1" from any; an apostrophe means hardened. */
  derivePath(path: string): BIP32 {
    expectType(PATH.test(path), "a path such as m/0'/1");
    const steps = path.split("/");
    if (steps[0] === "m") {
      if (this.parentFingerprint !== 0) throw new TypeError("Expected master, got child");
      steps.shift();
    }
    return steps.reduce<BIP32>(
      (node, step) => (step.endsWith("'") ? node.deriveHardened(Number(step.slice(0, -1))) : node.derive(Number(step))),
      this,
    );
  }

  toBase58(): string {
    const { privateKey, network } = this;
    expectType(this.depth <= 0xff, "255 derivations at most");
    return base58check.encode(
      concatBytes(
        uint32(privateKey ? network.bip32.private : network.bip32.public),
        Uint8Array.of(this.depth),
        uint32(this.parentFingerprint),
        uint32(this.index),
        this.chainCode,
        privateKey ? concatBytes(Uint8Array.of(0), privateKey) : this.publicKey,
      ),
    );
  }

  toWIF(): string {
    if (this.isNeutered()) throw new TypeError("Missing private key");
    return this.#key.toWIF();
  }

  sign(hash: Uint8Array, lowR?: boolean): Uint8Array {
    return this.#key.sign(hash, lowR);
  }

  verify(hash: Uint8Array, signature: Uint8Array): boolean {
    return this.#key.verify(hash, signature);
  }
}

/** The master node. */
export function fromSeed(seed: Uint8Array, network?: Network): BIP32 {
  if (seed.length < 16) throw new TypeError("Seed should be at least 128 bits");
  if (seed.length > 64) throw new TypeError("Seed should be at most 512 bits");
  const [privateKey, chainCode] = halves(hmac(sha512, utf8ToBytes("Bitcoin seed"), seed));
  return fromPrivateKey(privateKey, chainCode, network);
}

export function fromPrivateKey(privateKey: Uint8Array, chainCode: Uint8Array, network?: Network): BIP32 {
  return new BIP32(ECPair.fromPrivateKey(privateKey, { network }), chainCode);
}

export function fromPublicKey(publicKey: Uint8Array, chainCode: Uint8Array, network?: Network): BIP32 {
  return new BIP32(publicPair(publicKey, network), chainCode);
}

/** Reads an extended key. Its version doesn't tell the main from the test network: the node takes the one given. */
export function fromBase58(text: string, network = activeNetwork()): BIP32 {
  const bytes = base58check.decode(text);
  if (bytes.length !== SERIALIZED_LENGTH) throw new TypeError("Invalid buffer length");
  const view = viewOf(bytes);
  const version = view.getUint32(0);
  const isPrivate = version === network.bip32.private;
  if (!isPrivate && version !== network.bip32.public) throw new TypeError("Invalid network version");
  const place: Place = { depth: view.getUint8(4), parentFingerprint: view.getUint32(5), index: view.getUint32(9) };
  if (place.depth === 0 && place.parentFingerprint !== 0) throw new TypeError("Invalid parent fingerprint");
  if (place.depth === 0 && place.index !== 0) throw new TypeError("Invalid index");
  if (isPrivate && bytes[45] !== 0) throw new TypeError("Invalid private key");
  const key = isPrivate ? ECPair.fromPrivateKey(bytes.slice(46), { network }) : publicPair(bytes.slice(45), network);
  return new BIP32(key, bytes.slice(13, 45), place);
}

function publicPair(publicKey: Uint8Array, network?: Network): ECPair {
  expectType(isBytes(publicKey, 33), "a public key of 33 bytes");
  if (!secp256k1.utils.isValidPublicKey(publicKey)) throw new TypeError("Point is not on the curve");
  return ECPair.fromPublicKey(publicKey, { network });
}

/** The key plus the tweak; nothing when the tweak or the sum is no private key. */
function addToPrivate(tweak: Uint8Array, privateKey: Uint8Array, network: Network): ECPair | undefined {
  if (!secp256k1.utils.isValidSecretKey(tweak)) return undefined;
  const sum = Point.Fn.add(Point.Fn.fromBytes(tweak), Point.Fn.fromBytes(privateKey));
  return sum === 0n ? undefined : ECPair.fromPrivateKey(Point.Fn.toBytes(sum), { network });
}

/** The public key of the sum that `addToPrivate` makes, without the private key. */
function addToPublic(tweak: Uint8Array, publicKey: Uint8Array, network: Network): ECPair | undefined {
  if (!secp256k1.utils.isValidSecretKey(tweak)) return undefined;
  const sum = Point.fromBytes(secp256k1.getPublicKey(tweak)).add(Point.fromBytes(publicKey));
  return sum.is0() ? undefined : ECPair.fromPublicKey(sum.toBytes(), { network });
}

function halves(bytes: Uint8Array): [Uint8Array, Uint8Array] {
  return [bytes.slice(0, 32), bytes.slice(32)];
}

function uint32(value: number): Uint8Array {
  const bytes = new Uint8Array(4);
  viewOf(bytes).setUint32(0, value);
  return bytes;
}

function viewOf({ buffer, byteOffset, length }: Uint8Array): DataView {
  return new DataView(buffer, byteOffset, length);
}
