import type { ChatBridge } from "../../frame/services";
import { nothing, nothingWaits, settled } from "./answers";

export const laterChat: ChatBridge = {
  unread: nothingWaits,
  changeMobile: nothing,
  initevents: nothing,
  changePip: nothing,
  changeLocalization: nothing,
  changeTheme: nothing,
  backtoapp: () => false,
  connectWith: undefined,
  joinRoom: undefined,
  connect: settled,
  destroy: nothing,
};
