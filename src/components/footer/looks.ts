import type { Looks } from "../../frame/looks";

export default {
  "choosing a language": {
    on: "wide",
    steps: (page) => page.getByRole("contentinfo").getByRole("button", { name: "Language" }).click(),
    shows: "Deutsch",
  },
} satisfies Looks<"footer">;
