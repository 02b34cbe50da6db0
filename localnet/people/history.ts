/** Half a year of the seeded world: who lives there, and everything that they have said to each other. */
import type { VideoRecord } from "../../src/net/wire/records";
import type { Act, Person } from "../contract";
import { boost, follow, furnish, registerApps, regret } from "./belongings";
import { Chance } from "./chance";
import { chinese } from "./chinese";
import { Chronicle, DAY } from "./chronicle";
import { addCrowds } from "./crowd";
import { english } from "./english";
import { filmToday } from "./films-of-today";
import { french } from "./french";
import { german } from "./german";
import { italian } from "./italian";
import { korean } from "./korean";
import { addBoosts, addCases, addObstacles, addPopularity, addSurprises, TIRED } from "./latecomers";
import { registerOthers } from "./miniapps";
import { pests } from "./oddities";
import { weave } from "./order";
import { Publishing, type Reader, type Writer } from "./publishing";
import { Reactions } from "./reactions";
import { record } from "./recordings";
import { Residents } from "./residents";
import { russian } from "./russian";
import { serbian } from "./serbian";
import { fillShelves } from "./shelves";
import { spanish } from "./spanish";
import type { Tongue } from "./voice";
import { Media, Pen } from "./writing";

/** Who lives there, before anybody has said a word. */
export interface Settlers {
  readonly people: readonly Person[];
  readonly writers: readonly Omit<Writer, "pen">[];
  readonly readers: readonly Reader[];
  readonly nuisances: readonly Reader[];
}

export interface History {
  readonly people: readonly Person[];
  /** Oldest first. */
  readonly acts: readonly Act[];
  readonly videos: ReadonlyMap<string, VideoRecord>;
}

/** Has deleted the account. */
const LEAVING = "Yusuf Lark";

const TONGUES: readonly Tongue[] = [english, russian, german, french, spanish, italian, korean, chinese, serbian];

export function settle(seed: string): Settlers {
  const residents = new Residents(seed);
  const writers = TONGUES.flatMap((tongue) =>
    tongue.voices.map((voice) => ({ person: residents.add(voice.name, tongue.language), voice, tongue })),
  );
  const readers = TONGUES.flatMap((tongue) =>
    tongue.quiet.names.map((name): Reader => ({ person: residents.add(name, tongue.language), tongue })),
  );
  const nuisances = pests.map(({ name }): Reader => ({ person: residents.add(name, "en"), tongue: english }));
  const people = [
    ...[...mix(writers), ...readers, ...nuisances].map(({ person }) => person),
    residents.add(TIRED, "en"),
  ];
  return { people, writers, readers, nuisances };
}

function mix<One extends Reader>(writers: readonly One[]): readonly One[] {
  return weave(TONGUES.map((own) => writers.filter(({ tongue }) => tongue === own)));
}

export interface HistoryOptions {
  readonly seed: string;
  readonly now: number;
  /** Address of the folder where this network serves them. */
  readonly pictures: string;
  /** Port of the sites of mini-apps. */
  readonly apps: number;
  /** For people who look around: films of today in every language, and no hostile mini-apps. Tests count on neither. */
  readonly isOnShow?: boolean;
  /** Those of the same seed, if they have settled already. */
  readonly settlers?: Settlers;
}

export function writeHistory({
  seed,
  now,
  pictures,
  apps,
  isOnShow = false,
  settlers = settle(seed),
}: HistoryOptions): History {
  const { people, readers, nuisances } = settlers;
  const chance = new Chance(seed);
  const chronicle = new Chronicle(now, chance);
  const media = new Media(pictures, isOnShow);
  const withPen = (writer: (typeof settlers.writers)[number]): Writer => ({
    ...writer,
    pen: new Pen(writer.voice, writer.tongue, chance, media),
  });
  const writers = mix(settlers.writers.map(withPen));
  const everybody: readonly Reader[] = [...writers, ...readers, ...nuisances];

  const register = ({ person, tongue }: Reader, more: Readonly<Record<string, string>>): void => {
    const profile = { n: person.name, l: tongue.language, a: "", s: "", i: "", b: "[]", r: "", k: "", ...more };
    chronicle.add(person, "userInfo", profile, now - chance.between(200, 1500) * DAY);
  };
  for (const writer of writers) {
    const { about: a, site, face } = writer.voice;
    register(writer, { a, s: `https://${site}`, i: media.picture(face) });
  }
  for (const reader of readers) register(reader, { a: chance.pick(reader.tongue.quiet.about) });
  for (const nuisance of nuisances) register(nuisance, { a: "<b>CLICK</b> my name NOW" });

  follow(chronicle, everybody, writers, nuisances);
  const publishing = new Publishing(chronicle, TONGUES);
  publishing.run(writers, readers, nuisances, media);
  const { posts } = publishing;
  const reactions = new Reactions(chronicle, [...writers, ...readers]);
  for (const post of posts) reactions.to(post);
  furnish(chronicle, writers, posts, media);
  boost(chronicle, posts);
  regret(chronicle, posts);
  registerApps(chronicle, writers, apps);
  const leaving = readers.find(({ person }) => person.name === LEAVING);
  if (leaving) chronicle.add(leaving.person, "accDel", {}, now - 60);
  addObstacles(chronicle, people);
  // These come last: all draw from the same chance, so that anywhere else they would change the rest of the world
  record(chronicle, writers, media);
  addSurprises(chronicle, people, posts);
  addCrowds(chronicle, people, posts, media);
  addPopularity(chronicle, people, posts);
  fillShelves(chronicle, people, posts, media);
  addBoosts(chronicle, people, posts);
  registerOthers(chronicle, people, apps, !isOnShow);
  addCases(chronicle, people, posts);
  if (isOnShow) filmToday(chronicle, writers, people);
  return {
    people,
    acts: chronicle.acts.toSorted((one, other) => one.time - other.time),
    videos: media.videos,
  };
}
