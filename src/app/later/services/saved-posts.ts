/** Nothing is kept on the device yet. */
import type { PlatformSdk } from "../../../frame/services";

export default (): Partial<PlatformSdk> => ({ localshares: { getShareIds: () => [], getShare: () => undefined } });
