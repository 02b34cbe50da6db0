/** The lock that hides the page until a PIN is typed. `clear` takes it away with the account that has signed out. */
import { nothing } from "./answers";

export const laterPinlock = { init: nothing, ready: nothing, check: nothing, flush: nothing, clear: nothing };
