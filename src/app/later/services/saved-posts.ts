/** Nothing is kept on the device yet. */
import type { PlatformSdk } from "../../../frame/services";
import { settled } from "../answers";

export default (): Partial<PlatformSdk> => ({
  localshares: { getShareIds: () => [], getShare: () => undefined, deleteAll: settled },
});
