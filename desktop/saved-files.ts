/**
 * Files and folders of saved posts. What lies under its own name is whole, and what is removed is gone at once: everything that ends in
 * ".part" was cut off half way, and the next start clears it away.
 */
import { open, rename, rm, writeFile } from "node:fs/promises";
import { CodedError, codeOf } from "../src/base/coded-error";

export const PART = ".part";
const FULL: readonly unknown[] = ["ENOSPC", "EDQUOT"];
let count = 0;

/** Fails with "storage" when the disk is full. */
export async function writeWhole(path: string, content: string | AsyncIterable<Uint8Array>): Promise<void> {
  const part = nextTo(path);
  try {
    const file = await open(part, "w", 0o600);
    try {
      await writeFile(file, content);
      // Else a computer that loses its power would keep the name and forget the bytes
      await file.sync();
    } finally {
      await file.close();
    }
    await rename(part, path);
  } catch (error) {
    await rm(part, { force: true }).catch(() => {});
    throw FULL.includes(codeOf(error)) ? new CodedError("storage", { cause: error }) : error;
  }
}

/** Removes a file, or a folder with all that is in it. If there is none, that is no failure. */
export async function removeWhole(path: string): Promise<void> {
  const part = nextTo(path);
  try {
    await rename(path, part);
  } catch (error) {
    if (isAbsent(error)) return;
    throw error;
  }
  await rm(part, { recursive: true, force: true });
}

export function isAbsent(error: unknown): boolean {
  return codeOf(error) === "ENOENT";
}

function nextTo(path: string): string {
  return `${path}.${(count += 1)}${PART}`;
}

export function isPostId(id: unknown): id is string {
  return typeof id === "string" && /^[\da-f]{64}$/.test(id);
}

export function isVideoId(id: unknown): id is string {
  return typeof id === "string" && /^[\w-]+$/.test(id);
}

/** Checks an id that comes from a page, since it becomes the name of a folder. */
export function postId(id: unknown): string {
  if (isPostId(id)) return id;
  throw new CodedError("id");
}

export function videoId(id: unknown): string {
  if (isVideoId(id)) return id;
  throw new CodedError("id");
}
