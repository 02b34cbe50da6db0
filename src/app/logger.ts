/** The application's logger. Its code comes with the first report, and only where somebody reads them. */
import { waitPromise } from "../base/wait";
import { ricfbl } from "../page/idle";
import type { FrontendLogger, Logger } from "../page/logger";
import type { CorvellaApplication } from "./application";

/** Milliseconds. */
const LATEST = 10_000;

export function createLogger(app: CorvellaApplication): Logger {
  const { metrics, test } = app.meta;
  if (!metrics) return { info() {}, error() {} };
  let loading: Promise<FrontendLogger> | undefined;
  const load = async () => {
    // Reports can wait until the first posts stand. Should those never come, that has to be reported, too
    await Promise.race([app.appready, waitPromise(LATEST)]);
    await new Promise<void>((resolve) => ricfbl(resolve));
    const { FrontendLogger: Reporter } = await import("../page/logger");
    const sendUserStatistics = () => app.sdk.usersettings.meta.sendUserStatistics.value === true;
    const host = {
      metrics,
      test,
      sendUserStatistics,
      language: () => app.localization.key,
      storage: app.deviceStorage,
      release: app.meta.version,
    };
    return new Reporter(host, app.scope);
  };
  // If the logger's code can't be loaded, the report is lost
  const tell = (report: (logger: FrontendLogger) => void) => void (loading ??= load()).then(report).catch(() => {});
  // An earlier visit has left complaints that never arrived
  if (app.deviceStorage.getItem("complaints") !== null) tell(() => {});
  return {
    info: (report) => tell((logger) => logger.info(report)),
    error: (report) => tell((logger) => logger.error(report)),
  };
}
