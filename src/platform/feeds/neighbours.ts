/** What feeds ask of services that have rooms of their own: topics, recommendations, search, and posts kept on the device. */
import type { RecordOf } from "../../payloads/payload";
import type { pShare } from "../../payloads/shown-post";

/** The topics that a person has chosen to read, or not to read. */
export interface CategoriesService {
  /** Those of chosen categories and those added one by one. */
  gettags(): readonly string[];
  gettagsexcluded(): readonly string[];
  readonly clbks: Readonly<Record<"selected" | "tags" | "excluded", Map<string, () => void>>>;
}

export interface RecommendedPosts {
  /** At most so many posts that the person may like, each only once. */
  getshares(count: number): Promise<readonly pShare[]>;
  /** Why a post was recommended, by its id. */
  readonly sharesinfo: ReadonlyMap<string, unknown>;
}

export interface SavedPosts {
  getShareIds(): readonly string[];
  getShare(id: string): SavedPost | undefined;
}

export interface SavedPost {
  readonly share?: { readonly share?: RecordOf };
  readonly user?: { readonly adr?: string };
  /** A date, or its text once it was stored. */
  readonly timestamp?: Date | string;
}

export interface PaidSubscriptions {
  /** What is known of the person's subscription to an author; nothing before somebody has asked. */
  checkvisibilityCache(author: string): { readonly error?: unknown; readonly result?: string } | undefined;
  checkvisibilityStrong(author: string): Promise<unknown>;
  /** Told whose subscription has become known. */
  readonly updatepaiddata: Map<string, (author: string) => void>;
}

export interface PostSearch {
  /** Posts that match, some at a time; `count` is how many there are. */
  posts(text: string, start: number, count: number): Promise<{ readonly data: readonly RecordOf[]; count?: number }>;
}

/** What a person was looking for. */
export interface SearchMemory {
  addsearch(text: string): void;
  addtagsearch(text: string): void;
}
