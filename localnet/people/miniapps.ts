/** Small applications that people of the world have registered. */
export const miniapps: readonly {
  readonly by: string;
  readonly id: string;
  readonly name: string;
  readonly about: string;
  readonly tags: readonly string[];
}[] = [
  {
    by: "Nora Vance",
    id: "doughclock",
    name: "Dough clock",
    about: "Tells you when to fold, when to bake and when to leave it alone.",
    tags: ["slowbread", "kitchen"],
  },
  {
    by: "Priya Raman",
    id: "whatisthatlight",
    name: "What is that light?",
    about: "Point at the sky. It is usually Venus.",
    tags: ["nightsky", "science"],
  },
  {
    by: "Jonas Pell",
    id: "duck",
    name: "Duck",
    about: "Explain your problem to her. She has time.",
    tags: ["code", "funny"],
  },
  {
    by: "Callum Firth",
    id: "tideandtea",
    name: "Tide and tea",
    about: "Two tables, the same times.",
    tags: ["islands", "nature"],
  },
  {
    by: "Bruno Hasler",
    id: "kuchenkarte",
    name: "Kuchenkarte",
    about: "Wanderwege, sortiert nach dem, was am Ende auf dem Teller liegt.",
    tags: ["wandern"],
  },
];
