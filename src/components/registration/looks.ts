import type { Looks } from "../../frame/looks";

export default {
  "the first step": {
    open: { id: "registration", href: "registration", history: true },
    shows: "How shall we call you?",
  },
  "in a window": { open: { id: "registration", inWnd: true, essenseData: {} }, shows: "How shall we call you?" },
} satisfies Looks<"registration">;
