/** Nothing is ever sent from the frame. */
import type * as whole from "../../../app/open-queue";
import { CodedError } from "../../../base/coded-error";

export const openQueue: typeof whole.openQueue = () => {
  throw new CodedError("notauthorized");
};
