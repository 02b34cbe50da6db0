/** What a collection says besides its name: `m` is its description. Payloads and shown collections keep to the same rules. */
import { cut, withoutTags } from "../base/text";
import type { RecordOf } from "./payload";
import { parsed, record } from "./reading";

export const LONGEST_CAPTION = 100;

export function isContentId(id: string): boolean {
  return /^[\da-f]{64}$/.test(id);
}

export const collectionSettings = {
  messageLength: 1000,

  parse: (settings: unknown): RecordOf => record(parsed(settings)),

  clean(settings: unknown): RecordOf {
    const { m, ...others } = collectionSettings.parse(settings);
    const description = typeof m === "string" ? cut(withoutTags(m), collectionSettings.messageLength) : "";
    return { ...others, ...(description && { m: description }) };
  },

  stringify(settings: unknown): string {
    const clean = collectionSettings.clean(settings);
    return Object.keys(clean).length > 0 ? JSON.stringify(clean) : "";
  },
};
