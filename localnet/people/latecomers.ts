/**
 * Whoever wants to meet a node's refusals by hand finds them here. All of it comes after everybody else has spoken, so that the rest
 * of the world stays as it is.
 */
import type { Person } from "../contract";
import { DAY, type Chronicle } from "./chronicle";
import type { Published } from "./publishing";
import { CLOSED_HOST, compact } from "./writing";

const COIN = 100_000_000;
/** Has one act of each kind left, today and every day. */
export const TIRED = "Tilda Brimm";
/** Speaks for the network: everybody hears of new posts. */
export const OFFICIAL = "Дмитрий Солнцев";
/** Writes much, and has blocked somebody whom people can sign in as. */
const BLOCKER = "Priya Raman";
const BLOCKED = "Wren Okafor";
const BANNED = "Free Flour Daily";
/** What these have left behind is for the jury. */
const JUDGED = ["Dr Quick Sourdough", "Coins While You Nap"];
const COMPLAINTS = 3;
const POPULAR = "Tamsin Reed";
const STARS = [5, 5, 4, 5, 5, 3, 5, 4, 5, 5, 2, 5, 5, 1];
const HOUR = 3600;
/** Pays for reach, and others pay for hers. */
const BOOSTER = "Nora Vance";
const BOOSTS = { made: 45, received: 30 };

export function addObstacles(chronicle: Chronicle, people: readonly Person[]): void {
  const find = (name: string): Person => {
    const found = people.find((person) => person.name === name);
    if (!found) throw new Error(`${name} lives here`);
    return found;
  };
  const tired = find(TIRED);
  const about = "One of everything a day. Doctor's orders.";
  const profile = { n: TIRED, l: tired.language, a: about, s: "", i: "", b: "[]", r: "", k: "" };
  chronicle.add(tired, "userInfo", profile, chronicle.now - 300 * DAY);
  // Whatever else the world has her do today comes before
  chronicle.add(tired, "tired", {}, chronicle.now);
  chronicle.add(find(BLOCKER), "blocking", { address: find(BLOCKED).address }, chronicle.now - DAY);
  chronicle.add(find(BANNED), "banned", {}, chronicle.now - 30 * DAY);
}

/**
 * Everybody who can be played has been given a boost; somebody has just taken a comment back, and somebody's recording names a server
 * but nothing on it.
 */
export function addSurprises(chronicle: Chronicle, people: readonly Person[], posts: readonly Published[]): void {
  const { now } = chronicle;
  const [giver] = people.filter(({ phrase }) => phrase === undefined);
  const newest = posts.findLast(({ author }) => author.language === "en");
  if (!giver || !newest) return;
  for (const { address } of people.filter(({ phrase }) => phrase !== undefined)) {
    const post = posts.findLast(({ author }) => author.address === address);
    if (post) chronicle.add(giver, "contentBoost", { content: post.txid }, now - HOUR, { burnt: 2.5 * COIN });
  }
  const msg = JSON.stringify({ message: "First! Sorry, wrong window.", url: "", images: [], info: "" });
  const id = chronicle.add(giver, "comment", { postid: newest.txid, parentid: "", answerid: "", msg }, now - 50);
  chronicle.add(giver, "commentDelete", { id, postid: newest.txid }, now - 40);
  const lost = {
    c: "My first recording",
    m: "It is on the internet. I forgot where.",
    t: ["music"],
    u: `peertube://${CLOSED_HOST}/`,
  };
  chronicle.add(newest.author, "audio", compact("en", lost), now - 4 * DAY);
}

/** One old post has stars from everybody who lives here. */
export function addPopularity(chronicle: Chronicle, people: readonly Person[], posts: readonly Published[]): void {
  const post = posts.find(({ author }) => author.name === POPULAR);
  if (!post) return;
  people
    .filter((person) => person !== post.author)
    .forEach((person, index) => {
      const value = STARS[index % STARS.length];
      chronicle.add(person, "upvoteShare", { share: post.txid, value }, post.time + index);
    });
}

/** Somebody has a long list of boosts. All are too old to lift anything in today's feeds. */
export function addBoosts(chronicle: Chronicle, people: readonly Person[], posts: readonly Published[]): void {
  const old = posts.filter(({ author, time }) => author.language === "en" && time < chronicle.now - 4 * DAY);
  const own = old.filter(({ author }) => author.name === BOOSTER);
  const others = old.filter(({ author }) => author.name !== BOOSTER);
  const booster = people.find(({ name }) => name === BOOSTER);
  const givers = people.filter(({ name, phrase }) => name !== BOOSTER && phrase === undefined);
  const add = (person: Person | undefined, post: Published | undefined, index: number) => {
    if (!person || !post) return;
    const burnt = (2.5 + (index % 7)) * COIN;
    chronicle.add(person, "contentBoost", { content: post.txid }, post.time + DAY + index, { burnt });
  };
  for (let n = 0; n < BOOSTS.made; n++) add(booster, others[Math.floor((n * others.length) / BOOSTS.made)], n);
  for (let n = 0; n < BOOSTS.received; n++) add(givers[n], own[n % own.length], n);
}

/** Somebody whom people can sign in as is a moderator: comments, collections and accounts wait for a verdict, beside the nuisances' posts. */
export function addCases(chronicle: Chronicle, people: readonly Person[], posts: readonly Published[]): void {
  const { acts, now } = chronicle;
  const commented = posts.find(({ author }) => author.name === POPULAR);
  const moderator = people.find(({ name }) => name === TIRED);
  const judges = people.filter(({ phrase }) => phrase === undefined).slice(0, COMPLAINTS);
  if (!moderator || !commented) return;
  chronicle.add(moderator, "appointed", {}, now);
  people
    .filter(({ name }) => JUDGED.includes(name))
    .forEach((pest, index) => {
      const time = commented.time + (1 + index) * DAY;
      const msg = JSON.stringify({
        message: "Lovely! I have sent you a prize. Send me your spoon.",
        url: "",
        images: [],
      });
      const comment = { postid: commented.txid, parentid: "", answerid: "", msg };
      const contentIds = posts.flatMap(({ author, txid }) => (author === pest ? txid : []));
      const looks = {
        c: "GET RICH BEFORE LUNCH",
        i: "",
        s: JSON.stringify({ m: "Open quickly, it closes in 4 seconds." }),
      };
      const collection = { type: "collection", ...looks, l: pest.language, txidEdit: "", contentIds };
      const profile = acts.find(({ tag, author }) => tag === "userInfo" && author === pest.address)?.txid;
      const targets = [
        chronicle.add(pest, "comment", comment, time),
        chronicle.add(pest, "collection", collection, time),
        profile,
      ];
      for (const s2 of targets)
        for (const judge of judges) chronicle.add(judge, "modFlag", { s2, s3: pest.address, i1: 6 }, time + DAY);
    });
}
