import type { Looks } from "../../frame/looks";

export default {
  "for an address that names nothing": { open: { href: "nobody", history: true }, shows: "This page isn't here" },
} satisfies Looks<"page404">;
