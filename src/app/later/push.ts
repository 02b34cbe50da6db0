/** Proxies send this device notices while nobody looks. Ends with a sign-out, while the account can still sign. */
import { settled } from "./answers";

export const laterPush = { destroy: settled };
