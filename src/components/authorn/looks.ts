import type { Looks, LocalWorld } from "../../frame/looks";

const page =
  (name: string, more = "") =>
  ({ address }: LocalWorld) => ({ href: `authorn?address=${address(name)}${more}`, history: true });

export default {
  "somebody, for a visitor": { open: page("Marta Lindqvist"), shows: "followers" },
  "somebody, for a member": { as: "Nora Vance", open: page("Marta Lindqvist"), shows: "followers" },
  oneself: { as: "Nora Vance", open: page("Nora Vance"), shows: "Edit profile" },
  "search among their posts": {
    open: page("Marta Lindqvist", "&ssa=nobodysaysthis"),
    shows: "We found nothing",
  },
  "nobody there": { open: { href: "authorn?address=nobodyhasthisname", history: true }, shows: "This page isn't here" },
} satisfies Looks<"authorn">;
