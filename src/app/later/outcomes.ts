/** What ratings and new collections mean for services that remember them. */
import type { OutcomeHost } from "../../platform/session/outcomes";
import { nothing } from "./answers";

export const laterOutcomes: OutcomeHost = { videoPosted: nothing, rated: nothing, collectionsChanged: nothing };
