import type { Looks } from "../../frame/looks";

export default {
  "beside the feed": { on: "wide", shows: "Blocks" },
} satisfies Looks<"miniapps">;
