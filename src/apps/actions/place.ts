/** Where the device is. */
import { CodedError } from "../../base/coded-error";
import { action, type Actions } from "../action";

export const actions: Actions = {
  geolocation: action({
    needs: ["geolocation"],
    read: () => {},
    run: async (_, { app }) => {
      try {
        const { latitude, longitude } = (await app.sdk.geolocation.get()).coords;
        return { latitude, longitude };
      } catch (cause) {
        throw new CodedError("location:notavailable", { cause });
      }
    },
  }),
};
