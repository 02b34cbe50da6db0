/** Nodes that have answered, kept over restarts: a start without proxies can also try those that it has met. */
import { openDB, type IDBPDatabase } from "idb";

/** What is kept of a node; nothing of what only holds for one run. */
export interface KeptNode {
  readonly key: string;
  readonly host: string;
  readonly port: number;
  readonly sport: number;
  readonly ws: number;
  readonly sws: number;
  readonly name: string;
  readonly addedby: string;
  readonly testing: boolean;
  readonly stable: boolean;
  readonly local: boolean;
  readonly peer: boolean;
  readonly bchain: string | null;
  readonly version: string | null;
  readonly vcode: unknown;
  readonly allowRpc: boolean;
  readonly height: number;
}

export interface LocalNodeStore {
  /** What comes is not trusted: other versions have written it. */
  loadAll(): Promise<readonly Partial<KeptNode>[]>;
  /** Replaces one of the same key. */
  put(node: KeptNode): Promise<unknown>;
  remove(key: string): Promise<unknown>;
  close(): void;
}

const STORE = "nodes";

export function storeOnDevice(name = "localnode-catalog"): LocalNodeStore {
  let opening: Promise<IDBPDatabase> | undefined;
  const forget = () => (opening = undefined);
  const open = (): Promise<IDBPDatabase> =>
    (opening ??= openDB(name, 1, {
      upgrade: (db) => {
        if (!db.objectStoreNames.contains(STORE)) db.createObjectStore(STORE, { keyPath: "key" });
      },
      // A newer version of the application wants to change it
      blocking: () => close(),
      terminated: forget,
    }).catch((error: unknown) => {
      forget();
      throw error;
    }));
  const close = () => {
    opening?.then((db) => db.close()).catch(() => {});
    forget();
  };
  return {
    loadAll: async () => (await open()).getAll(STORE) as Promise<Partial<KeptNode>[]>,
    put: async (node) => (await open()).put(STORE, node),
    remove: async (key) => (await open()).delete(STORE, key),
    close,
  };
}
