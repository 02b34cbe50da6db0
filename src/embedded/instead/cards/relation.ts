/** There are no buttons to follow somebody: people do that on the site. */
import type * as whole from "../../../cards/relation";
import { nothing } from "../../../ui/html";

export const relationButtons: typeof whole.relationButtons = () => nothing;
