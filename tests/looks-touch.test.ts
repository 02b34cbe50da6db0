import { checkLooks } from "./looks";

checkLooks("touch");
