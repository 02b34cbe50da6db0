/**
 * Keeps the pictures of unfinished texts. They are too large for the browser's key-value storage, which keys and
 * settings need.
 */
import { openDB, type IDBPDatabase } from "idb";
import { makeid } from "../base/ids";
import { openDeviceStorage } from "./device-storage";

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

/**
 * Keeps files that somebody has chosen and that are still being made small, which takes seconds for large ones. They
 * belong to the tab in which they were chosen, also after a reload: another tab would add them a second time. What only
 * one tab at a time can write, such as an article, hands in `notes` that all tabs share.
 */
export async function keepFiles(name: string, files: readonly File[], notes = session): Promise<void> {
  const known = new Map(files.map((file) => [idOf(file), file]));
  // Noted at once, before the slow database: else a file whose picture is in the draft by now could be added again
  // after a reload
  if (files.length > 0) notes.setItem(filesOf(name), [...known.keys()].join(" "));
  else notes.removeItem(filesOf(name));
  const db = await open();
  await (files.length > 0 ? db.put(STORE, known, filesOf(name)) : db.delete(STORE, filesOf(name)));
}

export async function keptFiles(name: string, notes = session): Promise<readonly File[]> {
  const wanted = notes.getItem(filesOf(name)) ?? "";
  const kept = (await (await open()).get(STORE, filesOf(name))) as ReadonlyMap<string, File> | undefined;
  const found = [...(kept ?? [])].filter(([id]) => wanted.includes(id));
  for (const [id, file] of found) ids.set(file, id);
  return found.map(([, file]) => file);
}

const filesOf = (name: string) => `${name} files`;
const session = openDeviceStorage(() => sessionStorage);
const ids = new WeakMap<File, string>();

function idOf(file: File): string {
  const id = ids.get(file) ?? makeid();
  ids.set(file, id);
  return id;
}

/** Forgets the pictures and files of all names that begin so. */
export async function forgetPictures(start: string): Promise<void> {
  await (await open()).delete(STORE, IDBKeyRange.bound(start, `${start}\uffff`));
}
