/** Requests for a payment that others get as a link or as a QR code. */
import type { Units } from "../../base/amounts";
import type { OnDemand } from "../../base/on-demand";

declare module "../../frame/services" {
  interface PlatformSdk {
    readonly payments: OnDemand<PaymentRequests>;
  }
}

export interface PaymentRequests {
  make(request: { readonly address: string; readonly amount: Units; readonly description: string }): Promise<{
    /** Opens the request in the application: "index?ext=…". */
    readonly href: string;
    /** For a QR code. */
    readonly text: string;
  }>;
}
