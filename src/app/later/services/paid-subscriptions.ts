/** Nobody can pay yet to read somebody's posts. */
import type { PlatformSdk } from "../../../frame/services";
import { settled } from "../answers";

export default (): Partial<PlatformSdk> => ({
  paidsubscription: { checkvisibilityCache: () => ({}), checkvisibilityStrong: settled, updatepaiddata: new Map() },
});
