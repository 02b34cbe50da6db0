/** What other screens show of somebody's coins, and whose posts they have paid to read. */
import { partlyOnDemand } from "../../base/on-demand";
import type { PlatformSdk } from "../../frame/services";
import { PaidStatuses } from "../../platform/money/paid-statuses";
import { spendLine } from "../../platform/money/spend-line";
import type { CorvellaApplication } from "../application";

export default (app: CorvellaApplication): Partial<PlatformSdk> => {
  const statuses = new PaidStatuses(app);
  return {
    wallet: partlyOnDemand({ drawSpendLineActions: spendLine }, async () => {
      const [{ ManyOutputsSender }, { queueHost }] = await Promise.all([
        import("../../platform/money/many-outputs"),
        import("../queue-host"),
      ]);
      return new ManyOutputsSender(app, queueHost(app));
    }),
    paidsubscription: partlyOnDemand(
      statuses,
      async () => new (await import("../../platform/money/paid-subscriptions")).PaidSubscriptions(app, statuses),
    ),
  };
};
