import type { Looks } from "../../frame/looks";

const open = { id: "abilityincrease", href: "abilityincrease", history: true } as const;

export default {
  "too little reputation": { as: "Tilda Brimm", open, shows: "You can't upload videos yet" },
  "no fault of theirs": { as: "Nora Vance", open, shows: "We can't reach the video server" },
} satisfies Looks<"abilityincrease">;
