/** What people have said: the part of a node that files acts and answers everything that is not about coins. */
import type { VideoRecord } from "../../src/net/wire";
import type { Act, Clock, Records } from "../contract";
import { answers, type Answers } from "./answers";
import { Archive, type ChainView } from "./archive";
import { decoded, fields, text } from "./reading";
import { check } from "./rules";

type Filed = readonly [act: Act, height?: number];

export class NetworkRecords implements Records {
  hasLimits = true;
  readonly #clock: Clock;
  readonly #chain: ChainView;
  readonly #videos = new Map<string, VideoRecord>();
  #filed: Filed[] = [];
  #past: (() => void) | undefined;
  #archive: Archive;
  #answers: Answers;

  /** `past` files what people have said before; it is called once, as soon as somebody needs to know. */
  constructor(clock: Clock, chain: ChainView, past?: () => void) {
    this.#past = past;
    this.#clock = clock;
    this.#chain = chain;
    this.#archive = new Archive(clock, chain);
    this.#answers = answers(this.#archive);
  }

  recall(): void {
    const past = this.#past;
    this.#past = undefined;
    past?.();
  }

  check(act: Act): void {
    if (act.tag !== "") this.recall();
    check(this.#archive, act, this.hasLimits);
  }

  file(act: Act, height?: number): void {
    // Payments say nothing
    if (act.tag === "") return;
    this.recall();
    this.#filed.push([act, height]);
    this.#archive.file(act, height);
  }

  /** Does as if the act had never come, by filing all others again. */
  forget(txid: string): void {
    const others = this.#filed.filter(([act]) => act.txid !== txid);
    if (others.length === this.#filed.length) return;
    this.#filed = others;
    this.#archive = new Archive(this.#clock, this.#chain);
    this.#answers = answers(this.#archive);
    for (const [act, height] of this.#filed) this.#archive.file(act, height);
  }

  /** What a video server would tell about a link. */
  addVideo(link: string, video: VideoRecord): void {
    this.#videos.set(link, video);
  }

  answer(method: string, parameters: readonly unknown[]): { readonly data: unknown } | undefined {
    if (!Object.hasOwn(this.#answers, method)) return undefined;
    this.recall();
    const answer = this.#answers[method as keyof Answers] as (...parameters: readonly unknown[]) => unknown;
    return { data: answer(...parameters) };
  }

  enrich(feed: unknown): unknown {
    const { contents } = fields(feed);
    if (!Array.isArray(contents)) return feed;
    this.recall();
    const addresses = new Set<string>();
    const videos: Record<string, VideoRecord> = {};
    for (const post of contents.map(fields)) {
      addresses.add(text(post["address"]));
      const commentator = text(fields(post["lastComment"])["address"]);
      if (commentator !== "") addresses.add(commentator);
      const link = decoded(text(post["u"]));
      const video = this.#videos.get(link);
      if (video) videos[link] = video;
    }
    return { ...fields(feed), users: this.#answers.getuserprofile([...addresses], "1"), videos };
  }
}
