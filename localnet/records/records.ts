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
  #archive: Archive;
  #answers: Answers;

  constructor(clock: Clock, chain: ChainView) {
    this.#clock = clock;
    this.#chain = chain;
    this.#archive = new Archive(clock, chain);
    this.#answers = answers(this.#archive);
  }

  check(act: Act): void {
    check(this.#archive, act, this.hasLimits);
  }

  file(act: Act, height?: number): void {
    this.#filed.push([act, height]);
    this.#archive.file(act, height);
  }

  /** Does as if the act had never come, by filing all others again. */
  forget(txid: string): void {
    this.#filed = this.#filed.filter(([act]) => act.txid !== txid);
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
    const answer = this.#answers[method as keyof Answers] as (...parameters: readonly unknown[]) => unknown;
    return { data: answer(...parameters) };
  }

  enrich(feed: unknown): unknown {
    const { contents } = fields(feed);
    if (!Array.isArray(contents)) return feed;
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
