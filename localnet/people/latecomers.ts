/**
 * Whoever wants to meet a node's refusals by hand finds them here. All of it comes after everybody else has spoken, so that the rest
 * of the world stays as it is.
 */
import type { Person } from "../contract";
import { DAY, type Chronicle } from "./chronicle";

/** Has one act of each kind left, today and every day. */
export const TIRED = "Tilda Brimm";
/** Writes much, and has blocked somebody whom people can sign in as. */
const BLOCKER = "Priya Raman";
const BLOCKED = "Wren Okafor";

export function addObstacles(chronicle: Chronicle, people: readonly Person[]): void {
  const find = (name: string): Person => {
    const found = people.find((person) => person.name === name);
    if (!found) throw new Error(`${name} lives here`);
    return found;
  };
  const tired = find(TIRED);
  const about = "One of everything a day. Doctor's orders.";
  const profile = { n: TIRED, l: tired.language, a: about, s: "", i: "", b: "[]", r: "", k: "" };
  chronicle.add(tired, "userInfo", profile, chronicle.now - 300 * DAY);
  chronicle.add(tired, "tired", {}, chronicle.now - 300 * DAY);
  chronicle.add(find(BLOCKER), "blocking", { address: find(BLOCKED).address }, chronicle.now - DAY);
}
