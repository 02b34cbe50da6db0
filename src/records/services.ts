/** Makes the record store and the queue known, with all their parts, to everybody who gets them as services. */
import type { Account } from "../queue/account";
import type { Queue } from "../queue/queue";
import type { zSDK } from "./record-store";

type StoreParts = Omit<zSDK, "clearStorageAndObjects" | "clearIdCacheAll">;
type QueueParts = Omit<Queue, "getCurrentAccount">;
type AccountParts = Omit<Account, "updateUnspents" | "releaseCheckInAnotherSession">;

declare module "../frame/services" {
  interface RecordStoreService extends StoreParts {}
  interface QueueService extends QueueParts {}
  interface QueueAccount extends AccountParts {}
}
