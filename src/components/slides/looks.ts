import type { Looks } from "../../frame/looks";

export default {
  "posts of a tag": { open: { href: "slides?tag=bread", history: true }, shows: "#bread" },
  "a tag that nobody uses": { open: { href: "slides?tag=%3Cb%3Enobody", history: true }, shows: "Nothing yet" },
} satisfies Looks<"slides">;
