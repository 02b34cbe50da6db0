/** The application's logger. Its code comes with the first report, and only where somebody reads them. */
import type { FrontendLogger, Logger } from "../page/logger";
import type { CorvellaApplication } from "./application";

export function createLogger(app: CorvellaApplication): Logger {
  const { metrics, test } = app.meta;
  if (!metrics) return { info() {}, error() {} };
  let loading: Promise<FrontendLogger> | undefined;
  const load = async () => {
    const { FrontendLogger: Reporter } = await import("../page/logger");
    const sendUserStatistics = () => app.sdk.usersettings.meta.sendUserStatistics.value === true;
    return new Reporter({ metrics, test, sendUserStatistics, language: () => app.localization.key }, app.scope);
  };
  // What can't be reported is lost, as on its way to the makers
  const tell = (report: (logger: FrontendLogger) => void) => void (loading ??= load()).then(report).catch(() => {});
  return {
    info: (report) => tell((logger) => logger.info(report)),
    error: (report) => tell((logger) => logger.error(report)),
  };
}
