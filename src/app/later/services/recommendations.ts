/** Recommends nothing. */
import type { PlatformSdk } from "../../../frame/services";
import { settled } from "../answers";

export default (): Partial<PlatformSdk> => ({
  recommendations: { init: settled, getshares: () => Promise.resolve([]), sharesinfo: new Map() },
});
