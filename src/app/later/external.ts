import { CodedError } from "../../base/coded-error";

export const laterExternal = {
  getFromHash: (): never => {
    throw new CodedError("notbuilt");
  },
};
