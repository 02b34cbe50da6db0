import type { MiniAppsService } from "../../frame/services";
import { nothing } from "./answers";

export const laterApps: MiniAppsService = {
  init: nothing,
  destroy: nothing,
  emit: nothing,
  get: { applicationsSearchOld: () => Promise.resolve([]), applicationExternalLink: () => undefined },
  set: { applicationExternalLink: nothing },
};
