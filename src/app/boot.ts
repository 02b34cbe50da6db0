/** Opens the application on the present page: reads the configuration, finds out what it runs in, and starts. */
import { useNetwork } from "../chain/networks";
import type { ModuleMap } from "../frame/module-map";
import { readConfiguration, type PageFlags } from "../page/configuration";
import { deviceClass } from "../page/device";
import { detectShell, type Shell } from "../page/shell";
import "../ui/fonts.css";
import "../ui/tokens.css";
import "../ui/kit.css";
import { CorvellaApplication } from "./application";
import { start } from "./start";

export function boot(map: ModuleMap): CorvellaApplication | undefined {
  const page = window as typeof window & PageFlags & { readonly corvellaShell?: Partial<Shell> };
  const configuration = readConfiguration(page, location);
  useNetwork(configuration.test);
  const device = deviceClass(navigator, screen);
  if (device) document.documentElement.classList.add(device);

  // Links that preload scripts have done their work once the script is there
  const clear = ({ target }: Event) =>
    target instanceof HTMLLinkElement && target.rel === "modulepreload" && target.remove();
  document.addEventListener("load", clear, true);

  if (window.parent !== window) {
    refuseFrame(configuration.displayName);
    return undefined;
  }
  const app = new CorvellaApplication(configuration, detectShell(page), map);
  void start(app);
  return app;
}

/** In a stranger's frame nobody can tell what a click really does, and clicks here spend coins. */
function refuseFrame(name: string): void {
  const link = document.createElement("a");
  link.href = location.href;
  link.target = "_blank";
  link.textContent = name;
  document.body.replaceChildren(link);
}
