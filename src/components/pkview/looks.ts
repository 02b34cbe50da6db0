import type { Looks } from "../../frame/looks";

export default {
  "a reminder, to who signed in with a key": {
    as: "Nora Vance",
    open: { id: "pkview", inWnd: true, essenseData: { dumpkey: true, showsavelabel: true } },
    // The button changes its colours when it can be pressed
    steps: (page) => page.locator(".wndcontent .button-strong:enabled").waitFor(),
    shows: "This key opens your account",
  },
  "opened by its address": {
    as: "Nora Vance",
    open: { id: "pkview", inWnd: true },
    shows: "Do you want to see",
  },
} satisfies Looks<"pkview">;
