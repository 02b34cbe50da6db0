/** Whom newcomers may want to follow, as the deployment names them. */
import type { Configuration, SuggestedAccount } from "../../page/configuration";

export interface Suggestions {
  readonly addresses: readonly string[];
  /** Those of them whom a newcomer follows unless they say no. */
  readonly chosen: readonly string[];
}

/** Languages without a list have nobody. The test network has one list for all languages. */
export function suggestionsFor(
  language: string,
  { test, suggestedAccounts = {}, regAccounts = [] }: Pick<Configuration, "test" | "suggestedAccounts" | "regAccounts">,
): Suggestions {
  const list = suggestedAccounts[test ? "test" : language];
  if (!list) return { addresses: [], chosen: [] };
  const first: readonly SuggestedAccount[] = test ? [] : regAccounts.map((a) => ({ a, s: true }));
  const all = [...first, ...list].map((one) => (typeof one === "string" ? { a: one, s: false } : one));
  return {
    addresses: [...new Set(all.map(({ a }) => a))],
    chosen: [...new Set(all.filter(({ s }) => s).map(({ a }) => a))],
  };
}
