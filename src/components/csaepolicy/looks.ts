import type { Looks } from "../../frame/looks";

export default {
  "as a page": { open: { id: "csaepolicy", history: true }, shows: "child protection and safety standards" },
  "in a window": { open: { id: "csaepolicy", inWnd: true }, shows: "child protection and safety standards" },
} satisfies Looks<"csaepolicy">;
