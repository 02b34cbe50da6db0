/** What new videos mean for services that remember them. */
import type { OutcomeHost } from "../../platform/session/outcomes";
import { nothing } from "./answers";

export const laterOutcomes: Omit<OutcomeHost, "collectionsChanged" | "rated" | "refused" | "refusedComment"> = {
  videoPosted: nothing,
};
