/** A start that takes as long as the test wants, for `splash.test.ts`. */
import { Splash } from "../../src/app/splash";
import type { StatusHost } from "../../src/app/splash-status";
import { Scope } from "../../src/base/scope";
import { Localization } from "../../src/localization/localization";

const localization = new Localization("Corvella", localStorage, {} as never);

const host = {
  meta: { displayName: "Corvella", version: "0.10.0" },
  shell: { kind: "phone", ios: false, plugins: { tor: { settings: () => ({ torMode: "auto" }) } } },
  localization,
  api: { get: { current: () => ({ host: "proxy-7.example.org", port: 8899 }) } },
  splashNetState: "connecting" as StatusHost["splashNetState"],
} satisfies StatusHost;

const tools = { host, start: () => new Splash(host, new Scope()) };
export type Tools = typeof tools;
Object.assign(window, { tools });
