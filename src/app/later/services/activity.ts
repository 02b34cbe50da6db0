/** Remembers nothing of what people look for and do. */
import type { PlatformSdk } from "../../../frame/services";
import { nothing } from "../answers";

export default (): Partial<PlatformSdk> => ({
  activity: {
    addsearch: nothing,
    addtagsearch: nothing,
    getbestaddress: () => undefined,
    points: () => 1,
    recommended: nothing,
  },
});
