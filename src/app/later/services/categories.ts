/** Nobody can choose topics yet. */
import type { PlatformSdk } from "../../../frame/services";

export default (): Partial<PlatformSdk> => ({
  categories: {
    gettags: () => [],
    gettagsexcluded: () => [],
    clbks: { selected: new Map(), tags: new Map(), excluded: new Map() },
  },
});
