/** Some people have several collections, also of what others wrote; of one somebody has taken a post back since. */
import type { Person } from "../contract";
import { DAY, type Chronicle } from "./chronicle";
import type { Published } from "./publishing";
import type { Media } from "./writing";

interface Shelf {
  readonly by: string;
  readonly name: string;
  readonly about: string;
  readonly cover: string;
  /** Whose posts are in it. */
  readonly from: readonly string[];
  readonly hasLost?: boolean;
}

const SHELVES: readonly Shelf[] = [
  {
    by: "Marta Lindqvist",
    name: "Harbours that close",
    about:
      "One place a month, before somebody locks it. Begin at the top: they stand in the order in which the lamps went out.",
    cover: "harbour",
    from: ["Callum Firth", "Marta Lindqvist", "Jonas Pell"],
    hasLost: true,
  },
  {
    by: "Marta Lindqvist",
    name: "Six shades of one valley",
    about: "",
    cover: "hills",
    from: ["Hazel Whitcombe", "Kenji Moriyama"],
  },
  {
    by: "Nora Vance",
    name: "Bread that waits for you",
    about: "Everything that rises while you sleep.",
    cover: "lemons",
    from: ["Nora Vance", "Odette Marsh"],
  },
  {
    by: "Nora Vance",
    name: "Ravens of the quay",
    about: "",
    cover: "raven",
    from: ["Samuel Okoro", "Marta Lindqvist", "Priya Raman"],
  },
];
const OF_EACH = 3;

export function fillShelves(
  chronicle: Chronicle,
  people: readonly Person[],
  posts: readonly Published[],
  media: Media,
): void {
  const { acts, now } = chronicle;
  const lost = acts.flatMap(({ tag, record }) =>
    tag === "contentDelete" ? (record as { readonly txidEdit: string }).txidEdit : [],
  );
  SHELVES.forEach(({ by, name: c, about, cover, from, hasLost }, place) => {
    const owner = people.find(({ name }) => name === by);
    if (!owner) return;
    const readable = from.flatMap((name) =>
      posts
        .filter(({ author, reception, txid }) => author.name === name && reception === "loved" && !lost.includes(txid))
        .slice(-OF_EACH)
        .map(({ txid }) => txid),
    );
    const contentIds = hasLost ? [...readable, ...lost.slice(0, 1)] : readable;
    const s = about && JSON.stringify({ m: about });
    const record = { type: "collection", c, i: media.picture(cover), s, l: owner.language, txidEdit: "", contentIds };
    chronicle.add(owner, "collection", record, now - (place + 1) * DAY);
  });
}
