/** A whole shelf of films that somebody has made: on several servers, posted and not. */
import { randomUUID } from "node:crypto";
import type { World } from "../contract";
import { Chance } from "../people/chance";
import { Chronicle, DAY } from "../people/chronicle";
import { compact } from "../people/writing";
import type { Studio } from "./studio";

const PICTURES = ["boats", "bowls", "coast", "dunes", "harbour", "hills", "island", "moon", "night", "wheel"];
const NAMES = [
  "How a sail is sewn",
  "Glaze that ran away",
  "Tide, from the roof",
  "Night over the hut",
  "Printing a poster by hand",
  "The last ferry",
  "Bread that waits for you",
];
const WORDS = [
  "It takes a winter, and then one afternoon decides about all of it.",
  "",
  "Twelve hours in one minute. The gull comes back at 0:41. Filmed from the roof with a borrowed tripod, which didn't like the wind, and with a lens that should have been cleaned the evening before. Whoever waits until the end sees why the boats are tied up so high, and what happens to those that aren't. Next time there will be sound.",
];
const MOST_STARS = 9;

/** Two of three get a post. The newest is from today, and none has waited for longer than servers keep it. */
export function fillWithFilms(
  name: string,
  count: number,
  { world, studios }: { readonly world: World; readonly studios: readonly Studio[] },
): void {
  const { chain, clock, people, records } = world;
  const author = people.find((one) => one.name === name);
  if (!author) throw new Error(`Nobody here is called ${name}`);
  const chance = new Chance(`films of ${name}`);
  const chronicle = new Chronicle(clock(), chance);
  for (let number = 1; number <= count; number += 1) {
    const studio = studios[number % studios.length];
    if (!studio) return;
    const { host } = studio;
    const time = clock() - (count - number) * Math.min(DAY, (20 * DAY) / count);
    const date = new Date(time * 1000).toISOString();
    const path = `/images/${PICTURES[number % PICTURES.length]}.svg`;
    const caption = `${NAMES[number % NAMES.length]}, ${number}`;
    const words = WORDS[number % WORDS.length] ?? "";
    const uuid = randomUUID();
    const record = {
      from: host,
      uuid,
      previewPath: path,
      thumbnailPath: path,
      isLive: false,
      aspectRatio: 1.78,
      state: { id: 1 },
      name: caption,
      description: words,
      createdAt: date,
      publishedAt: date,
      viewers: 0,
      views: chance.between(0, 9000),
      duration: 24,
    };
    studio.take([{ author: author.address, isAudio: false, isPassing: true, record }]);
    if (number % 3 === 0) continue;
    const fields = { c: caption, m: words, u: `peertube://${host}/${uuid}`, t: ["sea"] };
    const txid = chronicle.add(author, "video", compact("en", fields), time);
    for (const person of chance.some(people, chance.between(0, MOST_STARS)))
      if (person !== author)
        chronicle.add(person, "upvoteShare", { share: txid, value: chance.between(3, 5) }, clock());
  }
  for (const act of chronicle.acts) records.file(act, chain.height);
  // Tests that share the world hear that it isn't the same any more
  chain.mine();
}
