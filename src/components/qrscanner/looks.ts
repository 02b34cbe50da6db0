import type { Looks } from "../../frame/looks";

export default {
  "without a camera": { as: "Nora Vance", open: { id: "qrscanner", inWnd: true }, shows: "Camera not available" },
} satisfies Looks<"qrscanner">;
