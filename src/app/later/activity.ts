/** Remembers nothing of what people look for. */
import type { SearchMemory } from "../../platform/feeds/neighbours";
import { nothing } from "./answers";

export const laterActivity: SearchMemory = { addsearch: nothing, addtagsearch: nothing };
