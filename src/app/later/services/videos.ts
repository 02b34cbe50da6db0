/** Nothing plays videos yet, nobody can say whether one is ready, and of linked ones only what feeds bring is known. */
import type { PlatformSdk } from "../../../frame/services";
import { nothing, settled } from "../answers";

export default (): Partial<PlatformSdk> => ({
  videos: {
    storage: new Map(),
    volume: 1,
    ready: () => Promise.resolve(false),
    historyget: () => ({ percent: 0 }),
    historygetall: () => [],
    infoshares: settled,
    setArchivedVideoServers: nothing,
  },
});
