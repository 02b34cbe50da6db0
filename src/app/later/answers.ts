/** What services answer that are not built yet. Each stands in a file of its own beside this one; whoever builds the real one deletes it. */
import { CodedError } from "../../base/coded-error";

export const nothing = () => {};
export const missing = () => Promise.reject(new CodedError("notbuilt"));
