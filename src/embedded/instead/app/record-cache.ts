/** Records live as long as the frame. */
import type * as whole from "../../../app/record-cache";
import { KeyValueCache } from "../../../records/key-value-cache";
import { CACHE } from "../../../records/record-store";

export const openRecordCache: typeof whole.openRecordCache = () => new KeyValueCache(CACHE.name, CACHE.version, []);
