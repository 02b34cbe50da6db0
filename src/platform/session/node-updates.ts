/** On the desktop people may run a node of their own. When there is a newer one, they are asked now and then. */
import type { Scope } from "../../base/scope";
import type { Application } from "../../frame/application";

type App = Pick<Application, "api" | "localization" | "widgets">;

const HOUR = 3_600_000;

export function offerNodeUpdates({ api, localization, widgets }: App, scope: Scope): void {
  const proxy = api.get.direct();
  if (!proxy || proxy.localnodes) return;
  const { e } = localization;
  let last = Date.now();
  let isAsking = false;

  const ask = async (): Promise<void> => {
    isAsking = true;
    const options = { btn1text: e("easyNode_e10015"), btn2text: e("skip") };
    const wants = await widgets.ask(e("easyNode_e10062"), options);
    last = Date.now();
    isAsking = false;
    if (!wants) return;
    try {
      await proxy.system.request("node.update", { all: "all" });
      widgets.sitemessage(e("easyNode_e10063"));
    } catch (error) {
      widgets.sitemessage(String(error));
    }
  };

  scope.register(proxy.clbks.tick, "nodeupdates", (report) => {
    const { nodeControl } = (report ?? {}) as { nodeControl?: { state?: { hasUpdate?: boolean } } };
    if (nodeControl?.state?.hasUpdate && !isAsking && last + HOUR < Date.now()) void ask();
  });
}
