/** What others make of a post: stars, comments with answers, thumbs, donations, complaints. */
import type { Person } from "../contract";
import type { Chance } from "./chance";
import { DAY, type Chronicle } from "./chronicle";
import { cycle } from "./order";
import type { Published, Reader } from "./publishing";
import type { Remark, Tongue } from "./voice";

const COIN = 100_000_000;
const STARS = [5, 5, 5, 5, 5, 5, 5, 4, 4, 3] as const;
/** How many people give stars, at least and at most. */
const RATINGS = { loved: [12, 72], liked: [1, 6], disliked: [30, 40] } as const;
const MOST_SPEAKERS = 40;
const SCAM = 3;

export class Reactions {
  readonly #chronicle: Chronicle;
  readonly #chance: Chance;
  readonly #people: readonly Person[];
  readonly #speakers: ReadonlyMap<Tongue, readonly Person[]>;
  /** General remarks, by whose posts they stand under. */
  readonly #remarks = new Map<Person, () => Remark>();
  readonly #general: ReadonlyMap<Tongue, () => string>;

  constructor(chronicle: Chronicle, everybody: readonly Reader[]) {
    this.#chronicle = chronicle;
    this.#chance = chronicle.chance;
    this.#people = everybody.map(({ person }) => person);
    const tongues = [...new Set(everybody.map(({ tongue }) => tongue))];
    this.#speakers = new Map(
      tongues.map((tongue) => [tongue, everybody.filter((one) => one.tongue === tongue).map(({ person }) => person)]),
    );
    this.#general = new Map(tongues.map((tongue) => [tongue, cycle(tongue.remarks)]));
    for (const tongue of tongues)
      for (const voice of tongue.voices) {
        const person = this.#people.find(({ name }) => name === voice.name);
        if (person) this.#remarks.set(person, cycle(voice.remarks));
      }
  }

  to(post: Published): void {
    this.#rate(post);
    if (post.reception === "disliked") this.#complain(post);
    else this.#discuss(post);
  }

  #rate({ txid: share, author, time, reception }: Published): void {
    const [least, most] = RATINGS[reception];
    for (const person of this.#chance.some(this.#people, this.#chance.between(least, most))) {
      if (person === author) continue;
      const value = reception === "disliked" ? 1 : this.#chance.pick(STARS);
      this.#chronicle.add(person, "upvoteShare", { share, value }, this.#after(time));
    }
  }

  #complain({ txid: s2, author, time }: Published): void {
    for (const person of this.#chance.some(this.#people, 12))
      if (person !== author)
        this.#chronicle.add(person, "modFlag", { s2, s3: author.address, i1: SCAM }, this.#after(time));
  }

  #discuss(post: Published): void {
    const remarks: Remark[] = [];
    const loved = post.reception === "loved";
    for (const remark of post.remarks) if (loved || this.#chance.number() < 0.6) remarks.push(remark);
    const own = this.#remarks.get(post.author)?.();
    if (own && this.#chance.number() < (loved ? 0.8 : 0.35)) remarks.push(own);
    const general = this.#general.get(post.tongue)?.();
    if (general !== undefined && this.#chance.number() < (loved ? 0.6 : 0.2)) remarks.push([general]);
    const speakers = this.#chance
      .some(this.#speakers.get(post.tongue) ?? [], MOST_SPEAKERS)
      .filter((one) => one !== post.author);
    const speaker = cycle(speakers);
    for (const remark of remarks) this.#thread(post, remark, speaker);
  }

  /** A remark, its author's answer, and what others add. */
  #thread(post: Published, remark: Remark, speaker: () => Person): void {
    let time = this.#after(post.time);
    let parentid = "";
    let answerid = "";
    remark.forEach((message, index) => {
      const person = index === 1 ? post.author : speaker();
      const msg = JSON.stringify({ message, url: "", images: [], info: "" });
      const gift = index === 0 && this.#chance.number() < 0.06 ? this.#chance.between(1, 20) * COIN : 0;
      const payments = new Map(gift > 0 ? [[post.author.address, gift]] : []);
      const record = { postid: post.txid, parentid, answerid, msg };
      const id = this.#chronicle.add(person, "comment", record, time, { payments });
      for (const other of this.#chance.some(this.#people, this.#chance.between(0, index === 0 ? 4 : 2)))
        if (other !== person)
          this.#chronicle.add(
            other,
            "cScore",
            { commentid: id, value: this.#chance.number() < 0.96 ? "1" : "-1" },
            time,
          );
      parentid ||= id;
      answerid = id;
      time = this.#after(time);
    });
  }

  /** Some time within the next day, but not in the future. */
  #after(time: number): number {
    const span = Math.min(DAY, this.#chronicle.now - time);
    return time + Math.floor(this.#chance.number() ** 2 * span);
  }
}
