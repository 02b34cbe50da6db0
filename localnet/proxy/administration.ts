/** What a proxy answers to those who administer it. */
import type { Administration, Command } from "../../src/net/wire/administration";
import { Denial } from "./denial";
import type { Surroundings } from "./paths";

type Commands = {
  readonly [Name in Command]: (data: Administration[Name]["data"], person: string) => Administration[Name]["answer"];
};

/** Each proxy has its own: what somebody changes there is changed nowhere else. */
export function administrationOf(
  _surroundings: Surroundings,
): (asked: { readonly action: string; readonly data: object }, person: string) => object {
  const commands: Commands = {
    "get.settings": () => ({ server: { ports: {} } }),
    "node.update": () => ({}),
  };
  return ({ action, data }, person) => {
    if (!Object.hasOwn(commands, action)) throw new Denial("action");
    return (commands[action as Command] as (data: unknown, person: string) => object)(data, person);
  };
}
