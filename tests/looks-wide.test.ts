import { checkLooks } from "./looks";

checkLooks("wide");
