/** Signing up, and the worker's reports. */
import { partlyOnDemand } from "../../base/on-demand";
import type { PlatformSdk } from "../../frame/services";
import { StatsBroadcaster } from "../../platform/session/broadcaster";
import { CaptchaService } from "../../platform/session/captcha";
import { Registrations } from "../../platform/session/registrations";
import type { CorvellaApplication } from "../application";

export default (app: CorvellaApplication): Partial<PlatformSdk> => {
  const captcha = new CaptchaService(app);
  return {
    broadcaster: new StatsBroadcaster(),

    captcha: partlyOnDemand(
      captcha,
      async () => new (await import("../../platform/session/captcha-requests")).CaptchaRequests(app, captcha),
    ),
    registrations: new Registrations(app),
  };
};
