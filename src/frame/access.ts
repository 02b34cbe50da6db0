/** Who may open a screen. Navigation asks before it leaves the page that stands, and every screen asks before it loads. */
import { CodedError } from "../base/coded-error";
import type { Application } from "./application";
import type { ModuleEntry } from "./module-map";
import type { UserState } from "./screen";

/**
 * Thrown when somebody may not open a screen. `instead` is the address where they can change that, such as signing in.
 */
export class Refused extends CodedError {
  constructor(readonly instead?: string) {
    super("anonimus");
  }
}

export async function admit({ user }: Pick<Application, "user">, entry: ModuleEntry): Promise<UserState> {
  const state = await user.isState();
  if (entry.anonimus) return state;
  const { auth, validate } = entry.redirect ?? {};
  if (state === 0) throw new Refused(auth);
  if (validate !== undefined && !user.validate()) throw new Refused(validate);
  return state;
}
