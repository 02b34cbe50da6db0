import type { Looks } from "../../frame/looks";

const as = "Nora Vance";
const open = { id: "camerapreview", inWnd: true } as const;

export default {
  "pictures that nobody may read": { on: "touch", as, open, shows: "Grant access to the gallery" },
  "no camera": {
    on: "touch",
    as,
    open,
    steps: (page) => page.getByRole("button", { name: "Camera", exact: true }).click(),
    shows: "Camera not available",
  },
} satisfies Looks<"camerapreview">;
