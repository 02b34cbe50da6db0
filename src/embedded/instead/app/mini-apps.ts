/** No mini-app opens in the frame. */
import type * as whole from "../../../app/mini-apps";
import { CodedError } from "../../../base/coded-error";
import type { MiniAppsService } from "../../../frame/services";

class NoApps implements MiniAppsService {
  init(): void {}
  destroy(): void {}
  emit(): void {}
  host(): Promise<never> {
    return Promise.reject(new CodedError("notbuilt"));
  }
}

export const MiniApps = NoApps as unknown as typeof whole.MiniApps;
