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
    // Nobody waits for reports, but for the first posts. Should they never come, that has to be told, too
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
  // What can't be reported is lost, as on its way to the makers
  const tell = (report: (logger: FrontendLogger) => void) => void (loading ??= load()).then(report).catch(() => {});
  // An earlier visit has left complaints that never arrived
  if (app.deviceStorage.getItem("complaints") !== null) tell(() => {});
  return {
    info: (report) => tell((logger) => logger.info(report)),
    error: (report) => tell((logger) => logger.error(report)),
  };
}
