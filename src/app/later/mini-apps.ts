import type { MiniAppsService } from "../../frame/services";
import { missing, nothing } from "./answers";

export const laterApps: MiniAppsService = { init: nothing, destroy: nothing, emit: nothing, host: missing };
