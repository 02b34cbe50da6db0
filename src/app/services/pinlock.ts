/** The PIN lock. All but its door comes when somebody has a PIN. */
import type { PlatformSdk } from "../../frame/services";
import { PinLockDoor } from "../../platform/session/pinlock/door";
import type { CorvellaApplication } from "../application";

export default (app: CorvellaApplication): Partial<PlatformSdk> => ({
  pinlock: new PinLockDoor(app, async () => (await import("../../platform/session/pinlock/open")).openPinLock(app)),
});
