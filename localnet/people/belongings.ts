/** What people have besides posts: those they follow, covers, collections, boosts and mini-apps; and what they regret. */
import { DAY, type Chronicle } from "./chronicle";
import { aboutOf, miniapps, register, siteAt } from "./miniapps";
import type { Published, Reader, Writer } from "./publishing";
import type { Media } from "./writing";

const COIN = 100_000_000;
const HOUR = 3600;

/** People follow most voices of their language and some of others, and block nuisances. */
export function follow(
  chronicle: Chronicle,
  everybody: readonly Reader[],
  writers: readonly Writer[],
  nuisances: readonly Reader[],
): void {
  const { chance, now } = chronicle;
  for (const { person, tongue } of everybody) {
    const act = (tag: string, other: Reader): void => {
      if (other.person === person) return;
      chronicle.add(person, tag, { address: other.person.address }, now - chance.between(1, 180) * DAY);
    };
    for (const writer of writers)
      if (chance.number() < (writer.tongue === tongue ? 0.7 : 0.08))
        act(chance.number() < 0.15 ? "subscribePrivate" : "subscribe", writer);
    for (const nuisance of nuisances) if (chance.number() < 0.3) act("blocking", nuisance);
  }
}

/** Covers, pinned posts, prices, and collections of what people liked best. */
export function furnish(
  chronicle: Chronicle,
  writers: readonly Writer[],
  posts: readonly Published[],
  media: Media,
): void {
  const { chance, now } = chronicle;
  const sellers = new Set(chronicle.acts.flatMap(({ author, record }) => (isForPayers(record) ? author : [])));
  writers.forEach(({ person, voice, tongue }, index) => {
    const loved = posts.filter(({ author, reception }) => author === person && reception === "loved");
    const contentIds = loved.map(({ txid }) => txid);
    const [cover = "coast", second = cover] = voice.pictures;
    const settings = {
      pin: index % 3 === 0 ? (contentIds.at(-2) ?? "") : "",
      monetization: "",
      paidsubscription: index % 5 === 0 ? 20 : sellers.has(person.address) ? 5 : 0,
      cover: media.picture(cover),
    };
    chronicle.add(person, "accSet", { d: JSON.stringify(settings) }, now - chance.between(1, 60) * DAY);
    if (index % 2 === 1) return;
    const looks = { c: voice.diary.collected, i: media.picture(second), s: JSON.stringify({ m: voice.about }) };
    const record = { type: "collection", ...looks, l: tongue.language, txidEdit: "", contentIds };
    chronicle.add(person, "collection", record, now - chance.between(0, 5) * HOUR);
  });
}

/** Whether only paying subscribers may read a post. Then its author needs a price, or nobody could ever read it. */
function isForPayers(record: unknown): boolean {
  const { s } = record as { readonly s?: { readonly f?: string } };
  return s?.f === "3";
}

export function boost(chronicle: Chronicle, posts: readonly Published[]): void {
  const { chance } = chronicle;
  for (const { txid, author, time, reception } of posts.slice(-40))
    if (reception === "loved" && chance.number() < 0.4)
      chronicle.add(author, "contentBoost", { content: txid }, time + 60, { burnt: chance.between(1, 60) * COIN });
}

export function regret(chronicle: Chronicle, posts: readonly Published[]): void {
  for (const { txid, author, time, reception } of posts.slice(0, -100))
    if (reception === "liked" && chronicle.chance.number() < 0.012)
      chronicle.add(author, "contentDelete", { txidEdit: txid }, time + HOUR);
}

/** `port`: where their sites are. */
export function registerApps(chronicle: Chronicle, writers: readonly Writer[], port: number): void {
  const { chance, now } = chronicle;
  for (const app of miniapps) {
    const author = writers.find(({ person }) => person.name === app.by)?.person;
    const about = aboutOf(app, siteAt(port));
    if (author) register(chronicle, author, { id: app.id, about, time: now - chance.between(1, 60) * DAY });
  }
}
