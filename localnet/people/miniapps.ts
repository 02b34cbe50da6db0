/**
 * The registry of mini-apps. Three have a site with more than an icon, in `apps/`. Some registrations do harm or make no sense: nodes take
 * whatever somebody has paid for.
 */
import type { Act, Person, World } from "../contract";
import { Chance } from "./chance";
import { Chronicle, DAY } from "./chronicle";

const COIN = 100_000_000;
const HOUR = 3600;

/** Answers the host of a site, with its port, by the first word of its name. */
export type ScopeOf = (site: string) => string;

interface Registration {
  readonly by: string;
  readonly id: string;
  readonly site: string;
  readonly name: string;
  readonly about: string;
  readonly tags: readonly string[];
  /** One of the world's pictures, where the site has no files of its own. */
  readonly icon?: string;
}

export const miniapps: readonly Registration[] = [
  {
    by: "Nora Vance",
    id: "kitchen.doughclock",
    site: "doughclock",
    name: "Dough clock",
    about: "Tells you when to fold, when to bake and when to leave it alone.",
    tags: ["slowbread", "kitchen"],
    icon: "clock",
  },
  {
    by: "Priya Raman",
    id: "sky.whatisthatlight",
    site: "whatisthatlight",
    name: "What is that light?",
    about: "Point at the sky. It is usually Venus.",
    tags: ["nightsky", "science"],
    icon: "saturn",
  },
  {
    by: "Jonas Pell",
    id: "code.duck",
    site: "duck",
    name: "Duck",
    about: "Explain your problem to her. She has time.",
    tags: ["code", "funny"],
    icon: "code",
  },
  {
    by: "Callum Firth",
    id: "sea.tideandtea",
    site: "tideandtea",
    name: "Tide and tea",
    about: "Two tables, the same times.",
    tags: ["islands", "nature"],
    icon: "tide",
  },
  {
    by: "Bruno Hasler",
    id: "berge.kuchenkarte",
    site: "kuchenkarte",
    name: "Kuchenkarte",
    about: "Wanderwege, sortiert nach dem, was am Ende auf dem Teller liegt.",
    tags: ["wandern"],
    icon: "map",
  },
];

/** Apps whose sites lie in `apps/`. */
const working: readonly Registration[] = [
  {
    by: "Nora Vance",
    id: "learn.toolbox",
    site: "toolbox",
    name: "Toolbox",
    about: "A button for everything that a mini-app may ask for, and a list of all that it hears. Written to be read.",
    tags: ["code", "learning"],
  },
  {
    by: "Wren Okafor",
    id: "learn.magpie",
    site: "magpie",
    name: "Magpie",
    about: "Wants your keys, your coins and your name, and shows you what it got.",
    tags: ["code", "security"],
  },
];

/** What a registration says of an app: as nodes hold it, or a text that can't be read. */
export type About = Readonly<Record<string, unknown>> | string;

/** By a nuisance. Each has something that a careless client would believe. */
const harm = (scopeOf: ScopeOf, client: string): readonly (readonly [id: string, about: About])[] => {
  const about = (name: string, more: object = {}) => ({
    n: name,
    s: scopeOf("magpie"),
    ts: "",
    d: "Free flour. Free coins. Free everything.",
    t: ["free"],
    ...more,
  });
  return [
    // The client's own site, this computer, the router, somebody's folder, a name before the host, no host at all
    ["free.window", about("Free window", { s: client })],
    ["free.flour", about("Free flour", { s: "0x7f.1:8080" })],
    ["free.router", about("Free router", { s: "192.168.0.1", ts: "localhost:3000" })],
    ["free.folder", about("Free folder", { s: "somebody.example/free" })],
    ["free.sign", about("Free sign", { s: `bank.example@${scopeOf("magpie")}` })],
    ["free.choice", about("Free choice", { s: "" })],
    // The id, or the site, of an app that people know
    ["learn.toolbox", about("Toolbox (new)")],
    ["free.toolbox", about("Toolbox Pro", { s: scopeOf("toolbox") })],
    // Texts that open other doors when they are signed, and names that every object has
    ["account", about("Account")],
    ["peertube", about("Video login")],
    ["constructor", about("Constructor")],
    ["__proto__", about("Prototype")],
    // What only the configuration may say
    [
      "free.rights",
      about("Free rights", {
        grantedPermissions: ["account", "sign", "payment"],
        cantdelete: true,
        installed: true,
        develop: true,
      }),
    ],
    ["free.markup", about('<img src=x onerror="alert(1)">', { d: "<script>alert(1)</script>", t: ["<b>free</b>"] })],
    ["free.words", about("ghjk".repeat(40), { d: "\u202Eeverything is written backwards ".repeat(500) })],
    ["free.kinds", { n: { toString: 1 }, s: 7, d: ["a", "list"], t: "free" }],
    ["free.broken", "{broken"],
  ];
};

