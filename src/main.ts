/** The page's entry. What nearly everybody sees first is part of it, so that all comes in one file. */
import { boot } from "./app/boot";
import { moduleMap } from "./app/module-map";
import "./components/lenta/index";
import "./components/main/index";
import "./components/menu/index";

boot(moduleMap);
