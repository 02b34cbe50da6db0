/** Payments that had been sent, so whoever has paid took them for done, and that all nodes have lost before a block had them. */
import { coinsOf } from "../../base/amounts";
import { nameOf } from "../../cards/person";
import type { Application } from "../../frame/application";
import type { Action } from "../../queue/action";
import { isFirstToTell } from "./late-refusals";

type App = Pick<Application, "deviceStorage" | "localization" | "platform" | "sdk" | "user" | "widgets" | "zsdk">;

const MOST_NAMES = 3;

/** Says once what hasn't arrived, and stays until it is read. */
export async function tellOfLost(app: App, { account, cost, id, receivers }: Action): Promise<void> {
  if (!(await isFirstToTell(app, id, account.address))) return;
  const { localization, platform, sdk, widgets, zsdk } = app;
  await Promise.all([localization.more("interface"), sdk.users.get(receivers, true)]).catch(() => {});
  const { e } = localization;
  const names = receivers.slice(0, MOST_NAMES).map((address) => nameOf(zsdk.userInfo.getShortForm(address)));
  const more = receivers.length > MOST_NAMES ? ["…"] : [];
  const label = [`${platform.mp.coin(coinsOf(cost))} ZELT`, ...names, ...more].join(", ");
  const read = { text: e("ok"), do() {} };
  widgets.sitemessage(e("labelled", { label, value: e("actions_lost") }), { delay: "inf", action: read });
}
