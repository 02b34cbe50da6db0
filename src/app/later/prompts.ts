/** Screens in which the queue asks people something. Without them an act waits. */
import type { QueuePrompts } from "../../queue/host";
import { missing, nothing } from "./answers";

export const laterPrompts: QueuePrompts = { captcha: missing, support: nothing, changeUserName: missing };
