import type { Looks, LocalWorld } from "../../frame/looks";
import type { Way } from "./options";

const of = (name: string, format: Way) => (world: LocalWorld) =>
  ({
    id: "zelt",
    inWnd: true,
    essenseData: { id: world.posts(name)[0] ?? "", userinfo: { address: world.address(name) }, format },
  }) as const;

export default {
  "lifts a post up": {
    as: "Nora Vance",
    open: of("Marta Lindqvist", "liftUpThePost"),
    steps: (page) => page.getByLabel("Amount").fill("5"),
    shows: "How the chance is counted",
  },
  "comes with a comment": { as: "Nora Vance", open: of("Marta Lindqvist", "zeltComment"), shows: "Your comment" },
} satisfies Looks<"zelt">;
