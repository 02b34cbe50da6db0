/** Recommends nothing. */
import type { PlatformSdk } from "../../../frame/services";
import { nothing, settled } from "../answers";

export default (): Partial<PlatformSdk> => ({
  recommendations: {
    init: settled,
    getshares: () => Promise.resolve([]),
    scheduler: nothing,
    successRecommendation: nothing,
    sharesinfo: new Map(),
  },
});
