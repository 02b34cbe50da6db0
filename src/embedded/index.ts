/**
 * The page that other sites show in a frame. Its reader is a visitor, it keeps nothing on the device, and it hears nobody. Files in `instead/` stand in
 * for those of the same path, so that the page hasn't even the code for anything else.
 */
import { isApart } from "./apart";
import { helpOlderBrowsers } from "../page/older-browsers";
import { start } from "./start";

helpOlderBrowsers();
if (isApart) void start();
