/** Nobody can pay yet to read somebody's posts. */
import type { PaidSubscriptions } from "../../platform/feeds/neighbours";
import { settled } from "./answers";

export const laterPaidSubscriptions: PaidSubscriptions = {
  checkvisibilityCache: () => ({}),
  checkvisibilityStrong: settled,
  updatepaiddata: new Map(),
};
