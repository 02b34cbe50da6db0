/** In each language people have shown films today, so whoever comes for the first time finds the home page's strip of top videos full. */
import type { Person } from "../contract";
import type { Chronicle } from "./chronicle";
import type { Writer } from "./publishing";

const HOUR = 3600;
/** The local network's blocks come quickly, so its day is short. */
const BETWEEN = HOUR / 4;

export function filmToday(chronicle: Chronicle, writers: readonly Writer[], people: readonly Person[]): void {
  writers.forEach(({ person, pen }, place) => {
    const { tag, record } = pen.film();
    const time = chronicle.now - HOUR - place * BETWEEN;
    const txid = chronicle.add(person, tag, record, time);
    const viewers = people.filter(({ phrase, language }) => phrase === undefined && language === person.language);
    for (const viewer of viewers.slice(0, 1 + (place % 4)))
      if (viewer !== person) chronicle.add(viewer, "upvoteShare", { share: txid, value: 5 }, time + HOUR / 2);
  });
}
