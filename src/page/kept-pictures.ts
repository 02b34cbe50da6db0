/** Pictures of unfinished texts. They are too large for the browser's key-value storage, which keys and settings need. */
import { openDB, type IDBPDatabase } from "idb";

const STORE = "pictures";
let opening: Promise<IDBPDatabase> | undefined;

function open(): Promise<IDBPDatabase> {
  opening ??= openDB("drafts", 1, { upgrade: (db) => void db.createObjectStore(STORE) }).catch((error: unknown) => {
    opening = undefined;
    throw error;
  });
  return opening;
}

/** Data URLs, in the order in which they were kept. */
export async function keptPictures(name: string): Promise<readonly string[]> {
  const pictures: unknown = await (await open()).get(STORE, name);
  return Array.isArray(pictures) ? pictures.map(String) : [];
}

/** Fails when there is no room for them. */
export async function keepPictures(name: string, pictures: readonly string[]): Promise<void> {
  const db = await open();
  await (pictures.length > 0 ? db.put(STORE, pictures, name) : db.delete(STORE, name));
}
