/** What is shown, by its type. Stored notices are made again with it, without the code for writing. */
import type { RecordOf } from "./payload";
import type { Shown } from "./shown";
import { pSettings } from "./shown-account";
import { pRemove } from "./shown-removal";
import { pMiniapp } from "./shown-app";
import { pCollection } from "./shown-collection";
import { pComment } from "./shown-comment";
import { pShare } from "./shown-post";
import { pUserInfo } from "./shown-profile";

const alias = {
  userInfo: pUserInfo,
  share: pShare,
  comment: pComment,
  contentDelete: pRemove,
  settings: pSettings,
  accSet: pSettings,
  collection: pCollection,
  miniapp: pMiniapp,
};

/** Makes again what `export` has written. Nothing when no kind fits. */
export function shownFrom(type: string, exported: RecordOf): Shown | undefined {
  return Object.hasOwn(alias, type) ? alias[type as keyof typeof alias].from(exported) : undefined;
}
