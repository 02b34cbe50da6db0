/** The page's entry: reads the configuration, finds out what it runs in, and starts the application. */
import "./ui/fonts.css";
import "./ui/tokens.css";
import "./ui/kit.css";
import { CorvellaApplication } from "./app/application";
import { moduleMap } from "./app/module-map";
import { start } from "./app/start";
import { readConfiguration, type PageFlags } from "./page/configuration";
import { deviceClass } from "./page/device";
import { detectShell, type Shell } from "./page/shell";

const page = window as typeof window & PageFlags & { readonly corvellaShell?: Partial<Shell> };
const configuration = readConfiguration(page, location);

const device = deviceClass(navigator, screen);
if (device) document.documentElement.classList.add(device);

if (window.parent !== window && !configuration.embedded) {
  // In a stranger's frame nobody can tell what a click really does, and clicks here spend coins
  const link = document.createElement("a");
  link.href = location.href;
  link.target = "_blank";
  link.textContent = configuration.displayName;
  document.body.replaceChildren(link);
} else {
  void start(new CorvellaApplication(configuration, detectShell(page), moduleMap));
}
