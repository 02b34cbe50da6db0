/** What a proxy answers to those who administer it. */
import type { Administration, Command } from "../../src/net/wire/administration";
import { Denial } from "./denial";

type Commands = {
  readonly [Name in Command]: (data: Administration[Name]["data"], person: string) => Administration[Name]["answer"];
};

const commands: Commands = {
  "get.settings": () => ({ server: { ports: {} } }),
  "node.update": () => ({}),
};

export function manage({ action, data }: { readonly action: string; readonly data: object }, person: string): object {
  if (!Object.hasOwn(commands, action)) throw new Denial("action");
  return (commands[action as Command] as (data: unknown, person: string) => object)(data, person);
}
