/** The signing key of an address, or only its public half. Sign-in, the wallet and the transaction builder use it. */
import { secp256k1 } from "@noble/curves/secp256k1.js";
import { randomBytes } from "@noble/hashes/utils.js";
import { expectType, isBytes, isUInt32, isUInt8 } from "./check";
import { base58check } from "./crypto";
import { activeNetwork, type Network } from "./networks";

export interface KeyOptions {
  /** Form of the public key: 33 bytes, else 65. */
  readonly compressed?: boolean;
  readonly network?: Network;
}

export class ECPair {
  readonly compressed: boolean;
  readonly network: Network;
  /** What `sign` does when it isn't told. */
  lowR = false;
  /** Private, so that neither logs nor JSON show it. */
  readonly #privateKey: Uint8Array | undefined;
  #publicKey: Uint8Array | undefined;

  private constructor(
    privateKey: Uint8Array | undefined,
    publicKey: Uint8Array | undefined,
    { compressed = true, network = activeNetwork() }: KeyOptions,
  ) {
    expectType(isNetwork(network), "a network");
    this.compressed = compressed;
    this.network = network;
    this.#privateKey = privateKey;
    this.#publicKey = publicKey;
  }

  static fromPrivateKey(key: Uint8Array, options: KeyOptions = {}): ECPair {
    expectType(isBytes(key, 32), "a private key of 32 bytes");
    if (!secp256k1.utils.isValidSecretKey(key)) throw new TypeError("Private key not in range [1, n)");
    // The key is copied: callers who wipe their bytes afterwards don't change this one
    return new ECPair(key.slice(), undefined, options);
  }

  static fromPublicKey(key: Uint8Array, options: KeyOptions = {}): ECPair {
    return new ECPair(undefined, encodePoint(key, options.compressed), options);
  }

  /** Of several networks the last one that fits is taken. */
  static fromWIF(wif: string, network: Network | readonly Network[] = activeNetwork()): ECPair {
    const bytes = base58check.decode(wif);
    const compressed = bytes.length === 34;
    if (bytes.length !== 33 && !compressed) throw new Error("Invalid WIF length");
    if (compressed && bytes[33] !== 1) throw new Error("Invalid compression flag");
    const fits = ({ wif: version }: Network) => version === bytes[0];
    const found = "wif" in network ? [network].find(fits) : network.findLast(fits);
    if (!found) throw new Error("wif" in network ? "Invalid network version" : "Unknown network version");
    return ECPair.fromPrivateKey(bytes.slice(1, 33), { compressed, network: found });
  }

  static makeRandom({
    rng = randomBytes,
    ...options
  }: KeyOptions & { rng?: (size: number) => Uint8Array } = {}): ECPair {
    let key: Uint8Array;
    do {
      key = rng(32);
      expectType(isBytes(key, 32), "32 random bytes");
    } while (!secp256k1.utils.isValidSecretKey(key));
    return ECPair.fromPrivateKey(key, options);
  }

  get privateKey(): Uint8Array | undefined {
    return this.#privateKey;
  }

  get publicKey(): Uint8Array {
    return (this.#publicKey ??= secp256k1.getPublicKey(this.#secret(), this.compressed));
  }

  toWIF(): string {
    const flag = this.compressed ? [1] : [];
    return base58check.encode(Uint8Array.of(this.network.wif, ...this.#secret(), ...flag));
  }

  /** Signs the hash as it is. The signature is r and s; the same key and hash always give the same one. */
  sign(hash: Uint8Array, lowR = this.lowR): Uint8Array {
    const secret = this.#secret();
    expectType(isBytes(hash, 32), "a hash of 32 bytes");
    let signature = secp256k1.sign(hash, secret, { prehash: false });
    if (!lowR) return signature;
    // A high r takes one byte more in a script. Every other signature has one; another nonce gives another r
    for (let attempt = 1; (signature[0] ?? 0) > 0x7f; attempt++) {
      const extraEntropy = new Uint8Array(32);
      new DataView(extraEntropy.buffer).setUint32(0, attempt, true);
      signature = secp256k1.sign(hash, secret, { prehash: false, extraEntropy });
    }
    return signature;
  }

  /** Takes either of the two values that s can have. */
  verify(hash: Uint8Array, signature: Uint8Array): boolean {
    expectType(isBytes(hash, 32), "a hash of 32 bytes");
    return secp256k1.verify(signature, hash, this.publicKey, { prehash: false, lowS: false });
  }

  #secret(): Uint8Array {
    if (!this.#privateKey) throw new Error("Missing private key");
    return this.#privateKey;
  }
}

/** The public key in the form asked for, if it is one. */
function encodePoint(key: Uint8Array, compressed?: boolean): Uint8Array {
  try {
    return secp256k1.Point.fromBytes(key).toBytes(compressed);
  } catch (cause) {
    throw new TypeError("Expected a public key", { cause });
  }
}

/** Whether keys can be written with it. */
function isNetwork({ wif, bip32 }: Network): boolean {
  return isUInt8(wif) && isUInt32(bip32.public) && isUInt32(bip32.private);
}
