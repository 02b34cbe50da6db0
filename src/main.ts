/** The page's entry. */
import { boot } from "./app/boot";
import { moduleMap } from "./app/module-map";

boot(moduleMap);
