/** Videos travel as they were chosen. */
import type { PlatformSdk } from "../../../frame/services";

export default (): Partial<PlatformSdk> => ({ transcoder: { run: () => Promise.resolve(undefined) } });
