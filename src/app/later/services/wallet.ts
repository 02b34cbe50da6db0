/** Nothing shows how much of a balance can be spent. */
import type { PlatformSdk } from "../../../frame/services";
import { nothing } from "../../../ui/html";

export default (): Partial<PlatformSdk> => ({ wallet: { drawSpendLineActions: () => nothing } });
