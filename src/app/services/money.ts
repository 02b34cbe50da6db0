/** What other screens show of somebody's coins. */
import type { PlatformSdk } from "../../frame/services";
import { spendLine } from "../../platform/money/spend-line";

export default (): Partial<PlatformSdk> => ({ wallet: { drawSpendLineActions: spendLine } });
