/** Keeps the words of posts in the browser's storage. It is small, and keys and drafts lie there, too: half of it stays free. */
import { CodedError } from "../base/coded-error";
import { fieldsOf } from "../page/device-record";
import { replaceItem, type DeviceStorage } from "../page/device-storage";
import { record, text } from "../payloads/reading";
import { latestFirst, type SavedPlace, type SavedPost } from "./saved-place";

export const SAVED = "saved2_share_";
const KEY = new RegExp(`^${SAVED}[a-zA-Z\\d]+$`);
/** Letters of all saved posts. */
const MOST = 2_000_000;

export class SavedInBrowser implements SavedPlace {
  readonly #storage: DeviceStorage;

  constructor(storage: DeviceStorage) {
    this.#storage = storage;
  }

  async list(): Promise<{ readonly saved: readonly string[] }> {
    const posts = this.#keys().flatMap((key) => this.#read(key.slice(SAVED.length)) ?? []);
    return { saved: latestFirst(posts) };
  }

  async read(id: string): Promise<SavedPost | undefined> {
    return this.#read(id);
  }

  #read(id: string): SavedPost | undefined {
    const { share, user, timestamp } = fieldsOf(this.#storage.getItem(SAVED + id)) ?? {};
    return share ? { id, share: record(share), user: record(user), timestamp: text(timestamp) } : undefined;
  }

  async write(post: SavedPost): Promise<void> {
    const [key, words] = [SAVED + post.id, JSON.stringify(post)];
    const used = this.#keys().reduce((sum, one) => sum + (this.#storage.getItem(one)?.length ?? 0), 0);
    // What another tab may have saved of this post stays
    if (used + words.length < MOST && replaceItem(this.#storage, key, words)) return;
    throw new CodedError("storage");
  }

  async delete(id: string): Promise<void> {
    this.#storage.removeItem(SAVED + id);
  }

  #keys(): readonly string[] {
    return this.#storage.keys().filter((key) => KEY.test(key));
  }
}
