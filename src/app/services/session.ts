/** Signing up, and the worker's reports. */
import type { PlatformSdk } from "../../frame/services";
import { StatsBroadcaster } from "../../platform/session/broadcaster";
import { CaptchaService } from "../../platform/session/captcha";
import { Registrations } from "../../platform/session/registrations";
import type { CorvellaApplication } from "../application";

export default (app: CorvellaApplication): Partial<PlatformSdk> => ({
  broadcaster: new StatsBroadcaster(undefined),
  captcha: new CaptchaService(app),
  registrations: new Registrations(app),
});
