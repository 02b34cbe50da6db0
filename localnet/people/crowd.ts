/**
 * Conversations of every size under posts that people love: a few remarks, some hundred, and thousands with answers, pictures and what some
 * people write to do harm. They come after everybody else has spoken, so that the rest of the world stays as it is.
 */
import type { Person } from "../contract";
import { MINUTE, type Chronicle } from "./chronicle";
import type { Published } from "./publishing";
import type { Media } from "./writing";

const COIN = 100_000_000;
const HOST = "Marta Lindqvist";
/** How many comments her loved posts get, from the second newest on. */
const CROWDS = [3000, 300, 20] as const;
/** Seconds for which the crowds have been silent: their few sentences shall not be what newcomers read first. */
const SILENCE = 720 * MINUTE;
/** Two of five begin a thread; of the others many gather in the first one. */
const FIRST_THREAD = 0.2;
const PICTURES = ["lemons", "boats", "books", "bees", "clock", "dunes"] as const;

const OPENINGS = [
  "I came for the picture and stayed for the comments.",
  "My neighbour has one just like it.",
  "Does anybody know where this is?",
  "Showed it to my mother. She wants to know about the shoes.",
  "Reading this on a train, please keep going.",
  "First time here. Is it always this full?",
  "The second picture, the left corner. Look closely.",
  "I have been saying this for years, mostly to my plants.",
] as const;
const ENDINGS = [
  "",
  "Thank you for this!",
  "I would pay to see it again.",
  "My tea is cold now.",
  "Somebody should write a song about it, a slow one with too many verses, and then sing it at a bus stop in the rain until the bus comes.",
  "👏👏👏",
  "More at https://example.org/notes if you like long walks.",
] as const;

/** So many comments mean well before one that doesn't. */
const HARMLESS = 61;

/** As some clients send them: markup, links that are none, and bodies that are no comments. */
const HARM: readonly (string | object)[] = [
  { message: '<script>document.body.innerHTML = "Gone"</script> <img src=x onerror="alert(1)">', url: "", images: [] },
  {
    message: 'Look: "><svg onload=alert(1)> javascript:alert(document.domain)',
    url: "javascript:alert(1)",
    images: [],
  },
  { message: "ghjk".repeat(200), url: "", images: [] },
  { message: `up${"\n".repeat(60)}down`, url: "", images: [] },
  { message: "Setting found \u202Eeverything is written backwards", url: "", images: ["javascript:alert(1)", "x"] },
  { message: "h̷̢̛e̴̡͝l̸͉̀l̵̙̈́o̶̹͝", url: "", images: "https://elsewhere.example/counter.gif" },
  { message: ["a", "list"], images: 7 },
  "{broken",
  "null",
];

export function addCrowds(
  chronicle: Chronicle,
  people: readonly Person[],
  posts: readonly Published[],
  media: Media,
): void {
  const loved = posts.filter(({ author, reception }) => author.name === HOST && reception === "loved").toReversed();
  CROWDS.forEach((count, index) => {
    const post = loved[index + 1];
    if (post) gather(chronicle, people, { post, count, media });
  });
}

interface Crowd {
  readonly post: Published;
  readonly count: number;
  readonly media: Media;
}

function gather(chronicle: Chronicle, people: readonly Person[], { post, count, media }: Crowd): void {
  const { chance } = chronicle;
  const now = Math.max(post.time + MINUTE, chronicle.now - SILENCE);
  const begin = Math.max(post.time, now - 600 * MINUTE);
  const threads: string[] = [];
  const answers = new Map<string, string>();
  for (let number = 0; number < count; number += 1) {
    const author = people[(number * 7) % people.length];
    if (!author) return;
    const time = begin + Math.floor(((now - begin) * number) / count);
    const isFirst = threads.length === 0 || number % 5 < 2;
    const parentid = isFirst ? "" : ((chance.number() < FIRST_THREAD ? threads[0] : chance.pick(threads)) ?? "");
    const answerid = parentid && (answers.get(parentid) ?? parentid);
    const record = { postid: post.txid, parentid, answerid, msg: wordsOf(number, media) };
    const gift = number % 500 === 250 ? chance.between(1, 9) * COIN : 0;
    const payments = new Map(gift > 0 ? [[post.author.address, gift]] : []);
    const id = chronicle.add(author, "comment", record, time, { payments });
    if (isFirst) threads.push(id);
    else answers.set(parentid, id);
    const judge = people[(number * 11 + 3) % people.length];
    if (judge && judge !== author && number % 3 === 0)
      chronicle.add(judge, "cScore", { commentid: id, value: number % 27 === 0 ? "-1" : "1" }, time);
    if (number % 400 === 399) chronicle.add(author, "commentDelete", { id, postid: post.txid }, time);
  }
}

function wordsOf(number: number, media: Media): string {
  const harm = number % HARMLESS === 0 && number > 0 ? HARM[(number / HARMLESS - 1) % HARM.length] : undefined;
  if (typeof harm === "string") return harm;
  const opening = OPENINGS[number % OPENINGS.length];
  const ending = ENDINGS[(number * 3) % ENDINGS.length];
  const count = number % 12 === 5 ? (number % 5) + 1 : 0;
  const images = PICTURES.slice(0, count).map((name) => media.picture(name));
  return JSON.stringify(harm ?? { message: `${opening} ${ending}`.trim(), url: "", images, info: "" });
}
