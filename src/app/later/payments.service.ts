/** Payment links can't be made yet. */
import type { PaymentRequests } from "../../platform/money/payment-requests";
import { missing } from "./answers";

export default class implements PaymentRequests {
  readonly make = missing;
}
