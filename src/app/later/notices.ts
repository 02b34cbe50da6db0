/** What the notification socket tells; the list of notifications will hear it. */
import { nothing } from "./answers";

export const laterNotices = {
  wsBlock: nothing,
  newBlock: nothing,
  known: () => false,
  present: nothing,
  unseen: { count: () => 0, clbks: new Map<string, () => void>() },
};
