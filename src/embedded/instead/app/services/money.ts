/** Which posts belong to paying readers. There is no wallet in the frame. */
import type whole from "../../../../app/services/money";
import { CodedError } from "../../../../base/coded-error";
import { partlyOnDemand } from "../../../../base/on-demand";
import type { PlatformSdk } from "../../../../frame/services";
import { PaidStatuses } from "../../../../platform/money/paid-statuses";

const noWallet = partlyOnDemand({ drawSpendLineActions: () => "" }, () =>
  Promise.reject(new CodedError("notauthorized")),
);

const services: typeof whole = (app) => {
  const statuses = new PaidStatuses(app);
  return {
    wallet: noWallet as unknown as PlatformSdk["wallet"],
    paidsubscription: partlyOnDemand(
      statuses,
      async () => new (await import("../../../../platform/money/paid-subscriptions")).PaidSubscriptions(app, statuses),
    ),
  };
};
export default services;
