/**
 * The key under which this installation keeps secrets on the device. Shells have a protected place for it; in a browser it lies in a
 * database, sealed with a key that no script can read out.
 */
import { bytesToHex, hexToBytes } from "../base/hex-bytes";
import { openDB, type IDBPDatabase } from "idb";
import { CodedError } from "../base/coded-error";
import type { ShellPlugins } from "../page/shell";
import { randomHex } from "./cryptography";

/** The phone's keystore or the desktop's credential store. */
type ProtectedStore = NonNullable<ShellPlugins["protectedStore"]>;

export interface InstallationKey {
  /** 64 hexadecimal digits; nothing when there is none yet. Fails while the place can't be reached. */
  find(): Promise<string | undefined>;
  /** The same, made if there is none. */
  make(): Promise<string>;
}

interface Sealed {
  readonly seal: CryptoKey;
  readonly start: Uint8Array<ArrayBuffer>;
  readonly key: ArrayBuffer;
}

const NAME = "installation";
const STORE = "keys";

export function installationKey(protectedStore?: ProtectedStore): InstallationKey {
  return protectedStore ? inShell(protectedStore) : inBrowser();
}

function inShell(store: ProtectedStore): InstallationKey {
  const find = () => store.get(NAME);
  return {
    find,
    make: async () => {
      const known = await find();
      if (known) return known;
      await store.set(NAME, randomHex());
      return (await find()) ?? Promise.reject(new CodedError("keystore"));
    },
  };
}

function inBrowser(): InstallationKey {
  let opened: Promise<IDBPDatabase> | undefined;
  const forget = () => (opened = undefined);
  const open = (): Promise<IDBPDatabase> =>
    (opened ??= openDB("protected", 1, {
      upgrade: (db) => void db.createObjectStore(STORE),
      // Phones may close the database of a page that has rested for long. Then it is opened again
      terminated: forget,
    }).catch((cause: unknown) => {
      forget();
      throw new CodedError("keystore", { cause });
    }));
  const read = async (sealed: Sealed | undefined): Promise<string | undefined> => {
    if (!sealed) return undefined;
    const bytes = await crypto.subtle.decrypt({ name: "AES-GCM", iv: sealed.start }, sealed.seal, sealed.key);
    return bytesToHex(new Uint8Array(bytes));
  };
  const find = async () => read((await (await open()).get(STORE, NAME)) as Sealed | undefined);
  return {
    find,
    make: async () => {
      const fresh = await seal(randomHex());
      const transaction = (await open()).transaction(STORE, "readwrite");
      // Two tabs may start at once: the first key stays
      const known = (await transaction.store.get(NAME)) as Sealed | undefined;
      if (!known) await transaction.store.put(fresh, NAME);
      await transaction.done;
      return (await read(known ?? fresh)) ?? Promise.reject(new CodedError("keystore"));
    },
  };
}

async function seal(key: string): Promise<Sealed> {
  const lock = await crypto.subtle.generateKey({ name: "AES-GCM", length: 256 }, false, ["encrypt", "decrypt"]);
  const start = crypto.getRandomValues(new Uint8Array(12));
  const bytes = Uint8Array.from(hexToBytes(key));
  return { seal: lock, start, key: await crypto.subtle.encrypt({ name: "AES-GCM", iv: start }, lock, bytes) };
}
