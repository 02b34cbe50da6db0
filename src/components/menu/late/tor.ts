/** Whether requests go through Tor, for the shells that can: a sign in the bar that flashes with each of them. */
import type { Scope } from "../../../base/scope";
import type { Screen } from "../../../frame/screen";
import type { LabelKey } from "../../../localization/texts";
import "./tor.css";

/** As the bar draws it; empty until it is known. */
export interface TorSign {
  readonly state?: "on" | "off" | "loading" | "failed";
  readonly hint?: string;
  readonly text?: string;
  /** Flashes with a request that has just gone through Tor. */
  readonly used?: "success" | "failed";
}
type Seen = Required<Pick<TorSign, "state" | "hint">> & { readonly text?: LabelKey };

const PACE = 2000;
const FLASH = 300;
/** Languages of countries that block Tor's own addresses: there it has to hide. */
const BLOCKED = /^(?:ru|fa|tk)$|^(?:ru-ru|ru-by|fa-ir|tk-tm)/;

export async function followTor(screen: Screen<"menu">, scope: Scope, draw: (sign: TorSign) => void): Promise<void> {
  let sign: TorSign = {};
  const change = (news: TorSign) => {
    sign = { ...sign, ...news };
    draw(sign);
  };
  await screen.localization.more("interface").catch(() => {});
  const look = async (): Promise<void> => {
    const seen = await (screen.app.shell.kind === "phone" ? onPhone(screen) : onDesktop(screen)).catch(() => undefined);
    if (scope.closed) return;
    if (seen) change({ ...seen, text: seen.text ? screen.e(seen.text) : "" });
    scope.timeout(() => void look(), PACE);
  };
  scope.hear(screen.sdk.broadcaster.clbks, ({ torUsed, status }) => {
    if (!torUsed) return;
    change({ used: status });
    scope.timeout(() => change({ used: undefined }), FLASH);
  });
  await look();
}

async function onPhone({ app, e }: Screen<"menu">): Promise<Seen | undefined> {
  const { tor } = app.shell.plugins;
  if (tor?.settings()?.torMode === "UNDEFINED")
    await tor.configure?.({ torMode: "AUTO", bridgeType: isBlocked() ? "SNOWFLAKE" : "NONE" }).catch(() => {});
  const { torMode, torState } = tor?.settings() ?? {};
  if (torMode === "NEVER" || torState === "STOPPED") return { state: "off", hint: e("torHintStateDisabled") };
  if (torState === "RUNNING") return { state: "on", hint: e("torHintStateRunning"), text: "torHintStateEnabled" };
  if (torState === "STARTING")
    return { state: "loading", hint: e("torHintStateStarting"), text: "torHintStateLoading" };
  return torState === "FAILED" ? { state: "failed", hint: "", text: "torHintStateDisabled" } : undefined;
}

/** Only the proxy on this computer has a Tor of its own. */
async function onDesktop({ api, e }: Screen<"menu">): Promise<Seen | undefined> {
  const off: Seen = { state: "off", hint: e("torHintStateDisabled") };
  const proxy = api.get.current();
  if (!proxy?.direct || proxy.localnodes) return off;
  const { tor } = (await proxy.get.info()).info;
  const { status, info = "" } = tor?.state ?? {};
  if (status === "stopped" || tor?.enabled3 === "neveruse") return off;
  if (status === "started") return { state: "on", hint: info, text: "torHintStateEnabled" };
  if (status === "running") return { state: "loading", hint: info, text: "torHintStateLoading" };
  return status === "failed" ? { state: "failed", hint: "", text: "torHintStateDisabled" } : undefined;
}

export function isBlocked(
  languages = [Intl.DateTimeFormat().resolvedOptions().locale, navigator.language, ...navigator.languages],
): boolean {
  return languages.some((language) => BLOCKED.test(language.toLowerCase().replaceAll("_", "-")));
}
