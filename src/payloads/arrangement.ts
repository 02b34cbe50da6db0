/** In which order the parts of a post stand: its author may have chosen one. */
import { texts } from "./reading";

/** Words, reposted post, pictures, link, poll. */
const PARTS = ["cm", "r", "i", "u", "p"] as const;
export type PostPart = (typeof PARTS)[number];

/** What posts bring with them though nobody has chosen it: the second one is that of videos. */
const USUAL = ["cm,r,i,u,p", "i,u,cm,p,r"];

/** Each part once, also those that a post doesn't name. */
export function arrangement(order: unknown): readonly PostPart[] {
  return [...new Set([...texts(order).filter(isPart), ...PARTS])];
}

/** Nothing where the author has left everything in its place. */
export function chosenArrangement(order: unknown): readonly PostPart[] | undefined {
  const parts = arrangement(order);
  return USUAL.includes(parts.join(",")) ? undefined : parts;
}

function isPart(code: string): code is PostPart {
  return PARTS.some((part) => part === code);
}
