/** What new videos and collections mean for services that remember them. */
import type { OutcomeHost } from "../../platform/session/outcomes";
import { nothing } from "./answers";

export const laterOutcomes: Omit<OutcomeHost, "rated" | "refused" | "refusedComment"> = {
  videoPosted: nothing,
  collectionsChanged: nothing,
};