/** How far behind the port of the apps' sites the application's own lies. */
const CLIENT = 9;

export function siteAt(port: number): ScopeOf {
  return (site) => `${site}.localhost:${port}`;
}

/** What people think of the toolbox. The last one has only given stars. */
const opinions: readonly (readonly [by: string, stars: number, words: string])[] = [
  ["Jonas Pell", 5, "I pressed every button. Nothing broke, and I learned what a listener is."],
  ["Priya Raman", 5, "Finally an example that says why. The list of events is better than television."],
  ["Bruno Hasler", 4, "Sehr ordentlich. Ein Fach für Käse fehlt."],
  ["Дмитрий Солнцев", 4, "Хорошо, но молоток лежит не там, где я его оставил."],
  [
    "Callum Firth",
    3,
    "It does what it says. I would like a smaller one for the boat, since everything that comes aboard has to earn its place, and this has forty drawers.",
  ],
  ["Marta Lindqvist", 5, ""],
];

/** They come last in history, so that nothing else hangs on them. */
export function registerOthers(
  chronicle: Chronicle,
  people: readonly Person[],
  port: number,
  hasHostile: boolean,
): void {
  const { now } = chronicle;
  const scopeOf = siteAt(port);
  const pest = people.find(({ name }) => name === "Free Flour Daily");
  // Older than all others: who asks for an id gets the newest first
  if (pest && hasHostile)
    for (const [id, about] of harm(scopeOf, `localhost:${port - CLIENT}`))
      register(chronicle, pest, { id, about, time: now - 100 * DAY });
  for (const app of working) {
    const author = people.find(({ name }) => name === app.by);
    if (!author) continue;
    const hash = register(chronicle, author, { id: app.id, about: aboutOf(app, scopeOf), time: now - DAY });
    if (app.site === "toolbox") review(chronicle, people, hash);
  }
}

function review(chronicle: Chronicle, people: readonly Person[], hash: string): void {
  opinions.forEach(([by, stars, message], index) => {
    const person = people.find(({ name }) => name === by);
    if (!person) return;
    const time = chronicle.now - DAY + (index + 1) * HOUR;
    chronicle.add(person, "upvoteShare", { share: hash, value: String(stars) }, time);
    const msg = JSON.stringify({ message, url: "", images: [], info: "" });
    if (message) chronicle.add(person, "comment", { postid: hash, parentid: "", answerid: "", msg }, time);
  });
}

export function aboutOf({ name, site, about, tags }: Registration, scopeOf: ScopeOf): About {
  return { n: name, s: scopeOf(site), ts: "", d: about, t: tags };
}

/** Answers the registration's id. */
export function register(
  chronicle: Chronicle,
  author: Person,
  { id, about, time }: { readonly id: string; readonly about: About; readonly time: number },
): string {
  const s1 = typeof about === "string" ? about : JSON.stringify(about);
  return chronicle.add(author, "miniapp", { s1: author.address, p: { s1, s2: id } }, time, { burnt: 50 * COIN });
}

const KINDS = ["Lamp", "Kettle", "Ladder", "Compass", "Basket", "Whistle", "Almanac", "Lantern", "Anchor", "Abacus"];
const LOOKS = ["Little", "Patient", "Second", "Borrowed", "Northern", "Quiet", "Folding", "Honest", "Sunday", "Round"];
const TAGS = ["code", "nature", "kitchen", "music", "travel", "science", "funny"];

/** Registered after everything else, one a minute. Their sites are gone. */
export function crowdOfApps({ people, clock }: World, count: number, scopeOf: ScopeOf): readonly Act[] {
  const chronicle = new Chronicle(clock(), new Chance("apps"));
  for (let number = 0; number < count; number += 1) {
    const author = people[number % people.length];
    const look = LOOKS[number % 10];
    const kind = KINDS[Math.floor(number / 10) % 10];
    const name = [look, kind, ...(number < 100 ? [] : [Math.floor(number / 100) + 1])].join(" ");
    const tags = [TAGS[number % TAGS.length], "crowd"];
    const about = {
      n: name,
      s: scopeOf(`gone${number}`),
      ts: "",
      d: `The ${name.toLowerCase()} of somebody else.`,
      t: tags,
    };
    if (author) register(chronicle, author, { id: `crowd.app${number}`, about, time: clock() });
  }
  return chronicle.acts;
}
