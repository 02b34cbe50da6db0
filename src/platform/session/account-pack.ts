/**
 * Accounts that one device keeps together. Their keys lie encrypted under the pack's key, and that lies once for each member, encrypted
 * under the member's own key: who has signed in to one of them opens all, and nobody else any. The pool of accounts uses it.
 */
import { bytesToHex, hexToBytes } from "../../base/hex-bytes";
import { validateMnemonic } from "../../chain/bip39";
import { ECPair } from "../../chain/ecpair";
import { decrypt, encrypt, randomHex } from "../../identity/cryptography";
import { addressOf, keysOf } from "../../identity/keys";

/** As it is stored. The three lists have one entry for each member, in the order in which they joined. */
export interface AccountPack {
  readonly addresses: readonly string[];
  /** The members' private keys, under the pack's key. */
  readonly keys: readonly string[];
  /** The pack's key, under each member's private key. */
  readonly aes: readonly string[];
  /** The words of those who have signed in with words, by address, under the pack's key. Older versions don't know of them. */
  readonly phrases?: Readonly<Record<string, string>>;
}

export interface Member {
  readonly address: string;
  /** The private key in hexadecimal digits, which opens the pack. */
  readonly digits: string;
  /** The private key as the pack keeps it. */
  readonly key: string;
  readonly phrase: string | undefined;
}

export interface OpenPack {
  readonly pack: AccountPack;
  readonly key: string;
}

/** `secret` is what the pair was made from. */
export function memberOf(pair: ECPair, secret = ""): Member {
  const digits = bytesToHex(pair.privateKey ?? new Uint8Array());
  const words = secret.toLowerCase();
  return {
    address: addressOf(pair.publicKey),
    digits,
    // Digits stand for the short public key; the long one belongs to another address
    key: pair.compressed ? digits : pair.toWIF(),
    phrase: validateMnemonic(words) ? words : undefined,
  };
}

export function emptyPack(): OpenPack {
  return { pack: { addresses: [], keys: [], aes: [] }, key: randomHex() };
}

/** Nothing when the member's entry is damaged. */
export async function openedBy({ address, digits }: Member, pack: AccountPack): Promise<OpenPack | undefined> {
  const key = await decrypt(pack.aes[pack.addresses.indexOf(address)] ?? "", digits).catch(() => "");
  return /^[\da-f]{64}$/.test(key) ? { pack, key } : undefined;
}

export async function withMember({ pack, key }: OpenPack, member: Member): Promise<AccountPack> {
  const [sealed, opener] = await Promise.all([encrypt(member.key, key), encrypt(key, member.digits)]);
  const joined = {
    ...pack,
    addresses: [...pack.addresses, member.address],
    keys: [...pack.keys, sealed],
    aes: [...pack.aes, opener],
  };
  return withPhrase({ pack: joined, key }, member);
}

/** The pack as it was if the member has no words, or they are there. */
export async function withPhrase({ pack, key }: OpenPack, { address, phrase }: Member): Promise<AccountPack> {
  if (!phrase || pack.phrases?.[address]) return pack;
  return { ...pack, phrases: { ...pack.phrases, [address]: await encrypt(phrase, key) } };
}

export function withoutMember(pack: AccountPack, address: string): AccountPack {
  const place = pack.addresses.indexOf(address);
  if (place === -1) return pack;
  const { [address]: _, ...phrases } = pack.phrases ?? {};
  return {
    addresses: pack.addresses.toSpliced(place, 1),
    keys: pack.keys.toSpliced(place, 1),
    aes: pack.aes.toSpliced(place, 1),
    ...(Object.keys(phrases).length > 0 ? { phrases } : {}),
  };
}

/** What signs in to a member: their words, else their key. Nothing when neither can be read. */
export async function secretOf({ pack, key }: OpenPack, address: string): Promise<string | undefined> {
  const read = (text = "") => decrypt(text, key).catch(() => "");
  const digits = await read(pack.keys[pack.addresses.indexOf(address)]);
  const readings = [() => read(pack.phrases?.[address]), () => digits, () => longForm(digits)];
  for (const reading of readings) {
    const secret = await reading();
    const pair = secret ? await keysOf(secret) : undefined;
    // Damaged texts may decrypt to nonsense, and nobody shall write under another name
    if (pair && addressOf(pair.publicKey) === address) return secret;
  }
  return undefined;
}

/** Older versions kept digits for every key, also for those that belong to a long public key. */
function longForm(digits: string): string {
  try {
    return ECPair.fromPrivateKey(hexToBytes(digits), { compressed: false }).toWIF();
  } catch {
    return "";
  }
}
