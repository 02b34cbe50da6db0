/** Both caches for records within reach of `record-cache.test.ts`. */
import { codeOf } from "../../src/base/coded-error";
import { ResoursesDB } from "../../src/records/expiring-cache";
import { KeyValueCache } from "../../src/records/key-value-cache";

const page = { ResoursesDB, KeyValueCache, codeOf };
export type RecordCachePage = typeof page;
Object.assign(window, page);
