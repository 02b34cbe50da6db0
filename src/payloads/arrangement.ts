/** In which order the parts of a post stand: its author may have chosen one. */
import { texts } from "./reading";

/** Words, reposted post, pictures, link, poll. */
const PARTS = ["cm", "r", "i", "u", "p"] as const;
export type PostPart = (typeof PARTS)[number];

/** Orders that posts carry although their author has chosen none; the second one is that of videos. */
const USUAL = ["cm,r,i,u,p", "i,u,cm,p,r"];

/** All parts in the post's order, each once, also those that the post doesn't name. */
export function arrangement(order: unknown): readonly PostPart[] {
  return [...new Set([...texts(order).filter(isPart), ...PARTS])];
}

/** The order that the author has chosen; nothing where everything was left in its place. */
export function chosenArrangement(order: unknown): readonly PostPart[] | undefined {
  const parts = arrangement(order);
  return USUAL.includes(parts.join(",")) ? undefined : parts;
}

function isPart(code: string): code is PostPart {
  return PARTS.some((part) => part === code);
}
