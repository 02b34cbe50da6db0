/** Asks the records of a world as a node would, with the types of the wire. */
import type { NodeMethods } from "../../src/net/wire/node";
import type { OfTheChain, World } from "../contract";

type Method = Exclude<keyof NodeMethods, OfTheChain>;

export function ask<Name extends Method>(
  { records }: Pick<World, "records">,
  method: Name,
  ...parameters: NodeMethods[Name]["parameters"]
): NodeMethods[Name]["answer"] {
  return records.answer(method, parameters)?.data as NodeMethods[Name]["answer"];
}
