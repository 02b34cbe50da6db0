import { nothing } from "./answers";

export const laterPinlock = { init: nothing, ready: nothing, check: nothing, flush: nothing };
