import type { Looks } from "../../frame/looks";

export default {
  "somebody, for a member": {
    as: "Nora Vance",
    open: ({ address }) => ({
      id: "channel",
      inWnd: true,
      essenseData: { id: address("Marta Lindqvist"), openprofilebutton: true },
    }),
    shows: "Go to Profile",
  },
  nobody: { open: { id: "channel", inWnd: true, essenseData: { id: "nobody" } }, shows: "We found nothing" },
} satisfies Looks<"channel">;
