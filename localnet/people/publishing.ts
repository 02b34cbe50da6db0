/** Half a year of posts: voices in turns, quiet people now and then, and some who repeat what others wrote. */
import type { Person } from "../contract";
import type { Chance } from "./chance";
import { MINUTE, type Chronicle } from "./chronicle";
import { odd, pests } from "./oddities";
import { cycle, takeTurns } from "./order";
import type { Remark, Tongue, Voice, Written } from "./voice";
import { compact, type Fields, type Media, type Pen, type Piece } from "./writing";

export interface Reader {
  readonly person: Person;
  readonly tongue: Tongue;
}

export interface Writer extends Reader {
  readonly voice: Voice;
  readonly pen: Pen;
}

export interface Published {
  readonly txid: string;
  readonly author: Person;
  readonly time: number;
  readonly tongue: Tongue;
  readonly remarks: readonly Remark[];
  readonly reception: "loved" | "liked" | "disliked";
}

const ROUNDS = 113;
const QUIET_TURNS = 480;
const MINUTES_BETWEEN = 52;
const MINUTES_SINCE_LAST = 12;
/** Of the turns that quiet people have, every so many go to something odd and to a pest. */
const ODD = 34;
const PEST = 52;
/** Of the posts that people love in a language, so many are still repeated. */
const MEMORY = 12;
const ROUNDS_BETWEEN_ARTICLES = 38;

export class Publishing {
  readonly posts: Published[] = [];
  readonly #chronicle: Chronicle;
  readonly #chance: Chance;
  readonly #loved = new Map<Tongue, Published[]>();
  readonly #reposts = new Map<Tongue, () => string>();
  readonly #smallTalk = new Map<Tongue, readonly (() => string)[]>();

  constructor(chronicle: Chronicle, tongues: readonly Tongue[]) {
    this.#chronicle = chronicle;
    this.#chance = chronicle.chance;
    for (const tongue of tongues) {
      this.#loved.set(tongue, []);
      this.#reposts.set(tongue, cycle(tongue.reposts));
      this.#smallTalk.set(
        tongue,
        tongue.quiet.lines.map((list) => cycle(this.#chance.shuffle(list))),
      );
    }
  }

  run(writers: readonly Writer[], readers: readonly Reader[], nuisances: readonly Reader[], media: Media): void {
    const plans = new Map(writers.map((writer, place) => [writer, plan(writer.voice.posts, place)]));
    const nextQuiet = this.#quietTurns(readers, nuisances, media);
    const turns = takeTurns(writers, ROUNDS, QUIET_TURNS, this.#chance).toReversed();
    turns.forEach((writer, index) => {
      const minutes = MINUTES_SINCE_LAST + (turns.length - 1 - index) * MINUTES_BETWEEN;
      const time = this.#chronicle.now - minutes * MINUTE - this.#chance.between(0, 9 * MINUTE);
      if (!writer) return nextQuiet(time);
      const rounds = plans.get(writer) ?? [];
      const special = rounds.pop();
      const piece = special ? writer.pen.write(special) : this.#keepDiary(writer, rounds.length);
      this.#print(writer, piece, time, piece.isSpecial ? "loved" : "liked");
    });
  }

  #keepDiary(writer: Writer, round: number): Piece {
    if (round % ROUNDS_BETWEEN_ARTICLES === writer.voice.name.length) return writer.pen.collectDiary();
    return (this.#chance.number() < 0.05 ? this.#repeat(writer) : undefined) ?? writer.pen.keepDiary();
  }

  #quietTurns(readers: readonly Reader[], nuisances: readonly Reader[], media: Media): (time: number) => void {
    const nextReader = cycle(this.#chance.shuffle(readers));
    const nextOddWriter = cycle(readers.filter(({ tongue }) => tongue.language === "en"));
    const nextOdd = cycle(odd.toReversed());
    const tricks = nuisances.flatMap((writer, index) => (pests[index]?.posts ?? []).map((m) => ({ writer, m })));
    const nextTrick = cycle(this.#chance.shuffle(tricks));
    let turns = 0;
    return (time) => {
      turns += 1;
      if (turns % PEST === 0) {
        const { writer, m } = nextTrick();
        this.#print(writer, share(writer.tongue, { m, t: ["winner"] }), time, "disliked");
      } else if (turns % ODD === 0) {
        const writer = nextOddWriter();
        const { tag = "share", pictures = [], ...fields } = nextOdd();
        const address = (name: string): string => (/^\w+$/.test(name) ? media.picture(name) : name);
        const i = typeof pictures === "string" ? address(pictures) : pictures.map(address);
        this.#print(writer, { ...share(writer.tongue, { ...fields, i }), tag }, time, "liked");
      } else {
        const reader = nextReader();
        const piece = (this.#chance.number() < 0.25 ? this.#repeat(reader) : undefined) ?? this.#chat(reader.tongue);
        this.#print(reader, piece, time, "liked");
      }
    };
  }

  #chat(tongue: Tongue): Piece {
    const lines = (this.#smallTalk.get(tongue) ?? []).map((line) => line());
    return share(tongue, { m: lines.join(tongue.space), t: [this.#chance.pick(tongue.quiet.tags)] });
  }

  #repeat({ person, tongue }: Reader): Piece | undefined {
    const loved = (this.#loved.get(tongue) ?? []).slice(-MEMORY).filter(({ author }) => author !== person);
    if (loved.length === 0) return undefined;
    const m = this.#chance.number() < 0.7 ? (this.#reposts.get(tongue)?.() ?? "") : "";
    return share(tongue, { m, txidRepost: this.#chance.pick(loved).txid });
  }

  #print({ person, tongue }: Reader, piece: Piece, time: number, reception: Published["reception"]): void {
    const txid = this.#chronicle.add(person, piece.tag, piece.record, time);
    const post = { txid, author: person, time, tongue, remarks: piece.remarks, reception };
    this.posts.push(post);
    if (reception === "loved") this.#loved.get(tongue)?.push(post);
  }
}

/** What was written by hand comes first, newest first; every fourth turn is left to the diary, and all that follow. */
function plan(posts: readonly Written[], place: number): (Written | undefined)[] {
  let next = 0;
  return Array.from({ length: ROUNDS }, (_, round) => {
    if (round > 1 && (round + place) % 4 === 3) return undefined;
    next += 1;
    return posts[next - 1];
  });
}

function share(tongue: Tongue, fields: Fields): Piece {
  return { tag: "share", record: compact(tongue.language, fields), remarks: [], isSpecial: false };
}
