/** The page's entry. */
import { boot } from "./app/boot";
import { moduleMap } from "./app/module-map";
import { helpOlderBrowsers } from "./page/older-browsers";

helpOlderBrowsers();
boot(moduleMap);
